import { defineHandOver } from '@/common/navigation/handOver'
import type { PriceRuleRow } from '@/common/values/prices'
import type { Maybe } from '@/common/requests/reply'

/**
 * The unit's own prices, of both kinds, as the collector's tab hands them to the editor. Set it only from figures that
 * were read: the editor saves over what it is not shown.
 */
export const priceDefault = defineHandOver<{ priceType?: string | null; priceList?: Maybe<PriceRuleRow[]> }>(
  'priceDefault',
)
