import { timeText, type World } from '../practice'
import { dealers, fieldRep } from './dealers'

export interface StoreVisit {
  visitId: string
  repId: string
  /** The customer's `id`. */
  customerId: string
  signInTime: string
  /** Unset while the rep is in the shop. */
  signOutTime?: string
  /** Its form, under the names of the request. */
  form: Record<string, string>
}

declare module '../practice' {
  interface World {
    storeVisits: Map<string, StoreVisit>
  }
}

/** The sample orders name these two. */
export const sampleVisits = { withDelivery: '950001', withCounts: '950002' }

const remarks = [
  '店内启停电池动销较好，已补货，下次带新的价格表。',
  '盘点了库存，店主希望增加一组陈列货架，并询问旧电池回收价格能否每周更新一次；约好月底再来核对销量和质保卡的登记情况。',
  '店主不在，和店员核对了库存。',
]

/** Twelve finished visits, more than a page. An open one would stand before every new visit. */
export function addVisitSamples(world: World) {
  if (world.storeVisits) return
  world.storeVisits = new Map()
  const others = [...world.customers.keys()].filter(id => id !== dealers.shop && id !== dealers.prospect)
  const visited = [dealers.shop, dealers.shop, ...others.slice(0, 10)]
  visited.forEach((customerId, at) => {
    const visitId = String(950001 + at)
    const signIn = Date.now() - ([4.5, 13][at] ?? 2 * at - 2) * 86_400_000
    const signInTime = timeText(signIn)
    world.storeVisits.set(visitId, {
      visitId,
      repId: fieldRep.userId,
      customerId,
      signInTime,
      signOutTime: timeText(signIn + (at === 4 ? 1590 : 25 + 20 * at) * 60_000),
      form: {
        dealerBrand: at % 3 === 2 ? '暂无蓄电池业务' : 'Karsto,ZV,其他,江城',
        shopSales: '60',
        companySales: '25',
        canRecover: at % 2 ? '否' : '是',
        recoverPrice: at % 2 ? 'null' : '8.6',
        supplyPrice: at % 2 ? 'undefined' : 'AGM60 620 元，6-QW-60 298 元',
        bannerPics: '9001',
        goodsPics: at % 2 ? '' : '9001',
        decoratePics: '0,9001,0',
        visitRemark: remarks[at % remarks.length],
      },
    })
    const customer = world.customers.get(customerId)!
    if (signInTime > (customer.visitTime ?? '')) customer.visitTime = signInTime
  })
}
