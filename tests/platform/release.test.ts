import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium, type Browser, type Page } from 'playwright'
import { build } from 'vite'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { pwa } from '../../vite/pwa'
import { findBrowser } from '../browser.mjs'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const types: Record<string, string> = { '.html': 'text/html', '.js': 'text/javascript' }

let folder: string
let browser: Browser
let page: Page
/** The release that stands on the server; without one the network is lost. */
let release: number | undefined
let loads = 0

const server = createServer(async (request, response) => {
  const { pathname } = new URL(request.url!, 'http://localhost')
  if (!release) return response.destroy()
  if (pathname.startsWith('/order/')) return response.setHeader('content-type', 'text/html').end('a page of a backend')
  const name = pathname === '/' ? 'index.html' : pathname
  try {
    const content = await readFile(join(folder, String(release), name))
    response.setHeader('content-type', types[extname(name)] ?? 'application/octet-stream').end(content)
  } catch {
    response.writeHead(404).end()
  }
})

async function publish(number: number) {
  vi.stubEnv('NODE_ENV', 'production')
  vi.stubEnv('VITE_RELEASE', String(number))
  await build({
    configFile: false,
    logLevel: 'error',
    root: here('release'),
    publicDir: here('../../public'),
    resolve: { alias: { '@': here('../../src') } },
    plugins: [pwa()],
    build: { outDir: join(folder, String(number)) },
  })
  vi.unstubAllEnvs()
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'release-'))
  for (const number of [1, 2]) await publish(number)
  await new Promise<void>(resolve => server.listen(0, resolve))
  browser = await chromium.launch({ executablePath: findBrowser() })
  page = await browser.newPage({ baseURL: `http://localhost:${(server.address() as AddressInfo).port}` })
  page.on('load', () => loads++)
}, 60000)

afterAll(async () => {
  await browser?.close()
  server.closeAllConnections()
  server.close()
  await rm(folder, { recursive: true, force: true })
})

const body = () => page.locator('body').innerText()

test('an installed app starts without a network and lives through its releases', { timeout: 60000 }, async () => {
  release = 1
  await page.goto('/')
  await page.evaluate(
    () =>
      navigator.serviceWorker.controller ??
      new Promise(resolve => navigator.serviceWorker.addEventListener('controllerchange', resolve)),
  )

  release = undefined
  await page.goto('/?toreg=true&pId=7')
  expect(await body()).toBe('release 1')
  await page.evaluate(() => (location.hash = '#/page'))
  await expect.poll(body).toBe('release 1no page')

  // A new version waits until the user agrees.
  release = 2
  await page.goto('/')
  expect(await body()).toMatch(/^release 1/)
  loads = 0
  await page.getByRole('button', { name: 'update' }).click()
  await expect.poll(body, { timeout: 10000 }).toBe('release 2')
  expect(loads).toBe(1)

  // A page whose file went away with the former release opens all the same, however often that happens.
  release = 1
  await page.evaluate(() => (location.hash = '#/page'))
  await expect.poll(body, { timeout: 10000 }).toBe('release 1page of release 1')
  expect(loads).toBe(2)
  release = 2
  await page.goto('/')
  await page.getByRole('button', { name: 'update' }).click()
  await expect.poll(body, { timeout: 10000 }).toBe('release 2')
  release = 1
  await page.evaluate(() => (location.hash = '#/page'))
  await expect.poll(body, { timeout: 10000 }).toBe('release 1page of release 1')

  await page.goto('/order/app/page.jsp')
  expect(await body()).toBe('a page of a backend')
})
