/*
 * Opens the contest board as a manager and counts the rows of its groups in the page itself. Long
 * groups start cut to nine rows, and the test opens and closes three of them.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { openApp, says } from '../app'

const group = (name: string) => page.getByRole('heading', { name, exact: true }).element().closest('section')!
/** Without the line of heads. */
const rowsOf = (name: string) => group(name).querySelectorAll('tbody tr:not(.divider)').length
const more = (name: string) => group(name).querySelector<HTMLElement>('.more')

test('a long group opens up to its winning places and closes again', async () => {
  await openApp('/activity/fightHard/index', 'manager')
  // rowsOf reads the page at once, without waiting, so the groups have to be there first.
  await says('小额配套组')
  const counts = ['第一组', '第二组', '第三组', '第四组', '第五组', '第六组', '第七组', '小额配套组'].map(rowsOf)
  expect(counts).toEqual([3, 9, 9, 9, 9, 3, 2, 8])
  // Nine rows are all that this group has, so it offers nothing to open.
  expect(more('第二组')).toBeNull()

  for (const [name, places] of [
    ['第三组', 24],
    ['第四组', 12],
    ['第五组', 59],
  ] as const) {
    expect(more(name)!.innerText).toBe('查看更多')
    more(name)!.click()
    await expect.poll(() => rowsOf(name)).toBe(places)
    expect(more(name)!.innerText).toBe('收起')
    more(name)!.click()
    await expect.poll(() => rowsOf(name)).toBe(9)
  }
})
