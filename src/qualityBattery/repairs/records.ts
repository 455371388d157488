import { defineHandOver } from '@/common/navigation/handOver'
import { isKnown } from '@/common/values/figures'

type Code = string | number

/** One defective battery of a repair order. Missing photos and texts are empty. */
export interface RepairOrderLine {
  orderNo?: string
  goodsBarCode: string
  goodsSku?: string
  /** Model, series and brand. */
  goodsModelBrand?: string
  goodsKvah?: Code
  /** In kg. */
  goodsWeight?: Code
  goodsCount?: Code
  cancelCount?: Code
  /** What the reporter measured. */
  goodsVoltage?: string
  goodsConductance?: string
  /** What the test measured. */
  goodsVoltage2?: string
  goodsConductance2?: string
  checkResult?: string
  /** Whether the battery is replaced: 1 yes, 0 no, 2 open. */
  hasChange?: Code
  /** The photo of the label, and the reporter's photos: file ids joined by ",". */
  goodAttachment1?: string
  goodAttachment2?: string
  /** The reading of the discharge fork, the tester's remark, and the tester's photos. */
  goodAttachment3?: string
  goodAttachment4?: string
  goodAttachment5?: string
  /** To whom and when it was shipped, and whether it has a warranty card. */
  ckCustomer?: string
  ckTime?: string
  scZBK?: string
}

/** The code may have been typed with blanks around it. */
export const codeOf = ({ goodsBarCode }: RepairOrderLine) => String(goodsBarCode ?? '').trim()

/** "0.72/16.2"; nothing while neither is known. */
export const sizeText = ({ goodsKvah, goodsWeight }: Pick<RepairOrderLine, 'goodsKvah' | 'goodsWeight'>) =>
  goodsKvah || goodsWeight ? `${goodsKvah || '--'}/${goodsWeight || '--'}` : ''

/** One rated point. The remark and the photos belong to the whole rating and stand on each of its rows. */
export interface RepairAppraisal {
  typeId: Code
  typeName?: string
  appraiseStar?: Code
  appraiseContent?: string
  appraiseAttachment?: string
  /** Who is rated: the provider "FWS" or the engineer "FWGCS". */
  userType?: string
}

export interface RepairOrder {
  orderNo: string
  orderStatus?: Code
  /** 1 remote, 2 on site. */
  orderType?: Code
  orderCreateUserId?: Code
  orderCreateUserName?: string
  orderCreateUserType?: string
  /** The shop whose batteries they are; empty on a provider's own order. */
  orderZdsUserId?: Code
  orderZdsUserName?: string
  /** The provider that tests. */
  orderCheckSupplierId?: Code
  orderCheckSupplierName?: string
  /** The engineer who audited. */
  orderAuditServerId?: Code
  orderAuditServerName?: string
  /** Where the batteries come back to. */
  orderAddress?: string
  orderAreaId?: Code
  orderCreateRemark?: string
  /** Why the audit failed. */
  orderAuditRemark?: string
  /** Whether the batteries go back to the factory: 1 yes, 2 no. */
  isRecovery?: Code
  orderCreateTime?: string
  orderCheckTime?: string
  orderAuditTime?: string
  orderGoodsCount?: Code
  /** How many the test confirmed. */
  orderCancelCount?: Code
  orderTotalWeight?: Code
  orderTotalKVAH?: Code
  goodsList?: RepairOrderLine[] | '' | null
  orderAppraiseList?: RepairAppraisal[] | '' | null
}

/** Own orders, the provider's tests, the engineer's audits. */
export type RepairListMode = 'myOrder' | 'orderTest' | 'orderAudit'

export const repairStates = { draft: 0, toTest: 1, toAudit: 2, finished: 3, failed: 4 }

/** No text for any other state. */
export const stateText = (status: unknown) =>
  ['草稿', '待检测', '待审核', '已完成', '审核不通过'][isKnown(status) ? Number(status) : -1] ?? ''

export const serviceForms = [
  { text: '远程验证', value: '1' },
  { text: '现场判定', value: '2' },
]
export const formText = (orderType: unknown) => (String(orderType) === '1' ? '远程验证' : '现场判定')

/** The verdicts of a test, each with what it means for the battery. Only the engineer may leave it to a visit. */
export const checkResults: { text: string; hasChange: number; engineer?: true }[] = [
  { text: '更换电池', hasChange: 1 },
  { text: '电池良好', hasChange: 0 },
  { text: '充电后再检测', hasChange: 0 },
  { text: '电池良好需充电', hasChange: 0 },
  { text: '待现场检测', hasChange: 2, engineer: true },
  { text: '其他', hasChange: 0 },
]

/** Nothing while it is not known. */
export function changeText(hasChange: unknown) {
  if (!isKnown(hasChange)) return ''
  return { 1: '是', 2: '待定' }[String(hasChange)] ?? '否'
}

/** The batteries of the application being edited: the entry page knows by them what is listed already. */
export const listedBatteries = defineHandOver<RepairOrderLine[]>('orderGoodsJson', { kept: true, taken: true })
/** The battery that was entered or changed, and in the latter case its place in the list; the form takes both once. */
export const enteredBattery = defineHandOver<RepairOrderLine>('batteryEntryingObj', { kept: true, taken: true })
export const editedPlace = defineHandOver<string>('changeIndex', { kept: true, taken: true })

/** A battery as it was tested. */
export interface UnsentTest extends RepairOrderLine {
  /** What the order said of it when the test was begun; missing once the user was told that this has changed. */
  seen?: RepairOrderLine
}

/** The batteries that were tested and are not sent yet: from the order's page to a battery's, and back. */
export const unsentTests = defineHandOver<UnsentTest[]>('auditArr', { kept: true, taken: true })
