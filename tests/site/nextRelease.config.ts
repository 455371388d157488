import { mergeConfig } from 'vite'
import viteConfig from '../../vite.config.ts'

/** The same app as a release in which every file has another name. */
export default mergeConfig(viteConfig, { build: { rolldownOptions: { output: { hashCharacters: 'hex' } } } })
