import { markRaw, onActivated, onBeforeUnmount, onDeactivated, shallowReactive, watch, type Component } from 'vue'

/** A screen of its own above the pages: a dialog, the code scanner, the place picker, a picture. */
export interface Layer {
  id: number
  component: Component
  props: Record<string, unknown>
  close(result?: unknown): void
}

export const layers = shallowReactive<Layer[]>([])

/** What the back key closes before it closes a page, the latest last. */
const closers: (() => void)[] = []
let lastId = 0

/** Registers something that lies above the page until the returned function is called. */
export function closeOnBack(close: () => void) {
  closers.push(close)
  return () => {
    const at = closers.lastIndexOf(close)
    if (at >= 0) closers.splice(at, 1)
  }
}

/** Closes what lies above the page; false when nothing does. */
export function closeTopLayer() {
  const close = closers.at(-1)
  close?.()
  return Boolean(close)
}

/**
 * Shows a component above everything and waits for it. It ends by emitting `close` with its result;
 * the back key closes it without one.
 */
export function openLayer<Result>(component: Component, props: Record<string, unknown> = {}) {
  return new Promise<Result | undefined>(resolve => {
    const close = (result?: unknown) => {
      const at = layers.indexOf(layer)
      if (at < 0) return
      layers.splice(at, 1)
      release()
      resolve(result as Result | undefined)
    }
    const layer: Layer = { id: ++lastId, component: markRaw(component), props, close }
    const release = closeOnBack(() => close())
    layers.push(layer)
  })
}

export function closeAllLayers() {
  for (const layer of [...layers]) layer.close()
}

/** For pop-ups that a page draws itself: the back key closes them while `isOpen` gives true. */
export function useCloseOnBack(isOpen: () => boolean, close: () => void) {
  let release: (() => void) | undefined
  const drop = () => {
    release?.()
    release = undefined
  }
  watch(
    isOpen,
    open => {
      drop()
      if (open) release = closeOnBack(close)
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(drop)
  onDeactivated(drop)
  onActivated(() => {
    if (isOpen()) release ??= closeOnBack(close)
  })
}
