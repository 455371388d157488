import { afterAll, afterEach, beforeAll, beforeEach, expect, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { Practice } from '../../practice/practice'
import { chooseFiles, openApp, photo, take } from '../app'

export const roleHome = '/home/pages/newHome'

/** Enters by the account's card on /practice, which leads to the first page of its role, or by its link to another. */
export async function enter(account: string, practice: Practice, page?: string) {
  const links = practice.areas.flatMap(area => area.links)
  if (page && !links.some(link => 'page' in link && link.as === account && link.page === page))
    throw new Error(`/practice has no link to ${page} for "${account}"`)
  const reply = await practice.answer(new Request(`${location.origin}/practice/enter?as=${account}`))
  const [, first] = (await reply.text()).match(/location\.replace\('\/#' \+ "([^"]+)"\)/)!
  await openApp(page ?? first, account, practice, undefined, { guideFlagMenu: true })
}

export async function answer(question: string | RegExp, choice = '确定') {
  const dialog = page.getByRole('alertdialog')
  await expect.element(dialog.getByText(question)).toBeVisible()
  await dialog.getByRole('button', { name: choice }).click()
}

/** Gives the app a camera. The time that it wants between two photos passes at once. */
export function useCamera() {
  const now = performance.now.bind(performance)
  let ahead = 0
  let stop = () => {}
  beforeAll(async () => void (stop = chooseFiles(await photo())))
  afterAll(() => stop())
  beforeEach(() => void vi.spyOn(performance, 'now').mockImplementation(() => now() + ahead))
  afterEach(() => void vi.restoreAllMocks())
  return async (...labels: string[]) => {
    for (const label of labels) {
      await take(label)
      ahead += 2001
    }
  }
}
