import { settings } from '@/app/settings'
import { writeQuery } from '@/app/registry'
import { patient, callOrderServer, callSales, requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, Refusal } from '@/common/requests/reply'
import { wholesaleId } from '@/common/session/roles'
import type { InstalmentCheck, WarrantyCard } from './records'
import type { BatteryTrace } from './trace'

async function askCard(fields: { qrCode: string; flag?: string; did?: string }) {
  const optCode = 'queryBaseElectronicWarrantyCardByBatteryBatchNumber'
  const card = dataOf(await callOrderServer<WarrantyCard>('electronicWarranty.service', optCode, fields))
  return sameCode(card?.batteryQuality, 1) ? card : undefined
}

/**
 * A battery by its scanned code. Counts as a query of the shop, which the order server knows by its account on the points
 * platform; nothing when the maker does not know the battery.
 */
export const readScannedBattery = (code: string, dealerId = wholesaleId()) =>
  askCard({ qrCode: code, flag: '-1', did: dealerId })

/** A battery by its batch number, which leaves the count alone. */
export const readCard = (batchNumber: string) => askCard({ qrCode: batchNumber })

export const unknownBattery = (code: string, subject = '您输入的') =>
  `${subject}批次号(${code})在系统未查询到对应的电池型号!`
export const unreadBattery = (code: string) => `获取数据(${code})失败，请重试！`

/** The card as a web page of the order server. */
export const cardPage = (
  batchNumber: string,
  shop: { did: string; businessType: string; h?: string; back?: string } = { did: '', businessType: '' },
) => `${settings.orderBase}app/electronicWarranty/warranty_info.jsp?${writeQuery({ s: batchNumber, ...shop })}`

/** Whether there is an electronic manual for a battery's goods. Throws when the read was refused or lost. */
export async function hasManual(goodsSku: string | undefined) {
  const reply = await callSales('goodsInstructions/queryInstructionsInfo', { goodsSku }, 'GET')
  if (!sameCode(reply.status, 200)) throw new Refusal(reply)
  return !sameCode(reply.nested.code, -1)
}

/** The manual as a web page of the sales backend, which wants to know the battery. */
export const manualPage = (battery: Record<string, unknown>) =>
  `${settings.sfaBase}biz/act/specification.jsp?${writeQuery(battery)}`

/** A battery's way through the warehouses and stocks; nothing when none is recorded. */
export const readTrace = async (barcode: string) =>
  dataOf(await callSales<BatteryTrace>('repairOrder/getGoodsReviewByBarcode', { barcode }), -1)

/**
 * Whether a battery may be sold in instalments.
 *
 * @param userId on whose account the battery would be sold
 * @param goodsBarCode the code on its label
 */
export const checkGoodsBarCode = async (userId: string | undefined, goodsBarCode: string, sku: string | undefined) =>
  dataOf(
    await requests.recycling<InstalmentCheck>('appBtService/checkGoodsBarCode', { userId, goodsBarCode, sku }, patient),
  ) ?? {}
