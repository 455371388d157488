import { defineHandOver } from '@/common/navigation/handOver'
import type { PriceRuleRow } from '@/common/values/prices'
import type { Maybe } from '@/common/requests/reply'

/** The unit's own prices, of both kinds, as the collector's tab has read them for the editor. */
export const ownPrices = defineHandOver<{ priceType?: string | null; priceList?: Maybe<PriceRuleRow[]> }>(
  'priceDefault',
)
