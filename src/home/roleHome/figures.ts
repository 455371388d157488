import { computed, ref, shallowRef, type Ref } from 'vue'
import { isOneOf, isSet } from '@/common/values/codes'
import { quietly } from '@/common/requests/quietly'
import { sessionUser } from '@/common/session/current'
import { hasPartner } from '@/common/session/roles'
import { readDealerClaims, readManagerClaims, readSupplyOrders } from './calls'
import { readCreditLines } from '@/recycle/carOwner/calls'
import { readPoints } from '@/jsIndex/account/account'
import { readQualityGoods, type PointsGoodsRow } from '@/jsIndex/goods/calls'
import type { CreditLineChoice } from '@/recycle/carOwner/creditLines'

/** A figure stays as it is until a new one has come. */
async function fill<Value>(figure: Ref<Value>, read: Promise<Value>) {
  figure.value = (await quietly(read)) ?? figure.value
}

/** The numbers and goods that the home shows, and the credit lines from which it buys. None of them is waited for. */
export function useFigures() {
  // Unknown until the points platform answers; whoever is no member has none.
  const points = ref<number | string | undefined>(hasPartner() ? undefined : 0)
  const goods = shallowRef<PointsGoodsRow[] | undefined>(hasPartner() ? undefined : [])
  const creditLines = shallowRef<CreditLineChoice[]>([])
  const claims = ref<number>()
  const supplies = ref(0)

  /** Old parts to claim: a dealer's own, or those in a manager's charge. */
  function countClaims(dealerId = '') {
    const { userType, sysPlatform } = sessionUser() ?? {}
    if (isOneOf(userType, 'FWS', 'ZDS') && isSet(dealerId)) void fill(claims, readDealerClaims(dealerId))
    else if (sysPlatform === 'YWJL') void fill(claims, readManagerClaims())
  }

  function countSupplyOrders(dealerId = '') {
    if (isSet(dealerId)) void fill(supplies, readSupplyOrders(dealerId))
  }

  return {
    points,
    newGoods: computed(() => goods.value?.slice(0, 3)),
    creditLines,
    /** What stands on the badges of the after-sale boxes, by their titles; nothing before the claims are counted. */
    badges: computed((): Record<string, number> =>
      claims.value === undefined ? {} : { 索赔旧件: claims.value, 配套订单: supplies.value },
    ),
    loadCreditLines: () => fill(creditLines, readCreditLines()),
    loadNewGoods: () => fill(goods, readQualityGoods(20)),
    loadPoints: () => fill(points, readPoints()),
    countClaims,
    countSupplyOrders,
  }
}
