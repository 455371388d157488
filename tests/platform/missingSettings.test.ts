import { fileURLToPath } from 'node:url'
import { build, createLogger } from 'vite'
import { expect, test, vi } from 'vitest'
import { missingSettings } from '../../vite/missingSettings'

/** What the build says on its own account, with these settings alone. */
async function messages(settings: Record<string, string>) {
  for (const name of Object.keys(process.env)) if (name.startsWith('VITE_')) vi.stubEnv(name, undefined)
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(name, value)
  const said: Record<string, string[]> = { info: [], warn: [] }
  await build({
    configFile: false,
    envDir: false,
    logLevel: 'warn',
    customLogger: {
      ...createLogger(),
      info: text => void said.info.push(text),
      warn: text => void said.warn.push(text),
    },
    plugins: [missingSettings()],
    build: {
      write: false,
      rolldownOptions: { input: fileURLToPath(new URL('../../src/app/oldPhones.ts', import.meta.url)) },
    },
  })
  vi.unstubAllEnvs()
  return { told: said.info.filter(text => text.includes('.env')), warned: said.warn }
}

test('a release names the settings that it lacks, and a trial build warns of nothing', async () => {
  const trial = await messages({})
  expect(trial).toEqual({ told: [expect.stringContaining('.env.example')], warned: [] })

  // The file was copied, and one setting forgotten.
  const { told, warned } = await messages({ VITE_ORDER_BASE: '/order/', VITE_MAP_KEY: 'key', VITE_ORDER_SIGN: '' })
  expect(told).toEqual([])
  expect(warned).toEqual([expect.stringContaining('VITE_ORDER_SIGN')])
  expect(warned[0]).not.toMatch(/VITE_(MAP_KEY|MAP_TILES|ORDER_BASE)/)
})
