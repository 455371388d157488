import { computed, ref, shallowRef } from 'vue'
import { usePage, useWhileShown } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction, type Change } from '@/common/records/action'
import { useLostOrder } from '@/common/records/lostOrder'
import type { DrawResult } from './calls'

interface FlipDrawRules {
  /** The balance does not cover a draw, and none is free. */
  isShort(): boolean
  /** What the server says then. */
  shortMessage: string
  /** What the pop-up says when nothing was won, and when the balance is too small. */
  texts: { nothing: string; short: string }
  /** Tells the prize. */
  won(prize: DrawResult): string
  /** Asked before the draw. */
  question(): string
  /** How long a card turns before the draw goes out. */
  pause: number
  draw(): Change<DrawResult>
  /** Reads balance and free draws anew. */
  reload(): unknown
}

export type DrawOutcome = 'win' | 'nothing' | 'short'

/** What the draws paid in points have in common. */
export const pointsDraw = {
  shortMessage: '积分不足',
  texts: {
    nothing: '很抱歉您未抽中奖品，不要气馁，下次加油哦！',
    short: '您的积分不够哦，快去赚取积分吧！',
  },
  pause: 3000,
}

/** One draw behind six cards: the card that was tapped turns until the outcome is known. */
export function useFlipDraw(rules: FlipDrawRules) {
  const { isShort, shortMessage, texts, won, question, pause, draw, reload } = rules
  const { page, later } = usePage()
  const { run, running } = useAction()
  const lost = useLostOrder('prizes', () => ({ platform: 'DRAW' }))

  /** Its number, from 1; 0 while all lie still. */
  const turning = ref(0)
  const isOpen = ref(false)
  /** Stands while its pop-up closes. */
  const outcome = ref<DrawOutcome>('nothing')
  const prize = shallowRef<DrawResult>({})

  const text = () => (outcome.value === 'win' ? won(prize.value) : texts[outcome.value])

  function show(result: DrawOutcome) {
    outcome.value = result
    // Whoever has left in the meantime hears of the prize all the same.
    if (page.state === 'leaving') void showDialog({ text: text(), showCancel: false })
    else isOpen.value = true
  }

  let stop: (() => void) | undefined
  useWhileShown(() => () => stop?.())

  /** Gives false when the user leaves in the meantime: nobody would see the draw. */
  function turn(card: number, time: number) {
    turning.value = card
    return new Promise<boolean>(resolve => {
      const timer = setTimeout(resolve, time, true)
      stop = () => {
        clearTimeout(timer)
        resolve(false)
      }
    })
  }

  /** What the next draw costs is known only once the figures have been read anew. */
  const isReading = ref(false)
  async function readAnew() {
    await reload()
    isReading.value = false
  }

  const isBusy = computed(() => running.value || isReading.value || Boolean(turning.value) || isOpen.value)

  async function pickCard(card: number) {
    if (isBusy.value) return
    if (isShort()) {
      if (await turn(card, 500)) show('short')
      turning.value = 0
      return
    }
    const change = draw()
    /** The figures on the screen are no longer true. */
    let isOutdated = false
    await run({
      ...change,
      send() {
        isOutdated = true
        return change.send()
      },
      ask: { title: '', text: question() },
      async before() {
        await change.before?.()
        return turn(card, pause)
      },
      changed: () => void (isOutdated = true),
      then(result) {
        prize.value = result ?? {}
        show(result?.prizeLvl ? 'win' : 'nothing')
      },
      refused({ message }) {
        if (message === shortMessage) show('short')
        else showToast(message)
      },
    })
    turning.value = 0
    isReading.value = isOutdated
    if (isOutdated) later(0, readAnew)
  }

  return {
    turning,
    isBusy,
    isOpen,
    outcome,
    prize,
    lost,
    shortMessage,
    text,
    pickCard,
    close: () => (isOpen.value = false),
  }
}

export type FlipDraw = ReturnType<typeof useFlipDraw>
