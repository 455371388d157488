import { requests } from '@/common/requests/backend'
import { Refusal, rowsOf } from '@/common/requests/reply'
import type { PartType } from './records'

/**
 * A type without a name can't be chosen.
 *
 * @param orderType "510" for new batteries, "520" for old ones
 */
export const readPartTypes = async (orderType: '510' | '520') =>
  rowsOf(await requests.afterSale<PartType[]>('qualityProductType/list', { orderType, startupStatus: '610' })).filter(
    ({ productType }) => productType,
  )

/** Some batteries must not be reported on these orders: the reply says so in its text. */
export const isBarred = (error: unknown) => error instanceof Refusal && error.message.includes('周转件')
