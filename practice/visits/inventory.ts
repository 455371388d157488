/*
 * Keeps the stock counts of dealers in the world and fills in samples. `addCount` numbers and
 * stamps a count and puts it in front, so `openCount` meets a dealer's latest open one first. The
 * samples end with an open visit by the manager, which goes through `addVisit`, so the visit
 * samples have to be there already.
 */
import type { BatterySeries, StockCount } from '@/customerVisit/inventory/records'
import { hoursAgo, timeText, type World } from '../practice'
import { userByAccount } from '../users'
import { addVisit } from './records'

interface StoredCount extends StockCount {
  id: string
  dealerNcNo: string
  lastTime: string
}

declare module '../practice' {
  interface World {
    /** Stock counts of dealers, the newest first. */
    stockCounts: StoredCount[]
    lastCountId: number
  }
}

/**
 * Number 0 stands for the series and its models follow from 1: 'a' with three models gives a0 and
 * a1 to a3, the names under which a count holds its figures.
 */
const makeSeries = (letter: string, name: string, models: string[]): BatterySeries => ({
  name,
  name1: `${letter}0`,
  list: models.map((model, at) => ({ name: model, name1: letter + (at + 1) })),
})

export const countedModels = [
  makeSeries('a', 'AGM启停系列', ['AGM60-L2', 'AGM70-L3', 'AGM95-L5（适配奔驰E级、宝马5系）']),
  makeSeries('b', 'EFB启停系列', ['EFB60-L2', 'EFB70-L3', 'EFB-S95']),
]

/**
 * A missing or empty dealer number finds nothing.
 */
export const openCount = ({ stockCounts }: World, dealerNcNo?: string) =>
  stockCounts.find(count => dealerNcNo && count.dealerNcNo === dealerNcNo && count.isXg === 1)

export function addCount(world: World, count: StockCount & { dealerNcNo: string }, time = Date.now()) {
  const id = String(++world.lastCountId)
  const stored = { ...count, id, lastTime: timeText(time) }
  world.stockCounts.unshift(stored)
  return stored
}

const day = 86_400_000
/**
 * Each 0 is the total of its series: 20 + 18 + 0 = 38 and 6 + 4 + 2 = 12.
 */
const series = { a0: 38, a1: 20, a2: 18, a3: 0, b0: 12, b1: 6, b2: 4, b3: 2 }
const figures = { maxNum: 600, nowNum: 312, bpNum: 180, qtNum: 132 }

/** A dealer whom the manager is visiting, and whose stock was never counted. */
export const uncounted = { userId: '100131', dealerNcNo: 'NC420106' }

/** Two months of the provider, and an open count of the transfer point. */
export function addCountSamples(world: World) {
  if (world.stockCounts) return
  world.stockCounts = []
  world.lastCountId = 960000
  const submitted = { ...figures, ...series, status: 1, isXg: 0 }
  // Oldest first, as each call goes in front of the one before.
  addCount(world, { ...submitted, dealerNcNo: 'NC420103' }, Date.now() - 62 * day)
  addCount(world, { ...submitted, nowNum: 286, dealerNcNo: 'NC420103' }, Date.now() - 31 * day)
  addCount(world, { ...figures, ...series, status: 0, isXg: 1, dealerNcNo: 'NC130108' }, Date.now() - day)

  const manager = userByAccount(world, 'manager')!.record
  addVisit(world, {
    visitType: 2,
    visitStatus: 1,
    visitorId: manager.userId,
    visitorName: manager.userContactName ?? '',
    visitedUserId: uncounted.userId,
    visitSignInTime: hoursAgo(1),
    visitSignOutTime: '',
    userClass: '经销商',
    userDealerNcNo: uncounted.dealerNcNo,
  })
}
