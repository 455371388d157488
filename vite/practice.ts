import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Plugin, ViteDevServer } from 'vite'
import type { AreaFiles, Practice, World } from '../practice/practice'

const prefixes = /^\/+(order|battery|sale|sfa|oem|cap|map|practice)(\/|\?|$)/
/** Its own files, which browser tests load. */
const sources = /^\/practice\/.*\.ts(\?|$)/

interface Module {
  areaFiles: AreaFiles
  startPractice(world?: World, files?: AreaFiles): Practice
  greeting(world: World): string
}

async function readBody(request: IncomingMessage) {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part)
  return Buffer.concat(parts)
}

/** Lets the dev server answer the backends' prefixes from the practice backend. It is no part of a build. */
export function practiceBackend(): Plugin {
  const strict = Boolean(process.env.CI)
  let running: { module: Module; files: AreaFiles; practice: Practice } | undefined
  let told = ''
  let loading: ReturnType<typeof current> | undefined

  async function current(server: ViteDevServer) {
    const tell = (problems: string[]) => {
      const text = problems.join('\n')
      if (text && text !== told) server.config.logger.error(`practice: goes on without the last change: ${text}`)
      told = text
    }
    try {
      const module = (await server.ssrLoadModule('/practice/index.ts')) as Module
      if (module === running?.module) return running
      // While an area's file is half written, its last version that could be loaded goes on.
      const files = { ...module.areaFiles }
      const problems: string[] = []
      for (const [name, file] of Object.entries(files)) {
        const former = running?.files[name]
        if (strict || !(file instanceof Error) || !former || former instanceof Error) continue
        files[name] = former
        problems.push(`${name}: ${file.message}`)
      }
      // An edited file answers at once; the records that were there stay.
      running = { module, files, practice: module.startPractice(running?.practice.world, files) }
      tell(problems)
    } catch (error) {
      // The same for a file that all areas share.
      if (strict || !running) throw error
      tell([String(error instanceof Error ? error.message : error)])
    }
    return running
  }

  /** A file that was missing is in no module graph, so Vite can't know which area has waited for it. */
  function retryFailedAreas(server: ViteDevServer) {
    if (!Object.values(running?.module.areaFiles ?? {}).some(file => file instanceof Error)) return
    const { moduleGraph } = server.environments.ssr
    for (const [url, module] of moduleGraph.urlToModuleMap) if (sources.test(url)) moduleGraph.invalidateModule(module)
  }

  async function serve(server: ViteDevServer, request: IncomingMessage, response: ServerResponse) {
    const body = request.method === 'GET' || request.method === 'HEAD' ? undefined : await readBody(request)
    loading = current(server)
    const { answer } = (await loading).practice
    const scheme = server.config.server.https ? 'https' : 'http'
    const reply = await answer(
      new Request(`${scheme}://${request.headers.host}${request.url}`, {
        method: request.method,
        headers: Object.entries(request.headers).flatMap(([name, value]) =>
          value === undefined || name.startsWith(':') ? [] : [[name, String(value)] as [string, string]],
        ),
        body,
      }),
    )
    response.writeHead(reply.status, Object.fromEntries(reply.headers))
    response.end(Buffer.from(await reply.arrayBuffer()))
  }

  return {
    name: 'practice-backend',
    apply: 'serve',
    config: () => ({
      // Tests in the browser can't read the environment themselves.
      define: { 'import.meta.env.CI': JSON.stringify(process.env.CI ?? '') },
      ...(process.env.VITEST && {
        // A half-written area would put Vite's error overlay over every test's page,
        server: { hmr: { overlay: false } },
        // and ends the scan for packages: one that is found late reloads the running tests.
        optimizeDeps: { include: ['vue'] },
      }),
    }),
    configureServer(server) {
      // Vitest sends every `import()` through its browser runner, also in what its server loads here to serve pictures.
      if (process.env.VITEST)
        Object.assign(globalThis, { __vitest_browser_runner__: { wrapDynamicImport: (load: () => unknown) => load() } })
      server.watcher.on('add', () => retryFailedAreas(server))
      server.middlewares.use((request, response, next) => {
        const url = request.url ?? ''
        if (!prefixes.test(url) || sources.test(url)) return next()
        serve(server, request, response).catch(error => {
          server.config.logger.error(`practice: ${error.stack ?? error}`)
          response.destroy()
        })
      })

      // A short run ends while its first picture still loads the areas: each of them would be reported as broken.
      const close = server.close.bind(server)
      server.close = async () => {
        await loading?.catch(() => {})
        await close()
      }

      const printUrls = server.printUrls.bind(server)
      server.printUrls = () => {
        printUrls()
        const address = server.resolvedUrls?.local[0] ?? server.resolvedUrls?.network[0]
        if (!address) return
        void current(server).then(
          ({ module, practice }) =>
            server.config.logger.info(`\n  Every account: ${address}practice\n  ${module.greeting(practice.world)}\n`),
          error => server.config.logger.error(`practice: ${error.stack ?? error}`),
        )
      }
    },
  }
}
