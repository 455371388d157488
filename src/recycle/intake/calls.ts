import type { Change } from '@/common/records/action'
import { orderIn } from '@/common/records/lostOrder'
import { requests, type Fields } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { ownCompanyId, recyclingPlatform } from '@/common/session/recyclingAccount'
import type { ConsumerRule, GoodsAh, GoodsBrand, GoodsModel, GoodsType, ScannedBatteryRecord } from './records'

export type { GoodsType, ScannedBatteryRecord }

/** Every battery type, or those that the fields ask for. */
export const readGoodsTypes = async (fields: Fields = {}) =>
  rowsOf(await requests.recycling<GoodsType[]>('goodsAppController/queryGoodsTypeList', { typeName: '', ...fields }))

/** The name of every battery type, in the order in which an order's lines are grouped. */
export async function readTypeNames() {
  const types = rowsOf(await requests.recycling<GoodsType[]>('goodsAppController/queryGoodsTypeList', {}))
  return [...new Set(types.flatMap(type => type.typeName || []))]
}

export const readBrands = async (brandName: string) =>
  rowsOf(await requests.recycling<GoodsBrand[]>('goodsAppController/queryGoodsBrandList', { brandName }))

export const readModels = async (modelName: string, typeId: string) =>
  rowsOf(await requests.recycling<GoodsModel[]>('goodsAppController/queryGoodsModelList', { modelName, typeId }))

export const readAhRatings = async (ahName: string) =>
  rowsOf(await requests.recycling<GoodsAh[]>('goodsAppController/queryGoodsAhList', { ahName }))

/** Nothing for an unknown code. */
export const readBatteryCode = async (s: string) =>
  dataOf(await requests.recycling<ScannedBatteryRecord>('goodsAppController/queryGoodsQrcode', { s }))

export const readConsumerRule = async () =>
  rowsOf(await requests.recycling<ConsumerRule[]>('baseSettingRuleController/getSaleMessage', { ruleType: 'HSGZ' }))

export interface IntakeRequest {
  /** The code that the battery came with; may be empty. */
  goodsXsNo: string
  goodsType: string
  goodsBrandName: string
  goodsBrandId: string
  goodsBrandImgId: string
  goodsModel: string
  /** Kilograms, as typed. */
  goodsWeight: string
  goodsAh: string
  goodsJb: string
  /** "1" damaged, "-1" not, "" not stated. */
  goodsIsDamage: string
  goodsSaleRecordName?: string
  goodsSaleRecordMobile?: string
  goodsSaleRecordIdCard?: string
  goodsSaleRecordCar?: string
  goodsSaleRecordAddress?: string
}

interface StoredBattery {
  goodsId?: string | number
  goodsHsNo?: string
}

/** @param battery is called when the request goes out, since a `before` may still find the brand's ids */
export const takeIntoStock = (battery: () => IntakeRequest): Change<StoredBattery> => ({
  ...orderIn('library'),
  send() {
    const { goodsJb, ...fields } = battery()
    return requests.recycling('goodsAppController/addReceiverGoodsFormConsumer', {
      goodsSaleType: 1,
      goodsRecordId: ownCompanyId(),
      GoodsSysPlatform: recyclingPlatform(),
      goodsSaleRecordId: '0',
      goodsSaleRecordName: '',
      goodsSaleRecordMobile: '',
      goodsSaleRecordIdCard: '',
      goodsSaleRecordCar: '',
      goodsSaleRecordAddress: '',
      goodsSaleRecordAreaId: '',
      goodsDamageReason: '',
      goodsJb: goodsJb || 0,
      ...fields,
    })
  },
})
