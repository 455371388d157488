import { computed, onScopeDispose, watch } from 'vue'
import { isSet } from '@/common/values/codes'
import { quietly } from '@/common/requests/quietly'
import { useRecordFor } from '@/common/records/recordFor'
import { sideRead } from '@/common/records/sideRead'
import { countsBatteries } from '@/common/session/recyclingAccount'
import { carBatteries, rewardOf, usedCards } from '../orders/reward'
import { readCampaignCards, type CardHolder } from './calls'
import type { OrderForm } from './form'
import { asOrderLine } from './lines'

const typingPause = 800

interface CampaignCardOptions {
  /** Whose cards they are. */
  holder(): CardHolder | undefined
  /** Whether the order can earn a reward. */
  applies(): boolean
}

/** The seller's campaign cards, how many of them the form's batteries use, and what that earns. */
export function useCampaignCards({ entered, isTradeIn }: OrderForm, { holder, applies }: CampaignCardOptions) {
  const record = useRecordFor(holder, async () => {
    const asked = holder()
    return asked && isSet(asked.recordId) ? readCampaignCards(asked) : []
  })
  const side = sideRead(record, '质保卡', holder)
  const refresh = () => void quietly(record.read())

  // Another order may use cards up meanwhile.
  let timer: ReturnType<typeof setTimeout> | undefined
  watch([() => entered.list, () => entered.isKR], () => {
    clearTimeout(timer)
    timer = setTimeout(refresh, typingPause)
  })
  onScopeDispose(() => clearTimeout(timer))

  const allCards = computed(() => record.data.value ?? [])
  const lines = computed(() => entered.list.map(line => asOrderLine(line, countsBatteries())))
  const rewardedCount = computed(() => Math.min(carBatteries(lines.value), allCards.value.length))

  return {
    applies,
    side,
    /** What keeps the order from going out, if anything does. */
    problem: () => (applies() ? side.problem() : undefined),
    allCards,
    /** The reward depends on the brand. */
    asksBrand: computed(() => applies() && allCards.value.length > 0),
    /** The batteries that are rewarded. */
    rewardedCount,
    /** The cards that the order uses. */
    usedCards: computed(() => usedCards(allCards.value, lines.value)),
    /** Not known without the brand, for which a trade-in is not asked. */
    rewardAmount: computed(() =>
      entered.isKR || isTradeIn ? `￥${rewardOf(lines.value, rewardedCount.value, entered.isKR)}` : '--',
    ),
  }
}

export type CampaignCards = ReturnType<typeof useCampaignCards>
