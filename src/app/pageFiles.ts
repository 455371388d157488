import type { Component } from 'vue'
import { findLazyPage } from './lazyPages'

/** What a first start opens comes with the app itself. */
const first = import.meta.glob<Component>(
  ['/src/pages/login/{index,login}.vue', '/src/components/myShowToast/myShowToast.vue'],
  { eager: true, import: 'default' },
)

/** Gives a page's component. */
export async function loadPage(path: string): Promise<Component> {
  const file = `/src/${path}.vue`
  const page = first[file] ?? (await findLazyPage(file))?.()
  if (!page) throw new Error(`There is no page file ${file}`)
  return page
}
