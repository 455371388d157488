/*
 * Serves a dealer's bills as lists and as downloadable sheets. A request is first resolved to a
 * dealer id, directly or through a dealer code, then billsOf finds that dealer's bills and
 * ordersOf the settlements that belong to a bill. The list endpoints hand out the ids and periods
 * by which the sheet endpoints find the same bill again, and table turns its settlements into the
 * file. Nothing here changes the world.
 */
import { sum } from '@/common/values/numbers'
import { done, PracticeFile, refused, type Area, type Handler, type World } from '../../practice'
import { idsOf } from '../../users'
import { settlementsOf, settlementState, topDealerId, type Bill, type Settlement } from '../../wallet/records'

/**
 * Bills hold the dealer id as text, so a numeric id from a request is converted first. The order
 * is that of insertion into the map, which the position-based samples below depend on.
 */
const billsOf = ({ bills }: World, dealerId: unknown) =>
  [...bills.values()].filter(bill => bill.dealerId === String(dealerId))

const ordersOf = ({ settlements }: World, { dedId }: Bill) =>
  [...settlements.values()].filter(row => row.dedId === dedId)

/**
 * Needs a job for the settlement: without one the lookup gives undefined and reading its detail
 * throws. The result is a number object, not a plain number, hence the conversions where it is
 * used.
 */
const pieces = ({ jobs }: World, { dId }: Settlement) =>
  sum(...jobs.get(dId)!.detail.orderGoodsList.map(goods => goods.orderNeedSendSumCount))

/**
 * A user without this account becomes undefined and is passed over by the optional chaining. An
 * unknown code gives undefined, for which billsOf then finds no bills.
 */
const dealerByCode = ({ users }: World, code: unknown) =>
  [...users.values()]
    .map(({ accounts }) => accounts.qorda || undefined)
    .find(account => account?.d_dealer_code === code)?.d_id

/** A small table in place of the real sheet. */
function table(world: World, rows: Settlement[]) {
  const text = [['订单号', '下单时间', '数量', '金额']]
  for (const row of rows) {
    const { orderNo, orderStartTime } = world.jobs.get(row.dId)!.detail.orderInfo
    text.push([orderNo!, orderStartTime!, String(pieces(world, row)), String(row.amount)])
  }
  // The content is tab-separated text; the spreadsheet type makes the receiver treat it as a
  // sheet.
  return new PracticeFile(text.map(row => row.join('\t')).join('\n'), 'application/vnd.ms-excel')
}

/**
 * Position 0 is falsy, so the first bill gets the long name with the file ending and the later
 * ones the short name.
 */
const statements: Handler = ({ call }, world) =>
  done({
    dataKey: billsOf(world, call!.dId).map(({ dedId, dedTime }, at) => ({
      id: dedId,
      import_name: at ? `${dedTime}还货财务对账单` : `${dedTime}还货财务对账单（含售后退货及旧件安时补贴调整）.xls`,
    })),
  })

const statementSheet: Handler = ({ query }, world) => {
  // The parameter looks like {dId:12,id:34}, with unquoted keys, so JSON.parse would reject it. A
  // text that does not match leaves both parts undefined, and the request ends in the refusal
  // below.
  const [, dealerId, id] = query.d?.match(/^\{dId:(\w+),id:(\w+)\}$/) ?? []
  const bill = billsOf(world, dealerId).find(({ dedId }) => dedId === id)
  return bill ? table(world, ordersOf(world, bill)) : refused('对账单不存在')
}

/**
 * Each bill gives two rows, with type 1 and type 2. The second has the sum 0; the first takes one
 * of three sample sums by position, so the fourth bill (3 % 3 = 0) shows 12860.5 again.
 */
const offsetBills: Handler = ({ call }, world) =>
  done(
    billsOf(world, dealerByCode(world, call!.ncDealerCode)).flatMap(({ dedId, dedTime, creatDate }, at) =>
      ['冲账对账单', '冲账考核单'].map((name, type) => ({
        title: `${dedTime}${name}`,
        sumMoney: type ? 0 : [12860.5, 1288, 360.25][at % 3],
        createDate: creatDate.slice(0, 10),
        type: type + 1,
        ncDealerCode: call!.ncDealerCode,
        dedId,
        dedTime,
      })),
    ),
  )

const offsetSheet: Handler = ({ query: { ncDealerCode, dedId, cycle } }, world) => {
  // Either the bill's id or its period is enough. The check on cycle keeps an absent period from
  // taking part in the match.
  const bill = billsOf(world, dealerByCode(world, ncDealerCode)).find(
    one => one.dedId === dedId || (cycle && one.dedTime === cycle),
  )
  return bill ? table(world, ordersOf(world, bill)) : refused('冲账账单不存在')
}

const billSheet: Handler = ({ query }, world) => {
  // Unlike the parameter of statementSheet, this one is JSON. Without it both ids are undefined,
  // no bill matches and the request is refused.
  const { dealerId, dedId } = JSON.parse(query.d || '{}')
  const bill = billsOf(world, dealerId).find(one => one.dedId === String(dedId))
  return bill ? table(world, ordersOf(world, bill)) : refused('结算单不存在')
}

const unsettled: Handler = ({ call }, world) => {
  // State 3 is the one that counts as unsettled here; the same rows feed both totals.
  const rows = settlementsOf(world, call!.dealerId).filter(row => settlementState(world, row) === '3')
  return done({ orderTotalCount: rows.length, skuCount: sum(...rows.map(row => pieces(world, row))).toNumber() })
}

const deliveryBills: Handler = ({ call }, world) =>
  done(
    billsOf(world, call!.dId).map(bill => ({
      dedId: bill.dedId,
      dedTime: bill.dedTime,
      dedOrderNum: ordersOf(world, bill).length,
    })),
  )

export default {
  title: '结算与员工',
  after: ['wallet/settlement'],
  endpoints: {
    'order order.base.service/queryHhDzdList': statements,
    'order dealer.wallet.service/queryStrikeBalanceList': offsetBills,
    'order settleAccount.dealer.service/queryTotalInfoCountPs': unsettled,
    'order settleAccount.dealer.service/queryDealerWalletDeductionPs': deliveryBills,
    'order tradeOrderDownload/tradeOrderHhdDz.htm': statementSheet,
    'order settlementAccountCheckDownload/downloadStrikeBanlance.htm': offsetSheet,
    'order settlementAccountCheckDownload/downloadStrikeBanlaceExamine.htm': offsetSheet,
    'order settleAccountDownload/downloadTerminalJSD.htm': billSheet,
    'order settleAccountDownload/downloadJSD.htm': billSheet,
  },
  // A function rather than a list, because the download link needs the id of a bill that is in the
  // world.
  links(world) {
    const dealerId = idsOf(topDealerId).dealer
    const bill = billsOf(world, dealerId)[0]
    return [
      { text: '财务对账单', as: 'topdealer', page: '/cloud/pages/psH5/detailed-list' },
      { text: '冲账账单', as: 'topdealer', page: '/cloud/pages/psH5/offsetBill' },
      { text: '配送结算（服务商）', as: 'provider', page: '/cloud/pages/psH5/distributionSettlement' },
      {
        text: '下载结算单',
        as: 'topdealer',
        page: `/cloud/pages/psH5/openExcel?dealerId=${dealerId}&dedId=${bill?.dedId}`,
      },
    ]
  },
} satisfies Area
