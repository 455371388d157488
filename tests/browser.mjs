import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

/** The shell comes first: the same browser without windows, which takes a quarter less of the processors. */
const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** The browser for the tests: CHROMIUM, else the one that is installed, else nothing: then Playwright's own serves. */
export function findBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.flatMap(name => folders.map(folder => join(folder, name))).find(existsSync)
}

const run = (command, env) =>
  spawnSync(command, { stdio: 'inherit', shell: true, env: { ...process.env, ...env } }).status === 0

const mayInstall = () =>
  process.getuid?.() === 0 &&
  existsSync('/etc/os-release') &&
  /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'))

function installPackages() {
  const install = browser => `apt-get install -y --no-install-recommends ${browser} fonts-noto-cjk`
  // Older package lists have no shell.
  return run(`apt-get update && (${install('chromium-headless-shell')} || ${install('chromium')})`, {
    DEBIAN_FRONTEND: 'noninteractive',
  })
}

// Before the tests (npm run pretest): gets a browser where none is installed.
if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const found = findBrowser() || (mayInstall() && installPackages()) || run('npx playwright install chromium')
  if (!found) {
    console.error(`
The tests of the screens need Chromium, which is not installed and could not be fetched.
Install Chromium or Chrome, or name its program: CHROMIUM=/path/to/chromium npm test
The tests that need no browser: npx vitest run --project 'logic*'`)
    process.exit(1)
  }
}
