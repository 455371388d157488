import { computed, shallowReactive } from 'vue'
import { closeOnBack } from './layers'
import { holdTaps } from './tapGuard'

export interface Toast {
  id: number
  text: string
  /** Taps on the page are blocked while it shows. */
  mask: boolean
}

export interface DialogOptions {
  title?: string
  text?: string
  confirmText?: string
  cancelText?: string
  /** False leaves the one way on. */
  showCancel?: boolean
}

export interface Dialog extends DialogOptions {
  id: number
  answer(confirmed?: boolean): void
}

interface Overlay {
  id: number
  text: string
  mask: boolean
}

/** What the frame draws above pages and layers. */
export const ui = shallowReactive({
  toast: undefined as Toast | undefined,
  dialogs: [] as Dialog[],
  overlays: [] as Overlay[],
})

let lastId = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined

export function showToast(text: unknown, { duration = 2000, mask = false } = {}) {
  clearTimeout(toastTimer)
  const shown = text == null ? '' : String(text)
  ui.toast = shown ? { id: ++lastId, text: shown, mask } : undefined
  if (!shown) return
  holdTaps()
  toastTimer = setTimeout(() => (ui.toast = undefined), duration)
}

/** Asks; true when the user confirms. The back key answers no. */
export const showDialog = async (options: DialogOptions | string) => Boolean(await showChoice(options))

/** A question whose "no" does something too: the back key gives neither answer. */
export function showChoice(options: DialogOptions | string) {
  return new Promise<boolean | undefined>(resolve => {
    const answer = (confirmed?: boolean) => {
      ui.dialogs = ui.dialogs.filter(other => other !== dialog)
      release()
      resolve(confirmed)
    }
    const dialog: Dialog = { ...(typeof options === 'string' ? { text: options } : options), id: ++lastId, answer }
    const release = closeOnBack(() => answer())
    holdTaps()
    ui.dialogs = [...ui.dialogs, dialog]
  })
}

/** Shows the waiting overlay until the returned function is called; several may lie over each other. */
export function showLoading(text = '加载中', { mask = true } = {}) {
  const overlay: Overlay = { id: ++lastId, text, mask }
  ui.overlays = [...ui.overlays, overlay]
  return () => {
    ui.overlays = ui.overlays.filter(other => other !== overlay)
  }
}

/** Taps and the back key do nothing while this holds. */
export const blocked = computed(() => ui.overlays.some(overlay => overlay.mask) || Boolean(ui.toast?.mask))

/** Leaves nothing of the former session on the screen. */
export function clearUi() {
  ui.overlays = []
  for (const dialog of ui.dialogs) dialog.answer()
}
