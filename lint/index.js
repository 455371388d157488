import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { noBrowserFacility } from './browser.js'
import { disableSaysWhy } from './comments.js'
import { importDirection, navigateByPage, noEndpointInComponent, noKitPopup } from './imports.js'

// ESLint keeps its cache until a plugin's version changes, so the version follows the rules' code.
const code = createHash('sha1')
for (const file of readdirSync(new URL('.', import.meta.url))) code.update(readFileSync(new URL(file, import.meta.url)))

/** Our own ESLint rules; `eslint.config.js` says where each holds. */
export default {
  meta: { name: 'house', version: code.digest('hex') },
  rules: {
    'disable-says-why': disableSaysWhy,
    'import-direction': importDirection,
    'navigate-by-page': navigateByPage,
    'no-browser-facility': noBrowserFacility,
    'no-endpoint-in-component': noEndpointInComponent,
    'no-kit-popup': noKitPopup,
  },
}
