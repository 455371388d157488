import { defineConfig, mergeConfig } from 'vitest/config'
import viteConfig from '../../vite.config.ts'
import { clockOption } from '../today.ts'

/** The built app behind the gateway: `npm run test:site`. It needs Caddy, OpenSSL and a fresh dist/. */
export default mergeConfig(
  viteConfig,
  defineConfig({
    test: {
      execArgv: [clockOption],
      include: ['tests/site/*.site.ts'],
      testTimeout: 60000,
      hookTimeout: 60000,
      expect: { poll: { timeout: 15000 } },
    },
  }),
)
