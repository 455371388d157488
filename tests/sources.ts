import { readdirSync, readFileSync } from 'node:fs'

const src = new URL('../src/', import.meta.url)

/** The app's scripts, components and style sheets, for tests that look through all of them. */
export const sources = () =>
  readdirSync(src, { recursive: true, encoding: 'utf8' })
    .filter(file => /\.(ts|vue|css)$/.test(file))
    .map(file => ({ file, text: readFileSync(new URL(file, src), 'utf8') }))

/** The first group of each match. */
export const found = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, group]) => group)
