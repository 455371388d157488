import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { isSet, sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { exact, type Amount } from '@/common/values/numbers'
import { unlessRefused } from '@/common/requests/quietly'
import { dataOf, listIn, pageOf, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { readUserStatus } from '@/common/session/userStatus'
import { customerIn } from '../visits/records'
import { isStored, type BatterySeries, type StockCount } from './records'

/** Whose stock is counted. */
export interface Stockist {
  dealerNcNo?: string
  /** Stored as the count's author. */
  addUser?: string | number
  name?: string
}

/** The visited customer, or the user's own firm. A customer without a number never stands for the visitor's firm. */
export async function readStockist(info?: string): Promise<Stockist> {
  const customer = customerIn(info)
  if (customer) {
    const { user_id, user_record_name, userDealerNcNo } = customer
    // A visit names the dealer only for some classes of customers.
    const master = userDealerNcNo ? undefined : await unlessRefused(readMaster(String(user_id)))
    return { dealerNcNo: userDealerNcNo || master?.userDealerNcNo, addUser: user_id, name: user_record_name }
  }
  const user = sessionUser()
  const master = globalData.masterRecord ?? (await readUserStatus(user?.userId))
  return { dealerNcNo: master?.userDealerNcNo, addUser: user?.userId, name: user?.realName }
}

export interface ListedCount {
  id: string | number
  dealerName?: string
  dealerNcNo?: string
  status?: string | number
  lastTime?: string
}

/** The counts of the user's own firm. */
export async function readCounts(page: number) {
  const { dealerNcNo } = await readStockist()
  if (!dealerNcNo) return []
  const fields = { dealerNcNo, page }
  return pageOf(
    await requests.recycling<ListedCount[]>('/inventoryService/queryInventoryDataList', fields, { verb: 'GET' }),
  )
}

interface CountReply {
  data?: Maybe<StockCount>
  list?: Maybe<BatterySeries[]>
}

/** A stored count, or the one that a dealer has to fill: an empty one where none is open. */
export async function readCount(id: unknown, dealerNcNo?: string) {
  if (!isSet(id) && !dealerNcNo) return undefined
  const fields = isSet(id) ? { id } : { dealerNcNo }
  const read = dataOf(
    await requests.recycling<CountReply>('/inventoryService/queryInventoryData', fields, { verb: 'GET' }),
  )
  return read && { count: read.data || {}, series: listIn(read.list) }
}

export type ReadCount = NonNullable<Awaited<ReturnType<typeof readCount>>>

/**
 * Stores some fields of a count. The first ones create it, unless there is one by then, after a lost answer or from
 * another phone: that one goes on, so that a dealer never has two. One that was submitted meanwhile stays as it is.
 *
 * @param fields gives them as they stand when they go out
 */
export function saveCount(
  count: StockCount,
  stockist: Stockist,
  fields: () => Record<string, string | undefined>,
  submits = false,
): Change {
  const { dealerNcNo, addUser } = stockist
  const isNew = !isStored(count)
  const holds = (now: StockCount) =>
    Object.entries(fields()).every(([name, value]) => exact(now[name] as Amount).eq(exact(value)))
  return {
    record: changedRecord({
      name: isNew ? `new stock count of ${dealerNcNo}` : `stock count ${count.id}`,
      // The count tells what is stored, and takes a correction.
      entered: 'nothing',
      async read() {
        const read = await readCount(count.id, dealerNcNo)
        return read && { ...read.count, id: isStored(read.count) ? read.count.id : '', dealerNcNo }
      },
      shown: isNew ? { dealerNcNo } : { status: count.status, isXg: count.isXg },
      isDone: now => isStored(now) && holds(now) && (isNew || !submits || sameCode(now.status, 1)),
    }),
    async send(now?: StockCount) {
      const id = isNew ? now?.id : count.id
      const target = isSet(id)
        ? { id, ...(submits && { status: 1 }) }
        : { dealerNcNo: needed(dealerNcNo, '没有经销商编码'), addUser: needed(addUser), status: 0 }
      return requests.recycling('/inventoryService/save', { addPt: 2, ...fields(), ...target }, { verb: 'POST' })
    },
  }
}
