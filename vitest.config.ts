import { availableParallelism } from 'node:os'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig, mergeConfig } from 'vitest/config'
import { findBrowser } from './tests/browser.mjs'
import { badServer } from './tests/run/badServer.ts'
import { LongFirst } from './tests/run/longFirst.ts'
import { needOwnModules } from './tests/run/ownModules.ts'
import { beginToday, clockOption, clockScript } from './tests/today.ts'
import viteConfig from './vite.config.ts'

const executablePath = findBrowser()
/** They build the app, and open it in a browser of their own. */
const releases = 'tests/platform/release*.test.ts'

const isSingleRun = process.argv.includes('run')

// Vitest gives this option to no project by itself. A screen now and then waits for a pause of the app: one worker more
// than there are processors keeps them busy.
const workers = process.argv.join(' ').match(/ --maxWorkers[= ](\d+)(?!\S)/)?.[1]
process.env.VITEST_MAX_WORKERS = workers ?? process.env.VITEST_MAX_WORKERS ?? String(availableParallelism() + 1)

// Vitest's server runs a practice backend for pictures and frames: it shares the tests' day,
beginToday()
// and Vitest wraps every import() for the browser, also there.
Object.assign(globalThis, { __vitest_browser_runner__: { wrapDynamicImport: (load: () => unknown) => load() } })

export default mergeConfig(
  viteConfig,
  defineConfig({
    // An edit elsewhere in the tree must not reload a test in the middle of a single run.
    ...(isSingleRun && { server: { watch: { ignored: ['**'] } } }),
    test: {
      execArgv: [clockOption],
      sequence: { sequencer: LongFirst },
      // A busy machine takes its time until every worker's page stands.
      browser: { connectTimeout: 180000 },
      projects: [
        {
          extends: true,
          test: {
            name: 'logic',
            pool: 'threads',
            environment: 'node',
            include: ['tests/**/*.test.ts'],
            exclude: ['**/*.browser.test.ts', releases, ...needOwnModules],
            setupFiles: ['tests/setup.ts', 'tests/tidy.ts'],
            isolate: false,
            testTimeout: 30000,
          },
        },
        {
          extends: true,
          test: {
            name: 'logic apart',
            pool: 'threads',
            environment: 'node',
            include: needOwnModules,
            setupFiles: ['tests/setup.ts'],
            testTimeout: 30000,
          },
        },
        {
          extends: true,
          test: {
            name: 'releases',
            environment: 'node',
            include: [releases],
            setupFiles: ['tests/setup.ts'],
          },
        },
        {
          extends: true,
          plugins: [
            {
              name: 'today',
              transformIndexHtml: () => [{ tag: 'script', children: clockScript, injectTo: 'head-prepend' }],
            },
            badServer(),
          ],
          // What a test imports late must not make the server pack its packages anew in the middle of a run.
          optimizeDeps: {
            include: [
              'vant',
              'virtua/vue',
              'leaflet',
              'qrcode',
              'js-md5',
              'big.js',
              'dayjs',
              'dompurify',
              'echarts/core',
              'echarts/charts',
              'echarts/components',
              'echarts/renderers',
              'barcode-detector/ponyfill',
              'axe-core',
            ],
          },
          test: {
            name: 'screens',
            include: ['tests/**/*.browser.test.ts'],
            setupFiles: ['tests/setup.ts', 'tests/tidy.ts', 'tests/screens.ts'],
            // Whole journeys, on a machine that runs several browsers at once.
            testTimeout: 120000,
            // One lost tap on a loaded machine must not cost a whole run; a fault fails twice.
            retry: process.env.CI ? 1 : 0,
            expect: { poll: { timeout: 15000 } },
            browser: {
              enabled: true,
              headless: true,
              // Loading the app anew for each file would take a sixth of the whole time.
              isolate: false,
              screenshotFailures: false,
              viewport: { width: 375, height: 812 },
              provider: playwright({
                // What never comes fails soon, not at the end of its test's time.
                actionTimeout: 20000,
                launchOptions: { executablePath },
                contextOptions: {
                  locale: 'zh-CN',
                  timezoneId: 'Asia/Shanghai',
                  hasTouch: true,
                  reducedMotion: 'reduce',
                  geolocation: { latitude: 30.59276, longitude: 114.30525 },
                  permissions: ['geolocation'],
                },
              }),
              instances: [{ browser: 'chromium' }],
            },
          },
        },
      ],
    },
  }),
)
