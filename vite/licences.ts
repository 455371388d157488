import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const packages = fileURLToPath(new URL('../node_modules/', import.meta.url))
/** The service worker is written after the app and made of these. */
const inWorker = [
  'idb',
  'workbox-core',
  'workbox-expiration',
  'workbox-precaching',
  'workbox-routing',
  'workbox-strategies',
].map(name => packages + name)

/** What a package contains and has no licence file for. */
const notes: Record<string, string> = {
  'zxing-wasm':
    'The reader is built from ZXing-C++, under the Apache License 2.0. Its text stands here with echarts.\n\n',
}

function licenceFiles(folder: string): string[] {
  const names = readdirSync(folder).filter(name => /^(licen[cs]e|notice)/i.test(name))
  return names
    .map(name => join(folder, name))
    .flatMap(path => (statSync(path).isDirectory() ? licenceFiles(path) : path))
}

function licenceOf(folder: string) {
  const { name, version } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  const texts = licenceFiles(folder).map(path => readFileSync(path, 'utf8').trim())
  if (!texts.length) throw new Error(`${name} has no licence file`)
  return `${name} ${version}\n\n${notes[name] ?? ''}${texts.join('\n\n')}\n`
}

/** Lays the licences of all packages that the built app contains beside it, as they ask. */
export function licences(): Plugin {
  return {
    name: 'licences',
    apply: 'build',
    generateBundle(_, bundle) {
      const folders = new Set(inWorker)
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk') continue
        for (const id of file.moduleIds) {
          const [folder] = /\/.*\/node_modules\/(@[^/]+\/)?[^/]+/.exec(id) ?? []
          if (folder) folders.add(folder)
        }
      }
      const source = [...folders]
        .sort()
        .map(licenceOf)
        .join(`\n${'-'.repeat(80)}\n\n`)
      this.emitFile({ type: 'asset', fileName: 'licences.txt', source })
    },
  }
}
