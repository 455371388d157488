export type RecyclerCalcType = 'ZL' | 'AH' | 'JBS' | 'ZS'

interface PricingWay {
  code: RecyclerCalcType
  /** On the form and in the line editor. */
  label: string
  /** Of the price. */
  unit: string
  countUnit: string
  countHint: string
  /** On a placed order, where plates have other words. */
  detail: { label: string; unit: string }
}

const way = (
  code: RecyclerCalcType,
  label: string,
  countUnit: string,
  countHint: string,
  detail = { label, unit: `元/${countUnit}` },
): PricingWay => ({ code, label, unit: `元/${countUnit}`, countUnit, countHint, detail })

/** How a line of old batteries is priced, in the picker's order. A new line has the first. */
export const pricingWays = [
  way('ZL', '按重量', '吨', '请输入重量'),
  way('AH', '按安时', 'AH', '请输入安时数'),
  way('JBS', '按片极数', '片', '请输入片极数', { label: '按片极', unit: '元/片极' }),
  way('ZS', '按只数', '只', '请输入只数'),
]

export const pricingWayOf = (code: unknown) => pricingWays.find(way => way.code === code)
