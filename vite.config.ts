import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { kitStyles } from './vite/kitStyles.ts'
import { practiceBackend } from './vite/practice.ts'
import { pwa } from './vite/pwa.ts'

export default defineConfig({
  plugins: [vue(), kitStyles(), practiceBackend(), pwa()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  server: { host: true, port: 5173 },
  build: {
    target: ['chrome87', 'safari14'],
    cssTarget: ['chrome87', 'safari14', 'ios14'],
    rolldownOptions: {
      output: {
        codeSplitting: {
          // Each small file costs a slow network a round trip: what many pages share comes as one.
          groups: [
            { name: 'start', tags: ['$initial'], priority: 2 },
            { name: 'shared', minShareCount: 5, priority: 1 },
          ],
        },
      },
    },
  },
  optimizeDeps: { include: ['vant'] },
})
