import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join, relative } from 'node:path'
import type { Plugin } from 'vite'

const kitImport = /import\s*\{([^}]+)\}\s*from\s*["'](?:vant|[^"']*\/vant\.js[^"']*)["']/g
const kebab = (name: string) => name.replace(/([a-z0-9])([A-Z])/g, '$1-$2').toLowerCase()

/**
 * Adds the style sheets of the controls that a file imports from the kit, so that a page loads those alone.
 * The sheets are named one by one: style modules of the kit would be packed anew each time a page uses another one.
 */
export function kitStyles(): Plugin {
  const root = dirname(createRequire(import.meta.url).resolve('vant/package.json'))
  const known = new Map<string, string[]>()

  function sheets(name: string) {
    const folder = join(root, 'es', kebab(name), 'style')
    if (!known.has(name)) {
      let list: string[] = []
      try {
        const text = readFileSync(join(folder, 'index.mjs'), 'utf8')
        list = [...text.matchAll(/import "([^"]+\.css)"/g)]
          .map(([, file]) => 'vant/' + relative(root, join(folder, file)).replaceAll('\\', '/'))
          // The kit's icon font is heavier than a page.
          .map(sheet => (sheet === 'vant/es/icon/index.css' ? '@/styles/kitIcons.css' : sheet))
      } catch {
        // Functions and types of the kit have no style of their own.
      }
      known.set(name, list)
    }
    return known.get(name)!
  }

  return {
    name: 'kit-styles',
    enforce: 'post',
    transform(code, id) {
      if (id.includes('node_modules') || !/\.(vue|ts)(\?|$)/.test(id)) return
      // The sheets go on the line of the kit's import, so that no line moves and the source map stays right.
      const styled = code.replace(kitImport, (statement, names: string) => {
        const wanted = new Set(names.split(',').flatMap(name => sheets(name.split(/\sas\s/)[0].trim())))
        return statement + [...wanted].map(sheet => `;import '${sheet}'`).join('')
      })
      if (styled !== code) return { code: styled, map: null }
    },
  }
}
