import { computed } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { useLostOrder } from '@/common/records/lostOrder'
import { listIn } from '@/common/requests/reply'
import { companyId, isTransferPoint, userType } from '@/common/session/recyclingAccount'
import { useCheckIn } from '../checkIn/checkIn'
import { useRepayment } from '../payment/repayment'
import { chosenParty, partyIsNew } from '../units/handOvers'
import type { RecyclerChoice } from '../units/units'
import { useCampaignCards } from './cards'
import { useOrderForm } from './form'
import { collectionSent, type CollectionOrderRecord } from './handOvers'
import { useSellerPrices } from './sellerPrices'
import { useSellerStock } from './sellerStock'

export const noSeller = '请选择回收渠道'

/** A provider or a transfer point enters what it collects from one seller. `useSubmission` sends it. */
export function useCollection() {
  const { query, onOpen, onShow } = usePage<{ record_id: string; type: string }>()
  const action = useAction()
  const lost = useLostOrder('bought')

  const form = useOrderForm(party => listIn(party?.priceList), action)
  const { entered, partyId: sellerId } = form

  // Other forms leave their party under the same key: only a fresh choice counts, or the unit that the address names.
  onOpen(() => {
    const handed = chosenParty.get()
    if (partyIsNew.take() || sameCode(handed?.record_id, query.record_id)) entered.party = handed
  })

  const checkIn = useCheckIn({ sellerId, proof: 'transfer' })
  const repayment = useRepayment({
    total: () => form.totals.value.allPrice,
    sellerId,
    buyerId: companyId,
    applies: () => !isTransferPoint(),
    acceptsZero: true,
  })

  function startAnew(kept: Partial<typeof entered> = {}) {
    form.reset(kept)
    Object.assign(checkIn.entered, { signed: undefined, xsdjImg: [], zfpzImg: [] })
    repayment.amount.value = ''
  }

  function changeSeller(party: RecyclerChoice | undefined) {
    const { outRemark, isKR } = entered
    if (!sameCode(party?.record_id, sellerId())) return startAnew({ party, outRemark, isKR })
    // The same seller with fresh prices: all that was entered still holds.
    entered.party = party
    form.reprice()
    void repayment.debt.reload()
  }

  /** What the pages above have done. */
  function catchUp() {
    if (collectionSent.take()) startAnew()
    if (partyIsNew.take()) changeSeller(chosenParty.get())
  }
  // After a reload the choice may be made before this page is set up: the stock must be that of the new seller.
  catchUp()
  onShow(catchUp)

  const prices = useSellerPrices(form)
  const stock = useSellerStock(form)
  const cards = useCampaignCards(form, {
    holder: () => entered.party && { recordId: sellerId(), ...(userType() === 'FWS' && { pRecordId: companyId() }) },
    applies: () => query.type === 'FWSSJD' && !stock.applies() && !isTransferPoint(),
  })
  /** The order earns a reward, so it needs its brand, the check-in and the photos. */
  const needsProof = computed(() => cards.applies() && cards.usedCards.value.length > 0)

  return {
    form,
    action,
    lost,
    prices,
    stock,
    cards,
    usesCards: computed(() => cards.usedCards.value.length > 0 && entered.party?.sys_platform === 'HSWD'),
    needsProof,
    checkIn,
    repayment,
    /** What keeps the order from going out, if anything does, but for the repayment. */
    problem() {
      if (needsProof.value && !entered.isKR) return '请选择电池品牌'
      return (
        prices.problem() ||
        form.problem(stock.kilogramsOf) ||
        stock.problem() ||
        cards.problem() ||
        (needsProof.value && checkIn.problem())
      )
    },
    /** The order but for the repayment. */
    fields(): CollectionOrderRecord {
      const { dgId = '', sfaUserId = '' } = entered.party ?? {}
      return {
        saleRecordType: '1',
        saleRecordId: dgId,
        ...form.fields(sfaUserId),
        ...(needsProof.value && { isKR: Number(entered.isKR), ...checkIn.fields() }),
      }
    },
  }
}

export type Collection = ReturnType<typeof useCollection>
