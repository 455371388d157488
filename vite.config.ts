import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { chunks } from './vite/chunks.ts'
import { kitStyles } from './vite/kitStyles.ts'
import { licences } from './vite/licences.ts'
import { missingSettings } from './vite/missingSettings.ts'
import { pagePieces } from './vite/pagePieces.ts'
import { practiceBackend } from './vite/practice.ts'
import { pwa } from './vite/pwa.ts'

export default defineConfig({
  plugins: [vue(), kitStyles(), pagePieces(), chunks(), practiceBackend(), pwa(), licences(), missingSettings()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  server: { host: true, port: 5173 },
  build: {
    target: ['chrome87', 'safari14'],
    cssTarget: ['chrome87', 'safari14', 'ios14'],
    // A control of the kit that nobody places falls away: the picker alone would bring the tabs along.
    rolldownOptions: { treeshake: { manualPureFunctions: ['defineComponent', 'withInstall'] } },
  },
  optimizeDeps: { include: ['vant'] },
})
