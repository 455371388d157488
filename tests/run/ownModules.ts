import { readdirSync, readFileSync } from 'node:fs'

const tests = new URL('../', import.meta.url)

/** Logic tests that replace a module, or set something before the app's modules load. */
export const needOwnModules = readdirSync(tests, { recursive: true, encoding: 'utf8' })
  .filter(file => /(?<!\.browser)\.test\.ts$/.test(file))
  .filter(file => /\bvi\.(mock|hoisted)\(/.test(readFileSync(new URL(file, tests), 'utf8')))
  .map(file => `tests/${file}`)
