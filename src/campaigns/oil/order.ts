import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { showRefusal, useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { usePurchase } from '@/common/trade/purchase'
import { isSet } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { accepted, listIn } from '@/common/requests/reply'
import { buyerUserId } from '@/sfa/cart/buyer'
import { writeCart } from '@/sfa/cart/calls'
import { useCampaignCart } from '@/sfa/cart/campaignCart'
import { readOilCampaign } from './calls'
import type { OilCampaignHead } from './campaign'
import { oilReward } from './reward'

const actId = 4

/** Oil by the case, and the gift batteries that it brings: both stand in the cart. */
export function useOilOrder() {
  usePurchase()
  const { openPage } = usePage()

  async function load() {
    const answer = await readOilCampaign()
    return listIn(answer?.actGoodsData).length ? answer : undefined
  }
  const campaign = useRecord(load, { reloadOnShow: true })
  const head = computed<OilCampaignHead>(() => campaign.data.value?.actData || {})
  const goods = computed(() => listIn(campaign.data.value?.actGoodsData))
  const cart = useCampaignCart({
    actId,
    buyer: buyerUserId,
    placeholders: { goodsSku: '11', goodsCount: 1 },
    counts: line => line.goodsBrand !== 'Orvel',
    emptyWithoutList: true,
  })
  const reward = computed(() => oilReward(cart.total.value))

  /** A refusal is told, but the oil can be ordered without its gifts. */
  async function writeGifts() {
    const { zpGoodsSku, zpGoodsName, actGoodsId } = head.value
    if (!isSet(zpGoodsSku)) return
    const reply = await writeCart({
      userId: buyerUserId(),
      actId,
      goodsType: 'add',
      goodsSku: zpGoodsSku,
      goodsName: zpGoodsName ?? '',
      goodsCount: reward.value.batteries,
      actGoodsId,
    })
    if (!accepted(reply)) showRefusal(reply)
  }

  let last: Promise<unknown> = Promise.resolve()
  /** One write at a time, and each takes the number that counts by then: the newest goes out last. */
  function setGifts() {
    const mine = last.then(writeGifts)
    last = mine.catch(() => undefined)
    return mine
  }
  watch(
    () => reward.value.batteries,
    () => void quietly(setGifts()),
  )

  const ordering = useAction()
  async function submit() {
    const isPossible = () =>
      cart.hasGoods() && passes([[exact(head.value.remainingJyCount).lt(cart.total.value), '超过可购买总数']])
    if (!(await cart.settled()) || !isPossible()) return
    const { id } = head.value
    await ordering.read({
      overlay: '加载中',
      async load() {
        // Once more, since the last writes may be lost: the gifts go by what the cart holds.
        await cart.record.read()
        await setGifts()
      },
      then: () =>
        isPossible() && openPage('/sfa/pages/placeOrder/orderDetail', { type: actId, ...(isSet(id) && { id }) }),
    })
  }

  return { campaign, head, goods, cart, reward, submit }
}
