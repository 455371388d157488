import { settings } from '@/app/settings'
import { sameCode } from '@/common/values/codes'
import type { FinanceStatementRow, OffsetBillRow } from './records'

/** Where the order server makes its spreadsheets. Misspelt paths are its own. */

type Id = string | number | undefined

const encoded = (value: Id) => encodeURIComponent(value ?? '')
const sheet = (path: string, query: string) => `${settings.orderBase}${path}?${query}`

export const statementSheet = (dealerId: Id, { id }: FinanceStatementRow) =>
  sheet('tradeOrderDownload/tradeOrderHhdDz.htm', `d={dId:${encoded(dealerId)},id:${encoded(id)}}`)

/** A statement often comes without an ending, which would tell a browser no file type. */
export function statementName({ import_name: name }: FinanceStatementRow) {
  if (!name) return '财务对账单.xls'
  return /\.[a-z]\w{1,4}$/i.test(name) ? name : `${name}.xls`
}

export function offsetSheet({ type, ncDealerCode, dedId, dedTime }: OffsetBillRow) {
  const dealer = `ncDealerCode=${encoded(ncDealerCode)}`
  return sameCode(type, 1)
    ? sheet('settlementAccountCheckDownload/downloadStrikeBanlance.htm', `${dealer}&dedId=${encoded(dedId)}`)
    : sheet('settlementAccountCheckDownload/downloadStrikeBanlaceExamine.htm', `${dealer}&cycle=${encoded(dedTime)}`)
}

/** The ids as JSON, where the order server wants ":" and "," as they are. */
const billQuery = (dealerId: Id, dedId: Id) =>
  `d=${encoded(JSON.stringify({ dealerId, dedId })).replace(/%3A/g, ':').replace(/%2C/g, ',')}`

/** The bill of a provider, and the month bill of a dealer. */
export const deliveryBillSheet = (dealerId: Id, dedId: Id) =>
  sheet('settleAccountDownload/downloadTerminalJSD.htm', billQuery(dealerId, dedId))
export const monthBillSheet = (dealerId: Id, dedId: Id) =>
  sheet('settleAccountDownload/downloadJSD.htm', billQuery(dealerId, dedId))
