import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { findPage, pagePaths, readQuery, resolveTarget, writeQuery } from '@/app/registry'

test('the registry holds every page once, the entry page first', () => {
  expect(new Set(pagePaths).size).toBe(pagePaths.length)
  expect(pagePaths[0]).toBe('pages/login/index')
  expect(findPage('/pages/login/index')).toMatchObject({ path: '/pages/login/index', meta: { isQuit: true } })
  expect(findPage('zbk/pages/activity/index')?.window.navigationBarTitleText).toBe(' 质保卡送现金')
  expect(findPage('home/pages/newHome')?.window).toEqual({ navigationStyle: 'custom' })
})

test('every registered page has its file', () => {
  const fileOf = (path: string) => new URL(`../../src/${path}.vue`, import.meta.url)
  expect(pagePaths.filter(path => !existsSync(fileOf(path)))).toEqual([])
})

test.each([
  ['/pages/login/index', '', 'pages/login/index'],
  [
    '../tabBar/batteryRecycle/batteryRecycle',
    'recycle/pages/JZZYDSale/orderDet',
    'recycle/pages/tabBar/batteryRecycle/batteryRecycle',
  ],
  ['nearbyCustomers?latitude=30.5', 'customerVisit/pages/select/index', 'customerVisit/pages/select/nearbyCustomers'],
  ['./myHome', 'cloud/pages/deliver/deliveryItem', 'cloud/pages/deliver/myHome'],
  ['/jsIndex/pages/jsIndex/krpd', '', 'jsIndex/pages/krpd'],
  ['/pages/login/nowhere?x=1', '', undefined],
])('%s leads from "%s" to %s', (target, top, path) => {
  expect(resolveTarget(target, top)?.path).toBe(path)
})

test('what a query carries arrives as it was meant', () => {
  const query = { name: '张三 & 李四=100%?', url: 'https://a.b/c?d=e&f#g', none: undefined }
  expect(readQuery(writeQuery(query))).toEqual({ ...query, none: '' })
  expect(readQuery('a=100%&b=%E5%BC%A0&c&d=x=y')).toEqual({ a: '100%', b: '张', c: '', d: 'x=y' })
})
