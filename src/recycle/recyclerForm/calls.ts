import type { PageAddress } from '@/app/registry'
import type { Change } from '@/common/records/action'
import { orderIn } from '@/common/records/lostOrder'
import { setsOnly } from '@/common/records/recordChange'
import { requests, type Fields } from '@/common/requests/backend'
import { sameCode, splitCodes } from '@/common/values/codes'
import { pageOf, rowsOf } from '@/common/requests/reply'
import { actingUserId } from '@/common/session/roles'
import { ownUserId, recyclingUserId } from '@/common/session/recyclingAccount'
import { addedRow } from '@/common/records/addedRow'
import { wholeList } from '@/common/records/wholeList'
import type { GoodsType } from '../intake/records'
import { joinBank } from '../recyclerOrders/bankText'
import type { RecyclerOrder } from '../recyclerOrders/records'
import type { RecyclerBatteryLine } from './lines'
import type { RecyclerPayChoice } from './paySplit'
import { sourceOf, type RecycleTerminal, type TerminalEntries } from './terminals'

const askTerminals = (fields: Fields) =>
  requests.sale<RecycleTerminal[]>('couponService/queryDealerBatterySupplierList', {
    batteryUserId: recyclingUserId(),
    ...fields,
  })

export const readTerminals = async (dgNameInfo: string, page: number, limit: number, forOrder = false) =>
  pageOf(await askTerminals({ dgNameInfo, page, limit, ...(forOrder && { operationType: 'order' }) }))

const readAllTerminals = () => wholeList((page, limit) => readTerminals('', page, limit))

/** The record as it stands now; nothing when the reply holds none. */
export const readTerminal = async (terminal: RecycleTerminal, more?: Fields) =>
  rowsOf(await askTerminals({ dgId: terminal.dgId, supplierType: sourceOf(terminal), ...more })).at(0) || undefined

export const readTappedTerminal = (row: RecycleTerminal) => readTerminal(row, { operationId: actingUserId() })

/**
 * Without a `dgId` it adds one.
 *
 * @param form is read as the request goes out
 * @param listedOn the list from which it is added
 */
export function saveTerminal(terminal: RecycleTerminal, form: TerminalEntries, listedOn: PageAddress): Change {
  const supplier = () => ({
    dgId: terminal.dgId ?? '',
    supplierType: sourceOf(terminal),
    dgName: form.dgName,
    dgNo: form.dgNo,
    dgAreaId: form.dgAreaId,
    dgContactName: form.dgContactName,
    dgMobile: form.dgMobile,
    dgAddress: form.dgAddress,
    dgBatteryUserId: ownUserId(),
    dgBankContactName: form.dgBankContactName,
    dgBankNo: form.dgBankNo,
    dgBankName: joinBank(form.dgBankName, form.dgBankSub),
    dgLng: form.dgLng,
    dgLat: form.dgLat,
    remark: '',
  })
  const send = () =>
    requests.sale('/couponService/addDealerBatterySupplier', {
      saleDealerBatterySupplier: JSON.stringify(supplier()),
      platform: 'HSS',
    })
  if (terminal.dgId) return { record: setsOnly(`terminal ${sourceOf(terminal)} ${terminal.dgId}`, 'forms'), send }

  const marks = ['dgName', 'dgContactName', 'dgMobile', 'dgAddress', 'dgBankNo', 'dgBankName'] as const
  const isThisOne = (row: RecycleTerminal) => marks.every(name => sameCode(row[name], supplier()[name]))
  const record = addedRow({
    name: 'new terminal',
    listedOn,
    readRows: readAllTerminals,
    idOf: row => `${sourceOf(row)} ${row.dgId}`,
    isThisOne,
  })
  return { record, send }
}

export async function readBanks() {
  const [first] = rowsOf(await requests.sale<{ dicValue?: string | null }[]>('dic/list', { key: 'bank' }))
  return splitCodes(first?.dicValue).filter(Boolean)
}

export interface BankBranch {
  bank: string
  bank_khh: string
}

/** `bankKhh` is the search text; province and city are names. */
export const readBranches = async (
  question: Record<'bank' | 'bankKhh' | 'province' | 'city', string>,
  page: number,
  limit: number,
) => pageOf(await requests.sale<BankBranch[]>('/couponService/queryBankList', { ...question, page, limit }))

export const readBatteryTypes = async () =>
  rowsOf(await requests.recycling<GoodsType[]>('/goodsAppController/queryGoodsTypeList', { typeName: '', modelId: '' }))

export const readFactories = async () =>
  rowsOf(
    await requests.sale<{ userId: string | number; userName: string }[]>('couponService/getRecycleFactoryList', {
      batteryUserId: recyclingUserId(),
    }),
  )

export type RecyclerOrderReceipt = Partial<
  Pick<RecyclerOrder, 'brOrderId' | 'brOrderNo' | 'brPayPrice' | 'brPayType' | 'brAddTime'>
>

export const placeOrder = (
  terminal: RecycleTerminal,
  lines: RecyclerBatteryLine[],
  pay: RecyclerPayChoice,
): Change<RecyclerOrderReceipt> => ({
  ...orderIn('recycler'),
  send: () =>
    requests.sale('couponService/saveSaleDealerBatteryRecyclerOrderInfo', {
      batteryUserId: ownUserId(),
      dgId: terminal.dgId,
      payType: pay.radioChkValue,
      totalPrice: pay.orderMoney,
      otherPrice: pay.otherPrice,
      factoryId: pay.factoryId,
      remark: '',
      goodsList: JSON.stringify(lines),
      supplierType: sourceOf(terminal),
    }),
})
