import { computed, reactive, ref, shallowRef } from 'vue'
import { globalData } from '@/app/globalData'
import { dateFormat } from '@/common/appUtils'
import { orderFile, requests, type OrderServerCall } from '@/common/backend'
import { askQuietly } from '@/common/quietly'
import { accountsOf, sessionUser } from '@/common/session/current'
import { actingUserId, hasPartner, isEmployee } from '@/common/session/roles'
import type { CreditLineChoice } from './records'

/** One of the points mall's goods. */
export interface PointsGood {
  goodsMainPhotoId?: string | number
  goodsName?: string
  goodsDiscountPrice?: number | string
  imgUrl: string
}

const memberId = () => accountsOf(globalData.loginUserSysPlatform).partner?.wholesaleId ?? ''

const askPoints = <Data>(sid: string, call: OrderServerCall) =>
  requests.doPost2<Data>(`control/BusinessServlet?${Date.now()}`, call, dateFormat('time'), memberId(), sid)

/** The numbers and goods that the home shows, and the credit lines from which it buys. None of them is waited for. */
export function useFigures() {
  // Unknown until the points platform answers; whoever is no member has none.
  const usable = ref<number | string | undefined>(hasPartner() ? undefined : 0)
  const jfscList = shallowRef<PointsGood[] | undefined>(hasPartner() ? undefined : [])
  const querySQAmountList = shallowRef<CreditLineChoice[]>([])
  const counts = reactive({ claims: 0, supplies: 0, known: false })

  async function queryEDlist() {
    const creditUserId = accountsOf(globalData.loginUserSysPlatform).battery?.userCompanyId
    const reply = await askQuietly(
      requests.doPostRecycle<CreditLineChoice[]>('userCreditLine/querySQAmountList', { creditUserId }),
    )
    if (reply) querySQAmountList.value = reply.data ?? []
  }

  async function qualityGoods() {
    const reply = await askQuietly(
      askPoints<{ goodsList?: PointsGood[] }>('integral.goods.service', {
        optCode: 'searchIntegralGoodsInSolr',
        dealerId: memberId(),
        goodsVisibleDealer: '15',
        isVirtual: 1,
        key: '',
        pageNo: 1,
        pageSize: 20,
        price: { lowPrice: 0, higPrice: 99999 },
        shopClassList: [null],
        sort: { sortTypeName: 1, sortTypeValue: 0 },
        goodsPlatform: 3,
      }),
    )
    const list = reply?.biz.data?.goodsList ?? []
    if (reply) jfscList.value = list.slice(0, 3).map(good => ({ ...good, imgUrl: orderFile(good.goodsMainPhotoId) }))
  }

  async function loadDealerIntegral() {
    const reply = await askQuietly(
      askPoints<{ inte?: number | string }>('dealer.wallet.service', {
        optCode: 'queryDealerWalletIntegralInfo',
        dealerId: isEmployee() ? actingUserId() : memberId(),
      }),
      () => (usable.value = 0),
    )
    if (reply) usable.value = reply.biz.data?.inte || 0
  }

  /** Old parts to claim: a dealer's own, or those in a manager's charge. */
  async function queryOrderNum(dealerId?: string) {
    const { userId, userType, sysPlatform } = sessionUser() ?? {}
    const ofDealer = (userType === 'FWS' || userType === 'ZDS') && dealerId
    if (!ofDealer && sysPlatform !== 'YWJL') return
    const reply = await askQuietly(
      ofDealer
        ? requests.doPostOem<number>('myCompanyConnect/queryQualityOldPayForNumByDealerId', { dealerId })
        : requests.doPostOem<number>('myCompanyConnect/queryQualityOldPayForNum', { managerId: userId }),
    )
    if (!reply) return
    if (Number(reply.data) >= 0) counts.claims = Number(reply.data)
    counts.known = true
  }

  async function queryQualityOrderNum(dealerId?: string) {
    if (!dealerId) return
    const reply = await askQuietly(requests.doPostOem<number>('myCompanyConnect/queryQualityOrderNum', { dealerId }))
    if (reply) counts.supplies = Number(reply.data) || 0
  }

  return {
    usable,
    jfscList,
    querySQAmountList,
    /** What stands on the badges of the after-sale boxes, by their titles; nothing before the claims are counted. */
    badges: computed((): Record<string, number> =>
      counts.known ? { 索赔旧件: counts.claims, 配套订单: counts.supplies } : {},
    ),
    queryEDlist,
    qualityGoods,
    loadDealerIntegral,
    queryOrderNum,
    queryQualityOrderNum,
  }
}
