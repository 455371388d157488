import { problemOf } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { exact } from '@/common/values/numbers'
import { priceUnit, type PriceRuleRow } from '@/common/values/prices'
import { isTypedAmount } from '../amounts'
import type { GoodsType } from '../intake/calls'
import { allTypes } from './prices'

/** Whom a list's prices are paid to: "1" second-tier dealers, "2" terminals. */
export type PriceKind = '1' | '2'

export const kindNames: Record<PriceKind, string> = { '1': '二批回收价格', '2': '终端回收价格' }

/** A row of the editors, and of the list that they save. */
export interface PriceEditRow {
  typeId?: number | string | null
  typeName: string
  price: string
  /** The pricing mode; empty while none is set. */
  priceType: string
  /** The saved mode, on rows that came from the backend. */
  gpSaleRuleCode?: string
}

export type PriceEntry = Pick<PriceEditRow, 'price' | 'priceType'>

export const noPrice = '请设置'
export const hasPrice = ({ price }: PriceEntry) => price !== '' && price !== noPrice

export const listOf = (kind: PriceKind, rows: PriceRuleRow[]): PriceEditRow[] =>
  rows
    .filter(({ gpUserType }) => sameCode(gpUserType, 1) === (kind === '1'))
    .map(({ gpRuleId, gpRuleName, gpPrice, gpSaleRuleCode }) => ({
      typeId: gpRuleId,
      typeName: gpRuleName ?? '',
      price: String(gpPrice ?? ''),
      priceType: gpSaleRuleCode ?? '',
      gpSaleRuleCode,
    }))

export const isUnified = (list: PriceEditRow[]) => list[0]?.typeName === allTypes

export const unifiedRows = (list: PriceEditRow[]): PriceEditRow[] =>
  isUnified(list)
    ? [{ ...list[0], typeId: 0 }, ...list.slice(1)]
    : [{ typeId: '0', typeName: allTypes, price: noPrice, priceType: '' }]

/** A row for each battery type. While the types are not known, the list's own rows. */
export function rowsPerType(list: PriceEditRow[], types?: GoodsType[]): PriceEditRow[] {
  const own = isUnified(list) ? [] : list
  if (!types) return own
  return types.map(({ typeId, typeName }) => {
    const saved = own.filter(row => row.typeName === typeName).at(-1)
    const price = saved && !exact(saved.price).eq(0) ? saved.price : noPrice
    return { typeId, typeName: typeName ?? '', price, priceType: saved?.priceType ?? '' }
  })
}

/** A saved list as it goes out again, whatever was once allowed in it. */
export const carriedRows = (list: PriceEditRow[]) => (isUnified(list) ? unifiedRows(list) : list).filter(hasPrice)

function priceIn(list: PriceEditRow[], type: string) {
  const row = list.filter(({ typeName }) => typeName === type).at(-1)
  return row && exact(row.price).gt(0) ? `${exact(row.price).toString()}${priceUnit(row.priceType)}` : '未设置'
}

/** A list as one text, whatever the order of its rows and the spelling of its numbers. */
export const digestOf = (list: PriceEditRow[]) =>
  list
    .filter(row => hasPrice(row) && exact(row.price).gt(0))
    .map(({ typeName, price, priceType }) => `${typeName} ${exact(price).toString()} ${priceType}`)
    .sort()
    .join('\n')

/** What a save changes, type by type: "汽车电池80AH以上：8600元/吨 → 8725元/吨". */
export const priceChanges = (before: PriceEditRow[], after: PriceEditRow[]) =>
  [...new Set([...after, ...before].map(({ typeName }) => typeName))].flatMap(type => {
    const [old, now] = [priceIn(before, type), priceIn(after, type)]
    return old === now ? [] : `${type}：\n${old} → ${now}`
  })

/** Unlike a type's price, the unified one may be below 1. */
const isUnifiedPrice = (price: string) => /^\d+(\.\d{1,2})?$/.test(price) && exact(price).gt(0)

/** Why these rows can't be saved. */
export function problemOfRows(rows: PriceEditRow[], unified: boolean) {
  const priced = rows.filter(hasPrice)
  const isWellFormed = unified ? isUnifiedPrice : isTypedAmount
  return problemOf([
    [unified && !hasPrice(rows[0]), '请输入价格'],
    [!priced.length, '请在要设置的电池类型后输入价格'],
    [priced.some(({ price }) => !isWellFormed(price)), '单价格式不正确'],
  ])
}
