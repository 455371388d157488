import { requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import type { ContestBoard } from './board'

/** The backend knows by the token whose board it is. */
export const readBoard = async (): Promise<ContestBoard> =>
  dataOf(await requests.sale<ContestBoard>('saleReport/queryJxsPhByYwjl')) ?? {}
