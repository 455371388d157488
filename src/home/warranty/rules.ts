import { settings } from '@/app/settings'
import { sameCode } from '@/common/values/codes'
import type { UserType } from '@/common/session/records'
import type { WarrantyCard } from './records'

/** What a reader may do with a battery's card. A manager issues none, and an engineer has to do with none. */
export function cardStep(userType: UserType | undefined, isIssued: boolean): 'issue' | 'view' | undefined {
  if (userType === 'FWGCS') return undefined
  if (isIssued) return 'view'
  return userType === 'YWJL' ? undefined : 'issue'
}

export const queriesText = ({ eExt4, isUse }: WarrantyCard) =>
  `编码第${eExt4 ?? ''}次被查询${sameCode(isUse, 1) ? '，联保卡已生成' : ',还未生成联保卡'}`

export const isNotForParking = ({ batteryStoreSku }: WarrantyCard) =>
  settings.noParkingSkus.includes(batteryStoreSku ?? '')

const brands = ['Karsto', 'Orvel', 'Brenlo', 'Mirden', 'ZV']

/** The brand as car owners know it, without what the stock adds to it. */
export const brandWord = (text = '') => brands.find(brand => text.includes(brand)) ?? text
