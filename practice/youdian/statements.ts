/*
 * Keeps the monthly payment entries of programme shops and sums them up into a statement for each
 * shop. addStatements stores the sample entries once; entriesOf selects those of one shop, and
 * statementRow adds up the confirmed ones against a made-up purchase amount. addYoudians must have
 * run before addStatements, which changes one of its records.
 */
import { states, type StatementEntry } from '@/youdian/statements/records'
import { timeText, type World } from '../practice'
import { total } from '../sales/answer'
import { userByAccount } from '../users'
import { filmIds, type StoredYoudian } from './programme'

export interface StoredEntry extends StatementEntry {
  id: string
  /** The shop's filing record. */
  ydSecId: string
  year: string
  /**
   * Without a leading zero: '3', not '03'.
   */
  month: string
  status: string
  billPaymentedAmount: string
}

declare module '../practice' {
  interface World {
    /** The monthly entries of all statements by their id, the newest first. */
    statementEntries: Map<string, StoredEntry>
  }
}

const stateNames: Record<string, string> = { 1: '待优店确认', 2: '优店已退回', 3: '优店已确认', 5: '审核不通过' }

/**
 * The name is looked up at each call and not stored, so it follows a change of status. The result
 * is a copy.
 */
export const entryRow = (entry: StoredEntry) => ({ ...entry, statusName: stateNames[entry.status] })

/** A shop is settled with as soon as its filing has passed. */
export const hasStatement = ({ generation, yd_status }: StoredYoudian) =>
  generation === 2 && [6, 7, 8, 9, 10, 11, 16, 17, 18, 19].includes(Number(yd_status))

/**
 * The newest month first. Year and month are text and compared as numbers, since as text '9' would
 * sort after '10'. The filter makes a new array, so sorting leaves the map's order alone.
 */
export const entriesOf = ({ statementEntries }: World, ydSecId: string) =>
  [...statementEntries.values()]
    .filter(entry => entry.ydSecId === ydSecId)
    .sort((one, other) => Number(other.year) - Number(one.year) || Number(other.month) - Number(one.month))

export const waits = ({ status }: StoredEntry) => status === String(states.waiting)

/** What the shop has confirmed counts as received. */
export function statementRow(world: World, { id, yd_name, yd_vlm_user_no, yd_vlm_user_id }: StoredYoudian) {
  // Derived from the id, so that a shop shows the same amount each time: 972011 gives 18600 + 11 ×
  // 1250.5 = 32355.5. Its confirmed samples, 4800 and 3200, leave 24355.5 unpaid.
  const bought = 18600 + (Number(id) % 100) * 1250.5
  const received = total(
    entriesOf(world, id).filter(({ status }) => status === String(states.confirmed)),
    entry => Number(entry.billPaymentedAmount),
  )
  // Rounds to two decimals, which also removes the residue of binary fractions; trailing zeros are
  // not written.
  const money = (amount: number) => String(Math.round(amount * 100) / 100)
  return {
    id,
    ydName: yd_name,
    ydVlmUserNo: yd_vlm_user_no,
    ydVlmUserId: yd_vlm_user_id,
    billBuyAmount: money(bought),
    billPaymentedAmount: money(received),
    billUnpaidAmount: money(bought - received),
  }
}

/** By shop: how many months ago, the state and the amount. What waits at the start waits for others than `youdian`. */
const samples: Record<string, [ago: number, state: number, amount: string][]> = {
  '972011': [
    [1, states.returned, '3600'],
    [2, states.notPassed, '2450.5'],
    [3, states.confirmed, '4800'],
    [13, states.confirmed, '3200'],
  ],
  '972009': [
    [1, states.waiting, '5200'],
    [2, states.waiting, '1850.75'],
    [3, states.confirmed, '2600'],
  ],
  '972010': [[1, states.waiting, '6000']],
}

export function addStatements(world: World) {
  if (world.statementEntries) return
  const reminded = userByAccount(world, 'remindedShop')!.record
  // Hands this filing over to the account 'remindedShop', so that its waiting months wait for that
  // user.
  Object.assign(world.youdians.get('972009')!, {
    yd_vlm_user_no: reminded.userRecordNo,
    yd_vlm_user_id: reminded.userId,
  })
  const today = new Date()
  const reasons: Record<number, string> = {
    [states.returned]: '金额与转账记录不一致，请核对后重新提交',
    [states.notPassed]: '付款照片不清晰',
  }
  const entries = Object.entries(samples).flatMap(([ydSecId, months]) =>
    months.map(([ago, status, billPaymentedAmount], at): StoredEntry => {
      // Counting from the first of the month avoids a slip on the 31st, when a shorter month would
      // run over into the next. A month below zero goes back into earlier years: 13 months before
      // January 2026 is December 2024.
      const [year, month] = timeText(new Date(today.getFullYear(), today.getMonth() - ago, 1).getTime()).split('-')
      // The id is the filing's id plus a running number, such as 9720111. Only the first entry of
      // a shop has a second picture.
      return {
        id: `${ydSecId}${at + 1}`,
        ydSecId,
        year,
        month: String(Number(month)),
        status: String(status),
        billPaymentedAmount,
        unpassReason: reasons[status] ?? '',
        paymentImg1: '9001',
        paymentImg2: at ? '' : '9002',
        paymentImg3: '',
        paymentVideo: filmIds.inside,
      }
    }),
  )
  world.statementEntries = new Map(entries.map(entry => [entry.id, entry]))
}
