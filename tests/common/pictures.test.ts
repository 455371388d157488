import { existsSync, readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { picture, pictureFiles } from '@/common/pictures'
import * as menus from '@/common/session/menuTable'

const folder = new URL('../../public/pictures/', import.meta.url)

test('every picture of the menus, and every other name, has its file', () => {
  const boxes = Object.values(menus).flatMap(table => (typeof table === 'object' ? Object.values(table) : []))
  const shown = boxes.flatMap(box => Object.entries(Object(box)).filter(([field]) => /^(icon|img|newImg)/.test(field)))
  expect(shown.length).toBeGreaterThan(100)
  expect(shown.filter(([, address]) => address === picture('default'))).toEqual([])
  expect([...pictureFiles.values()].filter(file => !existsSync(new URL(file, folder)))).toEqual([])
})

test('a name leads to the file of its own', () => {
  const drawn = readdirSync(folder).filter(file => file.endsWith('.svg'))
  expect(drawn.filter(file => picture(file) !== '/pictures/' + file)).toEqual([])
  expect(picture('https://shop.example/sfa/biz/img/vlmfxbg.png')).toBe('/pictures/vlmfxbg.png')
  expect(picture('/recycle/static/tabBar/icon_04.png')).toBe('/pictures/03.svg')
  expect(picture('view/images/agreement/img1.png')).toBe('/pictures/agreement-img1.svg')
  expect(picture('view/images/unheard-of.webp')).toBe('/pictures/default.svg')
})
