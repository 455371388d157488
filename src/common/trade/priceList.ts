import { requests, type Fields } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'
import type { PriceRuleRow } from '@/common/values/prices'

/** Published prices of old batteries. */
export const readPriceList = async (fields: Fields) =>
  rowsOf(await requests.recycling<PriceRuleRow[]>('BaseRecordInfoService/queryRecordPriceList', fields))
