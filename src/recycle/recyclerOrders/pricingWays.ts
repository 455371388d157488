export type RecyclerCalcType = 'ZL' | 'AH' | 'JBS' | 'ZS'

export interface PricingWay {
  code: RecyclerCalcType
  /** On the form and in the line editor. */
  label: string
  unit: string
  countLabel: string
  countHint: string
  /** On a placed order, where plates have other words. */
  detail: { label: string; unit: string }
}

const way = (
  code: RecyclerCalcType,
  label: string,
  unit: string,
  countLabel: string,
  countHint: string,
  detail = { label, unit },
): PricingWay => ({ code, label, unit, countLabel, countHint, detail })

/** How a line of old batteries is priced, in the picker's order. A new line has the first. */
export const pricingWays = [
  way('ZL', '按重量', '元/吨', '数量（吨）', '请输入重量'),
  way('AH', '按安时', '元/AH', '数量（AH）', '请输入安时数'),
  way('JBS', '按片极数', '元/片', '数量（片）', '请输入片极数', { label: '按片极', unit: '元/片极' }),
  way('ZS', '按只数', '元/只', '数量（只）', '请输入只数'),
]

export const pricingWayOf = (code: unknown) => pricingWays.find(way => way.code === code)
