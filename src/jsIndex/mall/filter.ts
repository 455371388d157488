import { sameCode } from '@/common/values/codes'
import { sortOrders } from '../goods/calls'

/** How the mall's goods are sorted, and what they may cost. */
export interface GoodsFilter {
  /** A place in `sortOrders`; the first stands for no choice. */
  order: number
  /** Texts as they were typed. */
  from: number | string
  to: number | string
}

export const noFilter: GoodsFilter = { order: 0, from: 0, to: 99999 }

const hasRange = ({ from, to }: GoodsFilter) => !sameCode(from, noFilter.from) || !sameCode(to, noFilter.to)

export const isFiltered = (filter: GoodsFilter) => filter.order > 0 || hasRange(filter)

export const filterText = (filter: GoodsFilter) =>
  `${sortOrders[filter.order].text}/${hasRange(filter) ? `${filter.from}-${filter.to}` : '筛选'}`
