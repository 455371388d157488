import type { Component } from 'vue'

/** What a first start opens comes with the app itself. */
const first = import.meta.glob<Component>(
  ['/src/pages/login/{index,login}.vue', '/src/components/myShowToast/myShowToast.vue'],
  { eager: true, import: 'default' },
)

/**
 * A page's component stands in the file of its path: src/cloud/pages/deliver/deliveryItem.vue.
 * What pages share lies outside these folders, or in a folder named "parts".
 */
const others = import.meta.glob<Component>(
  [
    '/src/pages/*/*.vue',
    '/src/*/pages/**/*.vue',
    '/src/activity/*/*.vue',
    '/src/components/oldBatLi/*.vue',
    '!/src/pages/login/{index,login}.vue',
    '!**/parts/**',
  ],
  { import: 'default' },
)

/** Gives a page's component; nothing when the page is not built yet. */
export async function loadPage(path: string) {
  const file = `/src/${path}.vue`
  return first[file] ?? others[file]?.()
}
