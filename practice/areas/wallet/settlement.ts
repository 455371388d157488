/*
 * Answers the wallet's questions about settlements and monthly bills. Totals, months and orders
 * all select their rows through filtered, so the same filters give figures that agree with each
 * other. A settlement holds the money and its job the order data, joined by dId; a bill gathers
 * the settlements that carry its dedId. Requests for one bill pass through ofBill, which checks
 * the dealer first, and confirm is the handler that changes a bill.
 */
import { isOneOf, sameCode } from '@/common/values/codes'
import { sum } from '@/common/values/numbers'
import { jobDetail } from '../../cloud/jobs'
import { cutPage, done, refused, type Area, type Call, type Handler, type Link, type World } from '../../practice'
import {
  addWalletSamples,
  monthOfJob,
  settlementsOf,
  settlementState,
  topDealerId,
  walletPeople,
  type Bill,
  type Settlement,
} from '../../wallet/records'
import { idsOf } from '../../users'

/**
 * Every settlement must have a job under the same dId; otherwise reading the detail throws.
 */
const orderOf = ({ jobs }: World, { dId }: Settlement) => jobs.get(dId)!.detail.orderInfo

const moneyOf = (rows: Settlement[]) => sum(...rows.map(({ amount }) => amount)).toNumber()

/** The dealer's orders that a filter lets through, the newest first. */
function filtered(world: World, call: Call) {
  const { finishNoSettlement, noFinish, hasSettlement, orderType, payType, yearMonth, orderOutId = '' } = call
  // Three separate fields can each ask for a state, and the word "pswcyjs" stands for state 4.
  const wanted = [finishNoSettlement, noFinish, hasSettlement === 'pswcyjs' ? 4 : hasSettlement]
  // Values other than 2, 3 and 4 drop out. With finishNoSettlement "3" alone the result is [3];
  // with nothing usable it is empty, which means no filter by state. Several states widen the
  // selection, as a row needs to match just one.
  const states = wanted.filter(state => isOneOf(state, 2, 3, 4)).map(Number)
  // The sort compares start times as text, later ones first. It works on the new array that filter
  // returns, so the source list keeps its order.
  return settlementsOf(world, call.dealerId)
    .filter(row => {
      const order = orderOf(world, row)
      // A filter that is not set lets every row pass. For orderType a "0" also means all types,
      // because it goes through Number. An empty search text is contained in every order number.
      return (
        (!states.length || isOneOf(settlementState(world, row), ...states)) &&
        (!Number(orderType) || sameCode(row.dType, orderType)) &&
        (!payType || sameCode(order.payType, payType)) &&
        (!yearMonth || monthOfJob(world, row.dId) === yearMonth) &&
        order.orderOutId!.includes(String(orderOutId).trim())
      )
    })
    .sort((one, other) => orderOf(world, other).orderStartTime!.localeCompare(orderOf(world, one).orderStartTime!))
}

const totals: Handler = ({ call }, world) => {
  // Counts and adds all matching rows without regard to pages, so the totals cover more than the
  // page on display.
  const rows = filtered(world, call!)
  return done({ orderTotalSum: moneyOf(rows), orderTotalCount: rows.length })
}

const months: Handler = ({ call }, world) => {
  const rows = filtered(world, call!)
  // A Set keeps the order in which values were added. As the rows come newest first, so do the
  // months.
  const found = new Set(rows.map(row => monthOfJob(world, row.dId)))
  return done(
    [...found].map(month => {
      const orders = rows.filter(row => monthOfJob(world, row.dId) === month)
      // A month such as 2024-09 is shown as 2024年09月, while yearMonthTime keeps the raw form,
      // which is the one the yearMonth filter compares with.
      return {
        yearMonth: `${month.slice(0, 4)}年${month.slice(5)}月`,
        yearMonthTime: month,
        orderCount: orders.length,
        orderSettlementSum: moneyOf(orders),
      }
    }),
  )
}

const orders: Handler = ({ call }, world) => {
  const rows = filtered(world, call!)
  // The page is cut before the rows are mapped, but totalCountKey counts all matches.
  return done({
    dataKey: cutPage(rows, call!).map(row => {
      const { orderNo, orderOutId, storeChannel, orderStartTime } = orderOf(world, row)
      return {
        dId: row.dId,
        dType: row.dType,
        orderNo,
        orderOutId,
        storeChannel,
        orderStartTime,
        soActualSettlementPrice: row.amount,
        soStatus: settlementState(world, row) === '4' ? 3 : 1,
      }
    }),
    totalCountKey: rows.length,
  })
}

const settlement: Handler = ({ call }, world) => {
  const row = world.settlements.get(String(call!.dId))
  // An unknown id gets an empty success here, whereas deliveryOrder refuses it.
  if (!row) return done()
  // State "4" means settled. The reply expresses this in two codes: so_status is 3 or 1, ddStatus
  // 4 or 1.
  const isSettled = settlementState(world, row) === '4'
  // The amount includes shipping, so the price of the goods is the difference: 300 with 20 for
  // shipping gives 280, and ddMoney stays 300. An order that is on no bill has a blank dedTime.
  return done({
    so_status: isSettled ? 3 : 1,
    ddStatus: isSettled ? 4 : 1,
    soSettlementPrice: sum(row.amount, -row.shipPrice).toNumber(),
    soShipPrice: row.shipPrice,
    ssPrice: 0,
    wmMoney: 0,
    oldMoney: 0,
    ddMoney: row.amount,
    dedTime: world.bills.get(row.dedId ?? '')?.dedTime ?? '',
  })
}

const deliveryOrder: Handler = ({ call }, world) => {
  const job = world.jobs.get(String(call!.dId))
  if (!job) return refused('订单不存在')
  // The goods list follows the spread to replace the one from jobDetail. Each line shows the
  // settlement amount of the whole order, not a share of it, or 0 if the job has no settlement.
  return done({
    ...jobDetail(job),
    orderGoodsList: job.detail.orderGoodsList.map(goods => ({
      ...goods,
      goodsMainImage: '',
      skuInfo: goods.gsSkuInfo,
      goodsPrice: 658,
      settlementPrice: world.settlements.get(job.dId)?.amount ?? 0,
    })),
  })
}

/**
 * A bill holds no list of its orders; they are found by the dedId on each settlement.
 */
const ordersOn = (world: World, { dedId, dealerId }: Bill) =>
  settlementsOf(world, dealerId).filter(row => row.dedId === dedId)

function billRecord(world: World, bill: Bill) {
  const rows = ordersOn(world, bill)
  const returns = rows.filter(({ dType }) => dType === 2)
  // The last six characters of dedId are the bill's year and month. 2024-08 becomes 202408, and
  // since both sides have six digits, comparing them as text follows the calendar. The count thus
  // takes in unsettled orders of earlier months too, whether or not they are on this bill.
  const open = settlementsOf(world, bill.dealerId).filter(
    row => monthOfJob(world, row.dId).replace('-', '') <= bill.dedId.slice(-6) && settlementState(world, row) !== '4',
  )
  // dtMoney adds up all rows of the bill, returns included; refundMoney repeats the part that
  // belongs to returns.
  return {
    ...bill,
    dtMoney: moneyOf(rows),
    refundCountd: returns.length,
    refundMoney: moneyOf(returns),
    noSettlementDdCount: open.length,
  }
}

/** Answers for a bill of the dealer that asks. */
const ofBill =
  (answer: (world: World, bill: Bill, call: Call) => unknown): Handler =>
  ({ call }, world) => {
    // An unknown bill and another dealer's bill get the same answer, so the reply does not reveal
    // that the latter exists.
    const bill = world.bills.get(String(call!.dedId))
    return bill && sameCode(bill.dealerId, call!.dealerId) ? answer(world, bill, call!) : refused('账单不存在')
  }

/**
 * Sends a page of rows without a total; the number of orders comes from the separate detail count
 * query.
 */
const billOrders = (world: World, bill: Bill, call: Call) =>
  done({
    dataKey: cutPage(ordersOn(world, bill), call).map(row => {
      const { orderNo, orderOutId, storeChannel, orderStartTime } = orderOf(world, row)
      return {
        distributeId: row.dId,
        ddOrderType: row.dType,
        ddOrderNo: orderNo,
        ddOutOrderId: orderOutId,
        storeChannel,
        ddMoney: row.amount,
        orderStartTime,
      }
    }),
  })

function confirm(_world: World, bill: Bill, { type, payType, dtIdArray }: Call) {
  // Only a bill in status "2" can be confirmed. Since confirming moves it to "3", a second attempt
  // ends here and the first payType stands.
  if (bill.dtStatus !== '2') return refused('账单状态已变化，请刷新后重试')
  // The bill's own dtId has to be among the ids sent, so the two ways of naming the bill must
  // agree.
  if (!sameCode(type, 3) || !isOneOf(payType, 1, 2) || !isOneOf(bill.dtId, ...dtIdArray)) return refused('参数错误')
  Object.assign(bill, { dtStatus: '3', payType: String(payType) })
  return done()
}

const link = (text: string, page: string): Link => ({ text, as: 'topdealer', page: `/cloud/pages/${page}` })

export default {
  title: '结算与员工',
  after: ['delivery'],
  accounts: walletPeople,
  start: addWalletSamples,
  endpoints: {
    'order settleAccount.dealer.service/queryDealerWalletDeduction': ({ call }, world) =>
      done(
        [...world.bills.values()]
          .filter(bill => sameCode(bill.dealerId, call!.dId))
          .map(bill => billRecord(world, bill)),
      ),
    'order settleAccount.dealer.service/queryTotalInfoCount': totals,
    'order settleAccount.dealer.service/queryNotCompleteDistribute': ({ call }, world) =>
      done(filtered(world, { dealerId: call!.dId, noFinish: 2 }).length),
    'order settleAccount.dealer.service/queryYearMonthList': months,
    'order settleAccount.dealer.service/queryYearMonthOrderList': orders,
    'order settleAccount.dealer.service/querySettlementDetailInfo': settlement,
    'order distribute.frame.service/queryDistributeOrderDetail': deliveryOrder,
    'order dealer.wallet.service/queryDeductionTotalInfo': ofBill((world, bill) => done(billRecord(world, bill))),
    'order dealer.wallet.service/queryDealerWalletDeductionDetailCount': ofBill((world, bill) => {
      const rows = ordersOn(world, bill)
      // The reply is a list with a single entry for the whole bill, and its yearMonth carries the
      // bill's dedTime.
      return done([{ yearMonth: bill.dedTime, orderCount: rows.length, orderSum: moneyOf(rows) }])
    }),
    'order dealer.wallet.service/queryDealerWalletDeductionDetailForEditForPage': ofBill(billOrders),
    'order dealer.wallet.service/updateDealerWalletDeductionTotalStatus': ofBill(confirm),
  },
  links: world => {
    // Takes the top dealer's first bill for the detail link, so the samples must include one or
    // building the links throws.
    const [bill] = [...world.bills.values()].filter(({ dealerId }) => dealerId === idsOf(topDealerId).dealer)
    // Uses the month of sample job 710101, so that the one-month page opens on a month in which an
    // order exists.
    const month = { yearMonth: monthOfJob(world, '710101'), finishNoSettlement: '3' }
    return [
      link('结算对账', 'psH5/index'),
      { ...link('结算对账（下级服务商）', 'psH5/index'), as: 'provider' } as Link,
      link('配送结算', 'wallet/index'),
      link('月度账单', 'wallet/monthList'),
      link('月结账单详情', `wallet/monthDetail?dedId=${bill.dedId}`),
      link('结算单（按月）', 'wallet/orderList?finishNoSettlement=3'),
      link('结算单（一个月）', `wallet/orderChildList?obj=${encodeURIComponent(JSON.stringify(month))}`),
      link('搜索结算单', 'wallet/searchOrder'),
      link('结算单：配送', 'wallet/orderDetail?dId=710101'),
      link('结算单：售后', 'wallet/orderRefund?dId=711002'),
    ]
  },
} satisfies Area
