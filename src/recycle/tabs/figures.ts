import { exact } from '@/common/values/numbers'
import type { Figure } from '../orders/records'

/** A figure of a tab's totals. While they are not read, a 0 would be untrue. */
export const figureOf = <Name extends string>(totals: Partial<Record<Name, Figure>> | undefined, name: Name) =>
  totals ? totals[name] || 0 : '--'

export const isAboveZero = (figure?: Figure) => exact(figure).gt(0)
