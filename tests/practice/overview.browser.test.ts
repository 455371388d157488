/*
 * Loads the practice's start page into an iframe, because its search runs in the page's own script
 * and `checkVisibility` needs a real layout. Two of the three files share a title, so their links
 * must appear under one heading of 400.
 */
import { expect, it, onTestFinished } from 'vitest'
import { areaFiles } from '../../practice/index'
import { createPractice, type Area } from '../../practice/practice'

const file = (title: string, folder: string): Area => ({
  title,
  links: Array.from({ length: 200 }, (_, at) => ({ text: `订单${at}`, as: 'shop', page: `/${folder}/page${at}` })),
})

it('finds one link among 600, by heading, name and path', async () => {
  const practice = createPractice({
    entrance: areaFiles.entrance,
    'old/a': file('旧电池', 'collect'),
    sales: file('销售', 'sales'),
    'old/b': file('旧电池', 'sellOld'),
  })
  const frame = document.createElement('iframe')
  frame.srcdoc = await (await practice.answer(new Request('http://localhost/practice'))).text()
  onTestFinished(() => frame.remove())
  // The handler is set before the frame is added, so the load event cannot be missed.
  await new Promise(loaded => {
    frame.onload = loaded
    document.body.append(frame)
  })
  const page = frame.contentDocument!
  const shown = (selector: string) =>
    [...page.querySelectorAll(selector)].filter(one => one.checkVisibility()).map(one => one.textContent)
  function search(words: string) {
    const field = page.querySelector('input')!
    field.value = words
    field.dispatchEvent(new Event('input'))
  }

  expect([shown('summary'), shown('.entry')]).toEqual([['旧电池 400', '销售 200'], []])
  page.querySelectorAll('summary')[1].click()
  expect(shown('.entry')).toHaveLength(200)

  // Both words must match: one fits the heading, the other a link in each of its two files.
  search('旧电池 订单199')
  expect(shown('summary')).toEqual(['旧电池 2'])
  search('sellold/page199')
  expect(shown('.entry')).toEqual(['订单199 shop'])
  search('没有的')
  expect([shown('summary'), shown('#nothing')]).toEqual([[], ['没有找到']])
  // An empty search brings back the group opened before.
  search('')
  expect(shown('.entry')).toHaveLength(200)
})
