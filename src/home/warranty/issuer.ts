import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { showDialog } from '@/app/ui'
import type { Action } from '@/common/records/action'
import { unlessRefused } from '@/common/requests/quietly'
import { useRecordFor } from '@/common/records/recordFor'
import { readShop } from './issuing'
import { issuerOf, type CardShop } from './shopRules'

export const showNotice = (text: string) => showDialog({ title: '提示', text, showCancel: false })

/** The shop that issues a card. It is asked for anew each time the form shows, and its notices are shown then. */
export function useIssuer(question: { dealerId: string; batchNumber: string; sku?: string }) {
  const { page } = usePage()
  let answer: Promise<CardShop | undefined>
  const shop = useRecordFor(
    () => question,
    () => (answer = readShop(question.dealerId, question.batchNumber, question.sku)),
  )
  const found = computed(() => issuerOf(shop.data.value))

  let telling: Promise<boolean> | undefined
  async function tell(notices: string[]) {
    for (const notice of notices) if (!(await showNotice(notice))) return false
    return true
  }
  watch(
    shop.data,
    () => {
      if (page.shown) telling ??= tell(found.value.notices).finally(() => (telling = undefined))
    },
    { flush: 'sync' },
  )

  /** Ends with the shop's answer: a second refusal leaves it to the server whether the card passes. */
  async function settle() {
    if (shop.state.value !== 'waiting') await unlessRefused(shop.read())
    while (shop.state.value === 'waiting') await unlessRefused(answer)
  }

  return {
    shop,
    issuer: computed(() => found.value.issuer),
    /** Whether a card can go out: its shop has answered, and the user has read all notices. */
    async ready(action: Action) {
      const isKnown = ['ready', 'empty'].includes(shop.state.value)
      if (!isKnown && !(await action.read({ overlay: '提交中~', load: settle }))) return false
      return (await telling) !== false
    },
  }
}
