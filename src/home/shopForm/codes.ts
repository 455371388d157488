import { sameCode, splitCodes } from '@/common/values/codes'
import type { Chip } from '@/components/fields/ChipRow.vue'

/** A choice of a sheet, or a chip that can be ticked. */
export interface Choice {
  text: string
  value: string
}

export const tickedCodes = (chips: Chip[]) =>
  chips
    .filter(chip => chip.check)
    .map(chip => chip.value)
    .join(',')

export const saleChannels: Choice[] = [
  { text: '零售', value: 'LS' },
  { text: '批发', value: 'PF' },
]
export const saleChannelText = (code: unknown) => saleChannels.find(({ value }) => value === code)?.text ?? ''

export const shopClasses = [
  '乘用车维修店',
  '电工电器店',
  '商用车维修店',
  '农机维修站',
  '易损件汽配店',
  '道路救援公司',
  '船用电工店',
  '二批商',
]
export const dealerClass = '经销商'
export const providerClasses = [dealerClass, '二批商']

export const noCertificate = '无资质'
export const certificateTypes = ['集中转运点', '收集网点', noCertificate]
/** Stands where no type is chosen; older records hold it as their type. */
export const certificateHint = '选择资质证书类型，必填'

export const oldBatteries = 'JDHS'
export const onlineOrders = 'DSWD'
export const oemAfterSale = 'PTSH'

/** The businesses a shop may take; which of them a province opens stands in the SALE_BUSINESS dictionary. */
export const businessScopes: Record<string, string> = {
  XDXS: '新电池销售',
  [oldBatteries]: '旧电池回收',
  [onlineOrders]: '电商网单',
  SHYW: '售后业务',
  [oemAfterSale]: '配套售后',
}

/**
 * The chips of a province's businesses. Whoever registers takes all of them but the online orders; an account that
 * exists keeps its own choice of those. `bound` names the businesses that stand only where the account has them.
 */
export function scopeChips(codes: string | undefined, own?: unknown, bound: string[] = []): Chip[] {
  const owned = splitCodes(own)
  return splitCodes(codes).flatMap(value => {
    const name = businessScopes[value]
    if (!name || (bound.includes(value) && !owned.includes(value))) return []
    return { name, value, check: value !== onlineOrders || owned.includes(onlineOrders) }
  })
}

/** The battery brands that a shop sells in the order cloud. */
const batteryBrands: Record<string, string> = {
  '0017': 'Karsto',
  '0001': 'Mirden',
  '0019': 'Orvel',
  '0020': 'Brenlo',
}
export const brandChips = (): Chip[] =>
  Object.entries(batteryBrands).map(([value, name]) => ({ name, value, check: false }))

/** The names of a list of brand codes. */
export const brandNames = (codes: unknown) =>
  splitCodes(codes)
    .flatMap(code => batteryBrands[code] ?? [])
    .join(',')

/** What the review of a photo has to say, or nothing. */
export function photoNote(status: unknown, remark: unknown) {
  if (sameCode(status, 0)) return '待审核'
  return sameCode(status, 2) ? `审核不通过:${remark ?? ''}` : ''
}

/** Whether the shop finder of the official account lists a shop. */
export const listedChoices = [
  { text: '否', value: false },
  { text: '是', value: true },
]
