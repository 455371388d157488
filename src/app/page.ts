import { inject, onScopeDispose, type InjectionKey } from 'vue'
import type { PageQuery } from './registry'
import { goBack, topPage, type HideCause, type Page } from './stack'

export const pageKey: InjectionKey<Page> = Symbol('page')

/**
 * What a page's component, or a part of it, knows of the page it stands on. `setup` is its load; the hooks tell the rest.
 */
export function usePage<Query extends object = PageQuery>() {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage needs a page around it')
  const timers = new Set<ReturnType<typeof setTimeout>>()
  // A part of the page that goes away takes its hooks with it.
  function add<Hook>(hooks: Hook[], hook: Hook) {
    hooks.push(hook)
    onScopeDispose(() => void hooks.splice(hooks.indexOf(hook), 1))
  }
  const onClose = (callback: () => void) => add(page.hooks.close, callback)
  onClose(() => timers.forEach(clearTimeout))

  /** Runs later, unless the page is no longer the one on the screen: pauses before a page leaves belong to it. */
  function later(time: number, action: () => void) {
    const timer = setTimeout(() => {
      timers.delete(timer)
      if (page === topPage()) action()
    }, time)
    timers.add(timer)
  }

  return {
    page,
    query: page.query as Partial<Record<keyof Query, string>>,
    /** Each time the page comes to the screen, also from another app; the first time with true. */
    onShow: (callback: (first: boolean) => void) => add(page.hooks.show, callback),
    onHide: (callback: (cause: HideCause) => void) => add(page.hooks.hide, callback),
    onClose,
    setTitle: (title: string) => void (page.title = title),
    /** For pages that hold a web page in a frame, which would begin anew when it leaves the document. */
    keepDrawn: () => void (page.staysDrawn = true),
    later,
    /** Goes back after a pause that lets a message be read. */
    leave: (time = 0, pages = 1) =>
      time ? later(time, () => goBack(pages)) : void (page === topPage() && goBack(pages)),
  }
}

/** Repeats something while the page is on the screen, and no longer than the part of it that asked. */
export function useWhileShown(start: () => () => void) {
  const { page, onShow, onHide, onClose } = usePage()
  let stop: (() => void) | undefined
  const end = () => {
    stop?.()
    stop = undefined
  }
  onShow(() => {
    end()
    stop = start()
  })
  onHide(end)
  onClose(end)
  onScopeDispose(end)
  // A part that is drawn later begins at once.
  if (page.shown) stop = start()
}
