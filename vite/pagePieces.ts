import type { Plugin } from 'vite'

const table = /\/src\/app\/lazyPages\.ts$/
const prefix = 'page-files/pages-'

/** Whether a module is a piece of the table of page files. */
export const isPagePiece = (id: string) => id.startsWith('\0' + prefix)

const importTable = (names: string[], source: (name: string) => string, then = '') =>
  `{\n${names.map(name => `${JSON.stringify(name)}: () => import(${JSON.stringify(source(name))})${then},`).join('\n')}\n}`

/**
 * Cuts the table of page files into one piece for each top folder, fetched with the first page that needs it.
 * Whole, with the hashed names of every page's scripts and styles, it would be a third of the first load.
 */
export function pagePieces(): Plugin {
  const folders = new Map<string, string[]>()

  return {
    name: 'page-pieces',
    apply: 'build',
    // By then the table's glob has become the list of files.
    enforce: 'post',
    transform: {
      filter: { id: table },
      handler(code) {
        folders.clear()
        for (const [, file, folder] of code.matchAll(/"(\/src\/([^/"]+)\/[^"]+\.vue)":/g))
          folders.set(folder, [...(folders.get(folder) ?? []), file])
        if (!folders.size) this.error('found no page files in the table')
        return {
          code: `const pieces = ${importTable([...folders.keys()], folder => prefix + folder)}
export const findLazyPage = async file => (await pieces[file.split('/')[2]]?.())?.default[file]`,
          map: { mappings: '' },
        }
      },
    },
    resolveId: { filter: { id: new RegExp(`^${prefix}`) }, handler: id => '\0' + id },
    load(id) {
      if (!isPagePiece(id)) return
      const files = folders.get(id.slice(prefix.length + 1))!
      return `export default ${importTable(files, file => file, '.then(page => page.default)')}`
    },
  }
}
