import { isOneOf, sameCode } from '@/common/values/codes'
import type { PartRow } from '../parts/rows'

type Code = string | number

/** Old batteries under warranty that a service provider collects from a service station. */
export interface Claim {
  orderId: Code
  orderNo?: string
  /** 911 awaits a provider, 921 awaits collection, 925 returned, 930 collected, 950 closed. */
  orderStatus?: Code
  orderStatusName?: string
  addTime?: string
  /** The customer. */
  custId?: Code
  custName?: string
  stationId?: Code
  stationName?: string
  stationContactPerson?: string
  stationContactPhone?: string
  stationContactAddr?: string
  servicerName?: string
  recycleRequire?: string
  oldCount?: Code
  /** The photos of the receipt. */
  fileId?: string
}

const modelFields = [
  'goodsAh',
  'goodsBrand',
  'goodsKvah',
  'goodsModel',
  'goodsName',
  'goodsSeries',
  'goodsSku',
  'goodsSpec',
  'goodsType',
  'goodsWeight',
] as const

/** A battery model that a customer uses. */
export type CustomerModel = { [Field in (typeof modelFields)[number]]?: Code }
/** The model's own fields, and nothing else that its row may carry. */
export const modelOf = (row: CustomerModel) =>
  Object.fromEntries(modelFields.map(field => [field, row[field] ?? ''])) as CustomerModel

export interface ClaimPart extends CustomerModel {
  goodsBarcode?: string
  goodsCount?: Code
  /** Yes when some of them were lost. */
  lostStatus?: string
  lostCount?: Code
  /** The stored proof of a loss, and the one that goes out. */
  oldFileId?: string | null
  fileId?: string
}

/** Whether some were lost, in words; empty while unanswered. */
export type Answer = '' | '是' | '否'

/** A part on the form. */
export interface EnteredPart extends ClaimPart, PartRow {
  inputs: Answer
  fileId: string
}

export interface ClaimReply {
  qualityOrderMap: Claim
  oldGoodsList: ClaimPart[]
  /** Yes: the parts are entered on the phone. No: they are listed, and each is marked as lost or not. */
  canEdit?: string
}

/** A service provider that may collect from a station. */
export interface ClaimProvider {
  servicerId: Code
  servicerNo?: string
  servicerName?: string
  servicerContactPerson?: string
  servicerContactPhone?: string
}

export const isReturned = ({ orderStatus }: Claim) => sameCode(orderStatus, 925)
export const isCollected = ({ orderStatus }: Claim) => isOneOf(orderStatus, 930, 950)
export const canCollect = ({ orderStatus }: Claim) => isOneOf(orderStatus, 911, 921, 925)
export const canAssign = (claim: Claim) => !isCollected(claim) && !sameCode(claim.orderStatus, 921)

export const monthOf = ({ addTime }: Claim) => addTime?.slice(0, 7)
export const dayOf = ({ addTime }: Claim) => addTime?.slice(8, 10)
