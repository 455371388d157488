import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { h } from 'vue'
import CalendarSheet from '@/components/pickers/CalendarSheet.vue'
import { openApp, tap } from '../app'
import { standIn } from './standIn'

const heard: unknown[] = []
const tell = (what: unknown) => heard.push(what)
const staysOpen = () => {}
const props = { show: true, single: true, first: '2091-03-05', last: '2091-03-20', marks: { '2091-03-12': 37.5 } }
const Page = {
  render: () => h('div', h(CalendarSheet, { ...props, onTap: tell, onConfirm: tell, 'onUpdate:show': staysOpen })),
}

standIn(Page)

test('a single day is picked within its bounds, by its mark', async () => {
  await openApp('/home/pages/newHome', 'provider')
  const sheet = page.getByRole('dialog')
  // Today is not on offer: the nearest day stands in.
  await tap('确定')
  await sheet.getByText('37.5').click()
  for (const name of ['4', '21']) await expect.element(sheet.getByRole('button', { name, exact: true })).toBeDisabled()
  await tap('确定')
  expect(heard).toEqual([['2091-03-05', '2091-03-05'], '2091-03-12', ['2091-03-12', '2091-03-12']])
})

test('a range that is tapped from its last day keeps both ends', async () => {
  heard.length = 0
  props.single = false
  await openApp('/home/pages/newHome', 'provider')
  for (const day of ['18', '9', '确定']) await tap(day)
  expect(heard).toEqual(['2091-03-18', '2091-03-09', ['2091-03-09', '2091-03-18']])
})
