import { settings } from '@/app/settings'
import { sameCode } from '@/common/values/codes'
import type { StatementRow, OffsetBillRow } from './records'

/** Where the order server makes its spreadsheets. Misspelt paths are its own. */

type Id = string | number | undefined

const encoded = (value: Id) => encodeURIComponent(value ?? '')
const sheet = (path: string, query: string) => `${settings.orderBase}${path}?${query}`

export const statementSheet = (dealerId: Id, { id }: StatementRow) =>
  sheet('tradeOrderDownload/tradeOrderHhdDz.htm', `d={dId:${encoded(dealerId)},id:${encoded(id)}}`)

/** A statement often comes without an ending, which would tell a browser no file type. */
export function statementName({ import_name: name }: StatementRow) {
  if (!name) return '财务对账单.xls'
  return /\.[a-z]\w{1,4}$/i.test(name) ? name : `${name}.xls`
}

export function offsetSheet({ type, ncDealerCode, dedId: billId, dedTime }: OffsetBillRow) {
  const dealer = `ncDealerCode=${encoded(ncDealerCode)}`
  return sameCode(type, 1)
    ? sheet('settlementAccountCheckDownload/downloadStrikeBanlance.htm', `${dealer}&dedId=${encoded(billId)}`)
    : sheet('settlementAccountCheckDownload/downloadStrikeBanlaceExamine.htm', `${dealer}&cycle=${encoded(dedTime)}`)
}

/** The ids as JSON, where the order server wants ":" and "," as they are. */
const billQuery = (dealerId: Id, billId: Id) =>
  `d=${encoded(JSON.stringify({ dealerId, dedId: billId }))
    .replace(/%3A/g, ':')
    .replace(/%2C/g, ',')}`

/** The bill of a provider, and the month bill of a dealer. */
export const deliveryBillSheet = (dealerId: Id, billId: Id) =>
  sheet('settleAccountDownload/downloadTerminalJSD.htm', billQuery(dealerId, billId))
export const monthBillSheet = (dealerId: Id, billId: Id) =>
  sheet('settleAccountDownload/downloadJSD.htm', billQuery(dealerId, billId))
