/** Which orders a list shows; each field is a code, or empty. */
export interface OrderFilter {
  /** Of these three only one is set. */
  hasSettlement: string
  finishNoSettlement: string
  noFinish: string
  orderType: string
  payType: string
}

/** What leads from a month of the list to its orders. */
export interface MonthOrderQuery extends OrderFilter {
  yearMonth: string
}

export const settlementStates = [
  { text: '已结算', value: '4' },
  { text: '配送完成未结算', value: '3' },
  { text: '未配送完成', value: '2' },
]
export const payWays = [
  { text: '在线支付', value: '2' },
  { text: '货到付款', value: '1' },
]
export const documentTypes = [
  { text: '全部', value: '0' },
  { text: '订单', value: '1' },
  { text: '售后单', value: '2' },
]

/** The filter with which the list opens. */
export const filterOf = (asked: Partial<OrderFilter>): OrderFilter => ({
  hasSettlement: asked.hasSettlement ?? '',
  finishNoSettlement: asked.finishNoSettlement ?? '',
  noFinish: asked.noFinish ?? '',
  orderType: asked.orderType ?? '',
  payType: asked.payType ?? '',
})

export const stateOf = ({ hasSettlement, noFinish, finishNoSettlement }: OrderFilter) =>
  hasSettlement || noFinish || finishNoSettlement

export const inState = (code: string) => ({
  hasSettlement: code === '4' ? code : '',
  finishNoSettlement: code === '3' ? code : '',
  noFinish: code === '2' ? code : '',
})

/** Reads what the list handed over. An address can hold anything: only the known fields go on. */
export function monthQueryIn(text = ''): MonthOrderQuery | undefined {
  try {
    const query: Partial<MonthOrderQuery> = JSON.parse(text)
    return { ...filterOf(query), yearMonth: query.yearMonth ?? '' }
  } catch {
    return undefined
  }
}
