import type { Component } from 'vue'

/**
 * A page's component stands in the file of its path: src/cloud/pages/deliver/deliveryItem.vue.
 * What pages share lies outside these folders, or in a folder named "parts".
 */
const files = import.meta.glob<{ default: Component }>([
  '/src/pages/*/*.vue',
  '/src/*/pages/**/*.vue',
  '/src/activity/*/*.vue',
  '/src/components/oldBatLi/*.vue',
  '!**/parts/**',
])

/** Loads a page's component; nothing when the page is not built yet. */
export const loadPage = async (path: string) => (await files[`/src/${path}.vue`]?.())?.default

export const isBuilt = (path: string) => `/src/${path}.vue` in files
