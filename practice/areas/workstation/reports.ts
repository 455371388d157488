/*
 * Answers the workbench's requests out of the practice world: dictionary options, a provider's
 * replenishment list, a rep's number of open orders and a rep's month report. The two rep handlers
 * turn managerId into a rep id with repIdOf and then filter the world's orders and customers by
 * it. Replenishment figures are not stored anywhere; they are worked out from each shop's userId,
 * so the same request gives the same list again. The default export binds the handlers to their
 * endpoints and adds the dictionaries and page links.
 */
import { dayBefore } from '../../messages'
import { dictionaryOf, noBody, ok, okBody, type Area, type Handler } from '../../practice'
import { answer, fits, isFound, total } from '../../sales/answer'
import { dealerOf, repIdOf } from '../../sales/dealers'
import { findGoods, skus } from '../../sales/goods'
import { isIn, orderedCount, type SalesOrder } from '../../sales/orders'

const noRep = '业务员不存在'

/**
 * The code goes out twice, as dic_code and dic_name, while the readable text travels in dic_value.
 */
const dictionary: Handler = ({ fields }, world) =>
  okBody(
    dictionaryOf(world, 'sfa', fields.dicGroupCode).map(({ code, name }) => ({
      dic_code: code,
      dic_name: code,
      dic_value: name,
    })),
  )

/** The shops below the asking provider, with figures that follow from their ids. */
const replenishment: Handler = ({ fields }, world) => {
  const provider = dealerOf(world, fields.userId)?.user
  if (!provider) return noBody('用户不存在')
  // A reportType other than '1' multiplies by six: an article's zbkCount then reaches 12 instead
  // of 2, and its bhPsCount 36 instead of 6.
  const scale = fields.reportType === '1' ? 1 : 6
  // '6-99999' becomes least 6 and most 99999, both inclusive; a missing or empty value falls back
  // to '0-99999'.
  const [least, most] = (fields.intervalValue || '0-99999').split('-').map(Number)
  // The choice affects the order only. The interval filter below tests tempBhPsCount whichever key
  // sorts the list.
  const sortKey = fields.orderByType === '1' ? 'tempZbkCount' : 'tempBhPsCount'
  const list = [...world.users.values()]
    .map(user => user.record)
    .filter(shop => shop.userType === 'ZDS' && String(shop.userPid) === provider.record.userId)
    .filter(shop => fits(fields.userClass, shop.userClass))
    .filter(shop => isFound(fields.keyName, [shop.userRecordName, shop.userRecordNo, shop.userContactPhone]))
    .map(shop => {
      const seed = Number(shop.userId)
      // The id decides how many articles a shop shows. Seed 100203 leaves 3 when divided by 4, so
      // all three appear; with scale 1 their bhPsCount values are 1, 2 and 3, a total of 6. A
      // multiple of 4 gives an empty list.
      const goodsDetail = [skus.agm60, skus.set, skus.efb].slice(0, seed % 4).map((goodsSku, at) => ({
        goodsSku,
        goodsName: findGoods(goodsSku)?.name,
        zbkCount: ((seed + at) % 3) * scale,
        bhPsCount: ((seed * 3 + at) % 7) * scale,
      }))
      return {
        zdsName: shop.userRecordName,
        tempZbkCount: total(goodsDetail, goods => goods.zbkCount),
        tempBhPsCount: total(goodsDetail, goods => goods.bhPsCount),
        goodsDetail,
      }
    })
    .filter(row => row.tempBhPsCount >= least && row.tempBhPsCount <= most)
    .sort((one, other) => other[sortKey] - one[sortKey])
  return okBody({ list, total: list.length })
}

/**
 * An unknown manager gets the number 0 here rather than a message, because the repId test then
 * rejects each order.
 */
const unfinishedOrders = answer(({ managerId }, world) => {
  const repId = repIdOf(world, managerId)
  const isOpen = (order: SalesOrder) => !isIn(order, 'complete', 'void', 'closed')
  return ok([...world.salesOrders.values()].filter(order => repId && order.repId === repId && isOpen(order)).length)
})

/** Every battery counts as 12 V and 60 Ah. */
const amountsOf = (orders: SalesOrder[]) => {
  const num = total(orders, orderedCount)
  // 720 VAh is 0.72 kVAh for one battery, so 50 batteries give 36.
  return { num, kvah: num * 0.72 }
}

/**
 * Builds one plan row with the keys m1 to m12, which all hold the same target.
 */
const everyMonth = (target_type: string, target: number) => ({
  target_type,
  ...Object.fromEntries(Array.from({ length: 12 }, (_, at) => [`m${at + 1}`, target])),
})

/**
 * dateTime is a month such as '2024-08' and works as a text prefix: a record belongs to the month
 * when its time text starts with it.
 */
const monthReport = answer(({ managerId, dateTime }, world) => {
  const repId = repIdOf(world, managerId)
  if (!repId) return noRep
  const customers = [...world.customers.values()].filter(customer => customer.repId === repId)
  // Void and closed orders stay out of the sales figures, while complete ones count, unlike in
  // unfinishedOrders.
  const orders = [...world.salesOrders.values()].filter(
    order => order.repId === repId && order.submitTime.startsWith(dateTime) && !isIn(order, 'void', 'closed'),
  )
  // Types come from the month's orders themselves, so a type nobody ordered is absent from both
  // sale type lists.
  const byType = [...new Set(orders.map(order => order.orderType))].map(
    type => [type, orders.filter(order => order.orderType === type)] as const,
  )
  const [year, month] = dateTime.split('-').map(Number)
  // Day 0 of a month is the last day of the one before. Date counts months from 0, so for
  // '2024-02' new Date(2024, 2, 0) is 29 February, and 29 day texts follow.
  const days = Array.from(
    { length: new Date(year, month, 0).getDate() },
    (_, at) => `${dateTime}-${String(at + 1).padStart(2, '0')}`,
  )
  // A customer holds a single visitTime, which a new sign-in replaces, so each customer counts
  // once at most.
  const visited = customers.filter(({ visitTime }) => visitTime?.startsWith(dateTime)).length
  // planList compares texts: the current month '2024-08' sorts before '2024-08-15' and gets its
  // targets, while '2024-09' sorts after it and gets an empty list.
  return ok({
    dealerCount: customers.length,
    planList:
      dateTime > dayBefore(0)
        ? []
        : [everyMonth('NEW', 10), everyMonth('ACT', 20), everyMonth('SALE', 60), everyMonth('VISIT', 30)],
    newCount: String(customers.filter(({ addTime }) => addTime?.startsWith(dateTime)).length),
    actCount: String(new Set(orders.map(order => order.buyerId)).size),
    saleCount: amountsOf(orders).num,
    visitCount: visited,
    visitMap: { dealerNum: visited, num: visited },
    saleDayList: days.map(day => ({
      days: day,
      ...amountsOf(orders.filter(order => order.submitTime.startsWith(day))),
    })),
    dealerStatusList: [...new Set(customers.map(({ classify }) => classify))].sort().map(dealer_status => ({
      dealer_status,
      num: customers.filter(({ classify }) => classify === dealer_status).length,
    })),
    saleTypeNum: byType.map(([order_type, found]) => ({ order_type, 'count(order_type)': found.length })),
    saleTypeList: byType.map(([order_type, found]) => ({ order_type, ...amountsOf(found) })),
  })
})

/**
 * Both ranges end at dayBefore(1). The daily page starts there too, and the weekly one starts at
 * dayBefore(7), which makes seven days.
 */
const shopReport = (page: string, type: number, days: number) =>
  `/sfa/pages/note/zdWeek/${page}?reportType=${type}&startDate=${dayBefore(days)}&endDate=${dayBefore(1)}`

export default {
  title: '工作台与我的',
  after: ['sales/records'],
  dictionaries: {
    'sfa zdsClass': ['乘用车维修店', '商用车维修店', '电工电器店', '易损件汽配店', '二批商'],
    'sfa zvReplenishmentDay': [
      ['0-0', '无需补货'],
      ['1-5', '1-5只'],
      ['6-99999', '6只及以上'],
    ],
    'sfa zvReplenishmentWeek': [
      ['0-10', '10只及以下'],
      ['11-50', '11-50只'],
      ['51-99999', '51只及以上'],
    ],
  },
  nested: ['sfa vlmVisit/queryDicList', 'sfa actMeetingSale/getZvZdsReplenishmentReport'],
  endpoints: {
    'sfa vlmVisit/queryDicList': dictionary,
    'sfa actMeetingSale/getZvZdsReplenishmentReport': replenishment,
    'sfa order/queryNotFinishOrderNumByManagerId': unfinishedOrders,
    'sfa report/querySfaDealerList': monthReport,
  },
  // A function, so that shopReport works out its dates when the links are asked for and not once
  // when the module loads.
  links: () => [
    { text: '工作台（业务员）', as: 'fieldrep', page: '/sfa/pages/tabBar/workStation' },
    { text: '工作台（服务商）', as: 'provider', page: '/sfa/pages/tabBar/workStation' },
    {
      text: '工作台：车型适配',
      as: 'fieldrep',
      page: '/sfa/pages/web/webPage',
      handOver: { weburl: '{origin}/order/app/carModels/carSearch.html' },
    },
    { text: '销售报表', as: 'fieldrep', page: '/sfa/pages/report/report' },
    { text: '终端补货日报', as: 'provider', page: shopReport('day', 1, 1) },
    { text: '终端动销周报', as: 'provider', page: shopReport('week', 2, 7) },
  ],
} satisfies Area
