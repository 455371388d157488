import type { Component } from 'vue'

/**
 * A page's component stands in the file of its path: src/cloud/pages/deliver/deliveryItem.vue.
 * What pages share lies outside these folders, or in a folder named "parts".
 */
const files = import.meta.glob<Component>(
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

/**
 * The function that imports a page file, if there is such a file.
 * A build replaces this module with one that fetches the table folder by folder (vite/pagePieces.ts).
 */
export const findLazyPage = async (file: string): Promise<(() => Promise<Component>) | undefined> => files[file]
