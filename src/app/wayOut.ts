import type { PageAddress, PageQuery } from './registry'
import { goBack, restartAt, stack, topPage, type Page } from './stack'
import { showDialog } from './ui'

// The user's own ways out of a page: "back", the home sign and the tabs. They ask before anything typed is lost.

/** The user touches a control of the page: from now on a change of its drafts is the user's, not the page's own. */
export function noteTouch({ drafts, entries }: Page, target: EventTarget | null) {
  if (!(target instanceof Element) || !target.closest('button, label, input, select, textarea, [role]')) return
  for (const name in drafts) drafts[name] ||= JSON.stringify(entries[name])
}

/** Whether the user has changed a draft since the first touch. */
export const isEdited = ({ drafts, entries }: Page, name: string) =>
  Boolean(drafts[name]) && drafts[name] !== JSON.stringify(entries[name])

/**
 * Closes these pages by `go`, and asks first where entries would be lost. Gives what `go` gives, and true while the user
 * is asked.
 */
function closeBy(closing: Page[], go: () => boolean) {
  if (!closing.some(page => Object.keys(page.drafts).some(name => isEdited(page, name)))) return go()
  const top = topPage()
  void showDialog({ text: '返回后录入内容将丢失', cancelText: '继续录入' }).then(
    agreed => agreed && top === topPage() && go(),
  )
  return true
}

/** The home sign and the tabs: every open page closes. */
export const startAt = (address: PageAddress, query?: PageQuery) =>
  closeBy(stack, () => {
    restartAt(address, query)
    return true
  })

/**
 * The bar's arrow and the phone's key: the page on top may have named where they lead. Gives false when there is nothing
 * to go back to.
 */
export function pressBack(pages = 1) {
  const target = topPage()?.backTo
  return target ? startAt(target) : closeBy(stack.slice(-pages), () => goBack(pages))
}
