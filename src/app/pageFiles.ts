import type { Component } from 'vue'
import { findLazyPage } from './lazyPages'

/** What a first start opens comes with the app itself. */
const first = import.meta.glob<Component>(
  ['/src/pages/login/{index,login}.vue', '/src/components/myShowToast/myShowToast.vue'],
  { eager: true, import: 'default' },
)

const fileOf = (path: string) => `/src/${path}.vue`

/** Gives a page's component; nothing when the page is not built yet. */
export async function loadPage(path: string): Promise<Component | undefined> {
  const file = fileOf(path)
  return first[file] ?? (await findLazyPage(file))?.()
}

/** Those of the paths that have a page file. No page is loaded for it. */
export async function builtPages<Path extends string>(paths: readonly Path[]) {
  const found = await Promise.all(paths.map(fileOf).map(file => first[file] ?? findLazyPage(file)))
  return paths.filter((_, at) => found[at])
}
