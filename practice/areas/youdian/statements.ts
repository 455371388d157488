/*
 * Keeps the monthly payment entries of programme shops in `world.statementEntries`, tied to a shop
 * by `ydSecId`. The provider's `submit` checks the fields with `problemOf` and stores an entry as
 * waiting; the shop then confirms or returns it through the handlers that `answer` makes. A
 * returned entry may be submitted again or removed, a confirmed one may not. `login` points the
 * shop to a statement with an entry that waits for it.
 */
import { states } from '@/youdian/statements/records'
import { filmBytes } from '../../instalments/film'
import { nextId } from '../../oldBatteries/fields'
import { cutPage, no, ok, PracticeFile, type Area, type Handler, type Link, type World } from '../../practice'
import type { Fields } from '../../sales/answer'
import {
  addStatements,
  entriesOf,
  entryRow,
  hasStatement,
  statementRow,
  waits,
  type StoredEntry,
} from '../../youdian/statements'

/**
 * An unknown id and a shop without a statement both give undefined, so callers need a single test.
 */
const statementIn = ({ youdians }: World, id: string) => {
  const youdian = youdians.get(id)
  return youdian && hasStatement(youdian) ? youdian : undefined
}

const list: Handler = ({ fields }, world) => {
  // The whole match is kept for `total`; rows are built for the cut page alone.
  const found = [...world.youdians.values()].filter(one => one.ownerId === fields.userId && hasStatement(one))
  return ok(
    cutPage(found, fields).map(youdian => statementRow(world, youdian)),
    { total: found.length },
  )
}

const statement: Handler = ({ fields: { ydSecId } }, world) => {
  const youdian = statementIn(world, ydSecId)
  return youdian
    ? ok({ ...statementRow(world, youdian), list: entriesOf(world, ydSecId).map(entryRow) })
    : no('对账单不存在')
}

const detail: Handler = ({ fields: { id } }, { statementEntries }) => {
  const entry = statementEntries.get(id)
  return entry ? ok(entryRow(entry)) : no('该月对账单不存在')
}

/**
 * Entries store the state as text while `states` is mapped to text here, so both sides compare. A
 * waiting entry is still open: the provider may change or delete it until it is confirmed.
 */
const isOpen = ({ status }: StoredEntry) =>
  [states.waiting, states.returned, states.notPassed].map(String).includes(status)

/**
 * Gives the first problem found, or undefined. The ownership test has to stay first, since the
 * next one reads `youdian` without checking that it exists.
 */
function problemOf(world: World, fields: Fields, known?: StoredEntry) {
  const { id, ydSecId, ydAddUserId, ydVlmUserNo, ydVlmUserId, year, month } = fields
  const youdian = statementIn(world, ydSecId)
  if (youdian?.ownerId !== ydAddUserId) return '对账单不存在'
  if (youdian.yd_vlm_user_id !== ydVlmUserId || youdian.yd_vlm_user_no !== ydVlmUserNo) return '优店信息不一致'
  // A sent id must belong to this very statement; an unknown id fails here as well.
  if (id !== undefined && known?.ydSecId !== ydSecId) return '该月对账单不存在'
  if (known && !isOpen(known)) return '该月对账单已确认，不能修改'
  const today = new Date()
  // Negated, so that the NaN of a missing month is refused too.
  if (!(Number(month) >= 1 && Number(month) <= 12)) return '收款月份不正确'
  // Months are counted through: December 2023 is 24288, January 2024 is 24289. `getMonth` starts
  // at 0, hence the + 1, and the current month is allowed.
  if (Number(year) * 12 + Number(month) > today.getFullYear() * 12 + today.getMonth() + 1) return '收款月份还未开始'
  // The entry being corrected is left out by identity, so `entriesOf` has to give the stored
  // objects; otherwise submitting the same month again would be refused.
  if (entriesOf(world, ydSecId).some(entry => entry !== known && entry.year === year && entry.month === month))
    return '该月份已有对账单'
  // '1200' and '1200.50' pass; a sign, an empty text or a missing amount does not.
  if (!/^\d+(\.\d+)?$/.test(fields.billPaymentedAmount)) return '收款金额不正确'
  if (!fields.paymentImg1 || !fields.paymentVideo) return '请上传付款照片和视频'
}

const submit: Handler = ({ fields }, world) => {
  const known = world.statementEntries.get(fields.id)
  const problem = problemOf(world, fields, known)
  if (problem) return no(problem)
  const { ydSecId, year, month, billPaymentedAmount, paymentImg1, paymentImg2, paymentImg3, paymentVideo } = fields
  const id = known?.id ?? nextId(world.statementEntries.keys(), 9720001)
  // Replaces the whole entry under its old id: it waits again, the earlier reason is emptied, and
  // the shop has to answer anew.
  world.statementEntries.set(id, {
    id,
    ydSecId,
    year,
    month,
    billPaymentedAmount,
    paymentImg1,
    paymentImg2,
    paymentImg3,
    paymentVideo,
    status: String(states.waiting),
    unpassReason: '',
  })
  return ok()
}

/** The shop's word on an entry that waits for it. */
const answer =
  (status: number): Handler =>
  ({ fields: { id, operationUserId, unpassReason = '' } }, world) => {
    const entry = world.statementEntries.get(id)
    // An entry of another shop gets the same refusal as one that does not exist.
    if (!entry || world.youdians.get(entry.ydSecId)?.yd_vlm_user_id !== operationUserId) return no('该月对账单不存在')
    if (!waits(entry)) return no('该月对账单已处理')
    // A return needs a reason; a confirmation without one stores ''.
    if (status === states.returned && !unpassReason) return no('请填写退回原因')
    Object.assign(entry, { status: String(status), unpassReason })
    return ok()
  }

const remove: Handler = ({ fields: { id } }, { statementEntries }) => {
  const entry = statementEntries.get(id)
  // The existence test comes first, as `isOpen` reads the entry's state.
  if (!entry || !isOpen(entry)) return no(entry ? '该月对账单已确认，不能删除' : '该月对账单不存在')
  statementEntries.delete(id)
  return ok()
}

const at = '/partner/pages/youdian/yd'
const link = (text: string, as: string, page: string): Link => ({ text, as, page: `${at}/${page}` })

export default {
  title: '优店对账单',
  after: ['network', 'youdian/programme'],
  start: addStatements,
  login({ record }, world) {
    // Several waiting entries lead to one reminder, for the statement of the first in map order.
    const waiting = [...world.statementEntries.values()].find(
      entry => waits(entry) && world.youdians.get(entry.ydSecId)?.yd_vlm_user_id === record.userId,
    )
    return waiting && { ydSecBillsConfirm: waiting.ydSecId }
  },
  endpoints: {
    'battery ydSecBillsAppController/getList': list,
    'battery ydSecBillsAppController/getOne': statement,
    'battery ydSecBillsAppController/getDetail': detail,
    'battery ydSecBillsAppController/submit': submit,
    'battery ydSecBillsAppController/confirm': answer(states.confirmed),
    'battery ydSecBillsAppController/back': answer(states.returned),
    'battery ydSecBillsAppController/deleteDetail': remove,
    'battery view/images/edyd_ylsp.mp4': () => new PracticeFile(filmBytes(), 'video/mp4'),
  },
  links: [
    link('优店对账单', 'provider', 'billList'),
    link('一家优店的对账单', 'provider', 'billingDetails?id=972011'),
    link('优店确认对账单', 'remindedShop', 'billingDetails?id=972009&qr=true'),
    link('新增对账单', 'provider', 'addBill?ydSecId=972011'),
    link('退回后修改', 'provider', 'addBill?ydSecId=972011&id=9720111'),
    link('已确认的月份', 'provider', 'addBill?ydSecId=972011&id=9720113'),
    link('优店确认一个月份', 'remindedShop', 'addBill?ydSecId=972009&id=9720091&qr=true'),
  ],
} satisfies Area
