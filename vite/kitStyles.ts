import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join, relative } from 'node:path'
import type { Plugin } from 'vite'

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
      const wanted = new Set<string>()
      for (const [, names] of code.matchAll(/import\s*\{([^}]+)\}\s*from\s*["'](?:vant|[^"']*\/vant\.js[^"']*)["']/g))
        for (const name of names.split(','))
          for (const sheet of sheets(name.split(/\sas\s/)[0].trim())) wanted.add(sheet)
      if (!wanted.size) return
      return { code: [...wanted].map(sheet => `import '${sheet}'`).join('\n') + '\n' + code, map: null }
    },
  }
}
