import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { picture, type PictureName } from '@/common/pictures/pictures'
import * as menus from '@/common/session/menuTable'
import { expectError } from '../errors'
import { found, sources } from '../sources'

const isMissing = (address: string) => !existsSync(new URL(`../../public${address}`, import.meta.url))

test('every picture of the menus has its file', () => {
  const shown = found(JSON.stringify(menus), /"(\/pictures\/[^"]*)"/g)
  expect(shown.length).toBeGreaterThan(100)
  expect(shown.filter(isMissing)).toEqual([])
})

test('every address that is written out has its file', () => {
  const written = sources().flatMap(({ text }) => found(text, /["'`(](\/pictures\/[\w./-]+)["'`)]/g))
  expect(written).not.toEqual([])
  expect(written.filter(isMissing)).toEqual([])
})

test('a name is the file’s, and one without a file is an error', () => {
  expect(picture('empty')).toBe('/pictures/empty.svg')
  expect(picture('vlmfxbg.png')).toBe('/pictures/vlmfxbg.png')
  expectError('no picture "wallet/unheard-of"')
  picture('wallet/unheard-of' as PictureName)
})
