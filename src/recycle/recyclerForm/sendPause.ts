import { defineHandOver } from '@/common/navigation/handOver'

const pause = 5000

/** Keeps a button shut for a while after it has sent, on every open page of its kind and whatever the reply. */
function defineSendPause(name: string) {
  const running = defineHandOver<symbol>(name)
  return {
    lasts: () => Boolean(running.get()),
    /** For a change's `before`. */
    async begin() {
      const mine = Symbol()
      running.set(mine)
      setTimeout(() => running.get() === mine && running.clear(), pause)
    },
  }
}

export const orderPause = defineSendPause('recyclerOrderPause')
export const terminalPause = defineSendPause('recycleTerminalPause')
