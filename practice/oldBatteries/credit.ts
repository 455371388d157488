import { exact, sum, type Amount } from '@/common/values/numbers'
import type { World } from '../practice'
import { nextId } from './fields'
import { addressOf, companies, unitOf } from './units'

/** Credit that one company has granted another, in yuan. */
export interface CreditLine {
  id: string
  grantorId: string
  holderId: string
  /** Whom it pays: "支付到车主", "支付到转运点". */
  mode: string
  quota: number
  /** All that was ever spent, and all that was repaid. */
  spent: number
  repaid: number
  /** Granted on to others, and so not usable either. */
  passedOn: number
  toInvoice: number
}

declare module '../practice' {
  interface World {
    creditLines: CreditLine[]
  }
}

export const toCarOwner = '支付到车主'

export const creditLineOf = ({ creditLines }: World, grantorId: string | undefined, holderId: string) =>
  creditLines.find(line => line.grantorId === grantorId && line.holderId === holderId)

export const owed = (line?: CreditLine) => exact(line?.spent).minus(exact(line?.repaid))
const occupied = (line: CreditLine) => owed(line).plus(line.passedOn)
export const usableCredit = (line: CreditLine) => exact(line.quota).minus(occupied(line))

/** Sets the quota of the line between two companies, and opens it where there is none. */
export function grantCredit(world: World, grantorId: string, holderId: string, quota: number, mode = toCarOwner) {
  const known = creditLineOf(world, grantorId, holderId)
  if (known) return Object.assign(known, { quota })
  const id = nextId(
    world.creditLines.map(line => line.id),
    970001,
  )
  const line: CreditLine = { id, grantorId, holderId, mode, quota, spent: 0, repaid: 0, passedOn: 0, toInvoice: 0 }
  world.creditLines.push(line)
  return line
}

/** Check `usableCredit` before. A negative amount takes a payment back. */
export const spendCredit = (line: CreditLine, amount: Amount) => void (line.spent = sum(line.spent, amount).toNumber())

/** Check `owed` before. A negative amount takes a repayment back. */
export const repayCredit = (line: CreditLine, amount: Amount) =>
  void (line.repaid = sum(line.repaid, amount).toNumber())

export function creditRow(world: World, line: CreditLine) {
  const holder = unitOf(world, line.holderId)
  return {
    credit_id: line.id,
    credit_user_id: line.holderId,
    credit_user_name: holder?.name,
    recycle_factory_id: line.grantorId,
    recycle_factory_name: unitOf(world, line.grantorId)?.name,
    credit_quota: line.quota,
    available_quota: usableCredit(line).toNumber(),
    occupy_quota: occupied(line).toNumber(),
    will_added_quota: line.spent,
    reserved_ext3: line.repaid,
    reserved_ext2: line.toInvoice,
    reserved_ext4: line.mode,
    contact_name: holder?.contact,
    contact_tel: holder?.mobile,
    areaAddress: holder && addressOf(holder),
  }
}

export function addSampleCredit(world: World) {
  const { plant, transferPoint, provider, shop, otherCentre } = companies
  const add = (grantor: string, holder: string, quota: number, more: Partial<CreditLine>) =>
    Object.assign(grantCredit(world, grantor, holder, quota), more)
  add(plant, transferPoint, 120000, {
    mode: '支付到转运点',
    spent: 60000,
    repaid: 18000,
    passedOn: 58000,
    toInvoice: 17800,
  })
  add(transferPoint, provider, 50000, { spent: 4200, repaid: 3000, passedOn: 15000 })
  add(transferPoint, shop, 8000, { spent: 900, repaid: 100 })
  add(provider, shop, 5000, { spent: 700, repaid: 200 })
  add(provider, otherCentre, 10000, { spent: 3000, repaid: 1000 })
}
