import { splitCodes } from '@/common/values/codes'
import { salesText } from '../customers/texts'

export interface BrandEntry {
  dic_name: string
  dic_value: string
}

/** The brands that a shop sells, as a form holds them. */
export interface BrandChoice {
  /** One of `brandTypes`; empty while none is chosen. */
  type: string
  ticked: string[]
  /** The name behind "其他". */
  other: string
}

export const byBrand = '选择品牌'
export const otherBrand = '其他'
const withoutBrands = ['暂无蓄电池业务', '信息未获取']
export const brandTypes = [byBrand, ...withoutBrands]

/** @param unset the type of a record without brands */
export function readBrands(stored: unknown, unset = byBrand): BrandChoice {
  const text = salesText(stored)
  if (!text || withoutBrands.includes(text)) return { type: text || unset, ticked: [], other: '' }
  const pieces = splitCodes(text)
  const end = pieces.indexOf(otherBrand) + 1 || pieces.length
  return { type: byBrand, ticked: pieces.slice(0, end), other: pieces.slice(end).join(',') }
}

/**
 * The ticked brands in the order of the dictionary, "其他" last, then its name. Without a dictionary, as when it could
 * not be read, the stored brands stay as they are.
 */
export function brandText({ type, ticked, other }: BrandChoice, dictionary: BrandEntry[] = []) {
  if (type !== byBrand) return type
  const offered = dictionary.length ? dictionary.map(({ dic_value }) => dic_value) : ticked
  const named = new Set(offered.filter(value => value !== otherBrand && ticked.includes(value)))
  return [...named, ...(ticked.includes(otherBrand) ? [otherBrand, other.trim()] : [])].filter(Boolean).join(',')
}

export const lacksOtherName = ({ ticked, other }: BrandChoice) => ticked.includes(otherBrand) && !other.trim()

/** Taking the tick from "其他" takes its name too. */
export function toggleBrand(choice: BrandChoice, value: string): BrandChoice {
  if (!choice.ticked.includes(value)) return { ...choice, ticked: [...choice.ticked, value] }
  const ticked = choice.ticked.filter(each => each !== value)
  return { ...choice, ticked, other: value === otherBrand ? '' : choice.other }
}
