import { sameCode } from '@/common/values/codes'
import { exact, rounded } from '@/common/values/numbers'
import { listIn, type Maybe } from '@/common/requests/reply'

type Figure = Maybe<number | string>

interface ProviderStarMonth {
  month?: Figure
  /** 1: an exclusive dealer. */
  isSpecialize?: Figure
  zdsCount?: Figure
  /** The shops that were active in the month. */
  hyZdsCount?: Figure
  electroniWarrantyCount?: Figure
  /** Minutes. */
  urgentOrderEffectAve?: Figure
  /** Orders by appointment, and those of them served in time. */
  wdContractCount?: Figure
  wdContractOverCount?: Figure
  starLevelShow?: Figure
  addTime?: Maybe<string>
}

export interface ProviderStarLevel {
  star?: Figure
  /** Oldest first. */
  starHistory?: Maybe<ProviderStarMonth[]>
}

const levelNames = ['未评级', '一星级', '二星级', '三星级', '四星级', '五星级']
const levelOf = (star: Figure) => (levelNames[Number(star)] ? Number(star) : 0)
export const starText = (star: Figure) => levelNames[levelOf(star)]

/** The cells of a row in the three tables, behind its name. */
export interface StarRow {
  name: string
  batteries: string[]
  online: string[]
  all: string[]
}

const none = '--'
const shown = (figure: Figure) => String(figure ?? '') || none

function ratio(part: Figure, base: Figure) {
  const percent = exact(base).eq(0) ? '0' : rounded(exact(part).times(100).div(exact(base)))
  return percent === '0' ? none : `${percent}%`
}

const rowOf = (month: ProviderStarMonth): StarRow => ({
  name: `${shown(month.month)}月`,
  batteries: [sameCode(month.isSpecialize, 1) ? '✓' : '×', shown(month.zdsCount), shown(month.electroniWarrantyCount)],
  online: [
    exact(month.urgentOrderEffectAve).eq(0) ? none : shown(month.urgentOrderEffectAve),
    ratio(month.wdContractOverCount, month.wdContractCount),
  ],
  all: [ratio(month.hyZdsCount, month.zdsCount)],
})

const placeholder: StarRow = { name: '暂无数据', batteries: [none, none, none], online: [none, none], all: [none] }

function greeting(level: number, formerLevel: number) {
  if (!level) return '您暂时无评级'
  if (level < formerLevel) return `很遗憾您从${formerLevel}星级降级为${level}星级`
  return formerLevel && formerLevel < level
    ? `恭喜您从${formerLevel}星级升级为${level}星级`
    : `恭喜您升级为${level}星级`
}

export function ratingOf({ star, starHistory }: ProviderStarLevel) {
  const months = listIn(starHistory).filter(Boolean)
  const level = levelOf(star)
  const formerLevel = months.length > 1 ? levelOf(months[months.length - 2].starLevelShow) : level
  const rows = months.map(rowOf)
  while (rows.length < 3) rows.push(placeholder)
  return {
    level,
    rows,
    message: `尊敬的会员，${greeting(level, formerLevel)}`,
    updatedOn: shown(months[months.length - 1]?.addTime).slice(0, 10),
  }
}

export const starRules: StarRow[] = [
  { name: 'V1', batteries: ['o', '<30', '<30'], online: ['>210', '<50%'], all: ['o'] },
  { name: 'V2', batteries: ['o', '≥30', '≥30'], online: ['<=210', '<60%'], all: ['o'] },
  { name: 'V3', batteries: ['✓', '≥50', '≥100'], online: ['<=180', '<70%'], all: ['>=20%'] },
  { name: 'V4', batteries: ['✓', '≥60', '≥300'], online: ['<=150', '<80%'], all: ['>=20%'] },
  { name: 'V5', batteries: ['✓', '≥70', '≥500'], online: ['<132', '>=80%'], all: ['>=20%'] },
]

export const starNotes = [
  '“o”表示不考核该项，“✓”表示考核该项；',
  '升级：每月初评定；',
  '降级：1、2星级每月评定；3至5星级连续三个月未达到本星级要求的，下降一个星级；',
  '服务商签订协议两个月后参与评级；',
  '3星级及以上授牌。',
]
