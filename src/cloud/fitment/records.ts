import { isSet } from '@/common/values/codes'
import { orderFile } from '@/common/requests/backend'
import { picture } from '@/common/pictures/pictures'
import { storage } from '@/platform/storage'

/** A battery and the car that it is offered for. */
export interface FitmentRecord {
  /** Brand, maker and model of the car, and its displacement. */
  pp?: string
  cj?: string
  cx?: string
  pl?: string
  sku?: string
  gsGoodsName?: string
  /** Size and rating, such as "AGM95-L5 12V95Ah". */
  gsName?: string
  /** The product picture's file id, or empty. */
  goodsimg?: string | number
}

/** The web page that opens the report leaves it there: both run under the app's origin. */
export function fitmentRecord(): FitmentRecord | undefined {
  const record = storage.getRecord<FitmentRecord>('paraObj')
  return record && typeof record === 'object' ? record : undefined
}

export const carPicture = (id: string | undefined) => (isSet(id) ? orderFile(id) : picture('wallet/car'))

export const productPicture = ({ goodsimg }: FitmentRecord, id: string | undefined) =>
  isSet(goodsimg) && isSet(id) ? orderFile(id) : picture('goods_default')

/** Stand until the dictionary has answered. */
export const errorTypes = ['车型适配有问题', '型号适配有问题', '排量错误']
