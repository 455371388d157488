import { watch } from 'vue'
import { addressOf, findPage, type Target } from '@/app/registry'
import { onStackChange, reopenPages, stack, type KeptPage } from '@/app/stack'
import { userValue } from './userStorage'

const stored = () => userValue<KeptPage[]>('pages')

/** Keeps the open pages and what is entered on them: cheap phones drop the app while their camera is open. */
export function keepPages() {
  stored().set(
    stack.map(({ path, query, entries, drafts, backTo, finished }) => ({
      path,
      query,
      entries,
      drafts,
      backTo,
      finished,
    })),
  )
}
onStackChange(keepPages)
watch(() => stack.map(({ finished }) => finished).join(), keepPages, { flush: 'sync' })

/** Whether this user had pages open in this tab. */
export const hasKeptPages = () => Boolean(stored().get()?.length)

/** After a reload the same pages lie over each other. Gives false when another address was typed, or one must not open. */
export function reopenKept(target: Target, mayOpen: (page: Target) => boolean) {
  const pages = stored().get()
  const top = pages?.at(-1)
  if (!top || addressOf(top) !== addressOf(target)) return false
  if (!pages?.every(page => findPage(page.path) && mayOpen(page))) return false
  reopenPages(pages)
  return true
}
