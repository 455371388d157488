import type { SettledLine } from '../records'

/** A settled weight, price or amount as it is shown: the number 0 is none, the text "0" is a figure. */
export const settledFigure = (value: unknown) => (!value || value === 'undefined' ? '' : String(value))

/** 0 is a rate, one below it is none. */
export const waterRate = ({ waterPercentage: rate }: SettledLine) =>
  rate != null && rate !== '' && Number(rate) >= 0 ? `${rate}%` : ''

const captions = {
  goodsWeight: '电池称重（吨）',
  waterPercentage: '除水率',
  finalWeight: '实际结算重量（吨）',
  noTaxPrice: '无税单价（元/吨）',
  goodsPrice: '实际回收价格（元/吨）',
  hybridFine: '混装罚款（元）',
  btPrice: '联单补贴（元）',
  finalAmount: '实际结算金额',
}

/** All that the factory has settled of a line, with the captions; empty where it has not. */
export const settledFacts = (line: SettledLine) =>
  (Object.keys(captions) as (keyof typeof captions)[]).map((field): [label: string, value: string] => [
    captions[field],
    field === 'waterPercentage' ? waterRate(line) : settledFigure(line[field]),
  ])
