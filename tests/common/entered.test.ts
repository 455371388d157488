import { createApp, effectScope } from 'vue'
import { afterEach, expect, test } from 'vitest'
import { pageKey } from '@/app/page'
import { restartAt, stack, topPage } from '@/app/stack'
import { enteredOn, fillIn, useDraft, useLastingDraft } from '@/common/forms/draft'

afterEach(() => void (stack.length = 0))

/** An open page with two forms; the user touches it from then on. */
function openForms() {
  restartAt('/home/pages/newHome')
  const page = topPage()!
  const app = createApp({}).provide(pageKey, page)
  const [price, visit] = app.runWithContext(() =>
    effectScope().run(() => [
      useDraft('price', { price: '9250', place: '', at: 0 }),
      useLastingDraft('visit', { remark: '', photos: [] as string[] }, () => false),
    ]),
  )! as [{ price: string; place: string; at: number }, { remark: string; photos: string[] }]
  for (const name in page.drafts) page.drafts[name] ||= JSON.stringify(page.entries[name])
  return { page, price, visit }
}

test('what the user has entered on a page is told from what the page fills in, whenever that comes', () => {
  const { page, price, visit } = openForms()
  const entered = () => JSON.stringify(enteredOn(page))
  const nothing = entered()
  price.price = '92500'
  const typed = entered()
  expect(typed).not.toBe(nothing)
  // The phone's position and the time come late, and differ at every try.
  fillIn(price, () => Object.assign(price, { place: '武汉市', at: 1 }))
  expect(entered()).toBe(typed)
  price.place = '宜昌市'
  expect(entered()).not.toBe(typed)
  Object.assign(price, { price: '9250', place: '武汉市' })
  expect(entered()).toBe(nothing)
  visit.photos.push('7')
  expect(entered()).not.toBe(nothing)
})
