import { timeNow } from '@/common/values/clock'
import { digest } from '@/common/records/recordChange'
import { isOneOf, isSet, sameCode } from '@/common/values/codes'
import { sameBarcode } from '@/common/trade/batteryCode'
import { cutTo } from '@/common/values/numbers'
import { isYes, no, photoIds, yes } from '../parts/records'
import { unmarked } from '../parts/rows'
import {
  orderTypes,
  type DispatchedLine,
  type EnteredParts,
  type MatchingOrder,
  type NewPart,
  type OldPart,
  type OrderForm,
  type OrderReply,
  type OrderVersion,
} from './records'

type State = Pick<MatchingOrder, 'orderStatus' | 'submitStatus'>

export const isReturned = ({ orderStatus }: State) => sameCode(orderStatus, 915)
export const isEditable = ({ orderStatus }: State) => !isOneOf(orderStatus, 920, 930, 940, 950)
/** Stored by its provider and not submitted. */
export const isDraft = ({ orderStatus, submitStatus }: State) => sameCode(orderStatus, 910) && sameCode(submitStatus, 2)
/** The stored batteries are taken up again. */
export const isPrefilled = (order: State) => isReturned(order) || isDraft(order)

export const isTurnover = ({ typeNo }: Pick<MatchingOrder, 'typeNo'>) => sameCode(typeNo, orderTypes.turnover)

/** New batteries replace old ones: on a small-cycle order they can be entered once an old one was replaced. */
export const takesNewParts = (order: MatchingOrder, old: OldPart[]) =>
  isTurnover(order) || (order.xxMatchStatusName === '否' && old.some(({ changeStatus }) => isYes(changeStatus)))

/** The reviewers' reasons of a returned order. */
export const reasonsOf = ({ engineerRemark, custServiceRemark }: MatchingOrder) =>
  [engineerRemark, custServiceRemark].filter(Boolean).join(',')

/** Counts come as texts. */
export const countOf = (rows: { goodsCount?: string | number }[]) =>
  rows.reduce((all, { goodsCount }) => all + (Number(goodsCount) || 0), 0)

/** The code on the screen; a stored row that was not touched has it under its stored name alone. */
export const newCode = ({ barCode, goodsBarcode }: NewPart) => barCode ?? goodsBarcode ?? ''

/** The provider's fee for a battery of a turnover order, unless another one was entered. */
export const usualFee = 60

/** The backend writes 0 for a fee that was not given. One that was typed is a text, "0" too. */
export const feeOf = ({ servicerPrice }: NewPart) =>
  servicerPrice === undefined || servicerPrice === null || servicerPrice === '' || servicerPrice === 0
    ? usualFee
    : servicerPrice

/** A stored row as the entry pages hold it. */
export const toEntry = (row: NewPart): NewPart => ({ ...row, barCode: newCode(row), codeState: 'known' })

/** A turnover order that was never saved starts without old batteries. */
const storedOld = ({ qualityOrderMap: order, orderOldGoodsMapList: old }: OrderReply) =>
  isTurnover(order) && isEditable(order) && !isPrefilled(order) ? [] : old

/** The batteries on the order's page: those entered since it was opened, else the stored ones. */
export function partsShown(reply: OrderReply, entered: EnteredParts) {
  const { delivered, old } = isEditable(reply.qualityOrderMap) ? entered : ({} as Partial<EnteredParts>)
  return { delivered: delivered ?? reply.deliveryGoodsList, old: old ?? storedOld(reply) }
}

/** The rows with which the new-battery page of a small-cycle order starts. */
export function smallCycleStart(reply: OrderReply, { delivered }: EnteredParts): NewPart[] {
  const { qualityOrderMap: order, newDetailList: lines, deliveryGoodsList: stored } = reply
  if (delivered?.length) return delivered
  const fill = (count: number) => Array.from({ length: count || 1 }, (_, at) => toEntry(stored[at] ?? {}))
  // Counts may be missing or too small: every stored battery has a row.
  if (isReturned(order) && stored.length) return fill(Math.max(countOf(lines), stored.length))
  if (isReturned(order) && lines.length) return lines.map(({ goodsType }) => ({ barCode: '', goodsType }))
  if (isDraft(order) && stored.length) return fill(Math.max(countOf(stored), stored.length))
  return [{ barCode: '' }]
}

/** The rows with which the old-battery page of a small-cycle order starts. */
export const smallCycleOldStart = (reply: OrderReply, { old }: EnteredParts): OldPart[] =>
  old ??
  reply.orderOldGoodsMapList.map(row => ({
    ...row,
    changeStatus: isYes(row.changeStatus) ? '是' : '否',
    fileId: photoOf(row),
  }))

/** One card for each type, in the order in which the types first occur. Rows without a code or type have none. */
export function cardsOf(rows: NewPart[]) {
  const cards = new Map<string, NewPart[]>()
  for (const row of rows)
    if (newCode(row) && row.goodsType) cards.set(row.goodsType, [...(cards.get(row.goodsType) ?? []), row])
  return [...cards.values()]
}

export const without = <Row extends object>(row: Row, ...names: (keyof Row)[]): Row =>
  Object.fromEntries(Object.entries(row).filter(([name]) => !names.includes(name as keyof Row))) as Row

/** The batteries that go out with the order as it stands. */
export function partsOut(reply: OrderReply, entered: EnteredParts, { hasOld }: Pick<OrderForm, 'hasOld'>) {
  const { qualityOrderMap: order, deliveryGoodsList } = reply
  return {
    delivered: (entered.delivered ?? (isPrefilled(order) ? deliveryGoodsList : [])).filter(newCode),
    old: isTurnover(order) && !hasOld ? [] : (entered.old ?? storedOld(reply)),
  }
}

/** What an order's submission carries, besides its dealer. */
export function submissionOf(reply: OrderReply, entered: EnteredParts, form: OrderForm, submitStatus: 1 | 2) {
  const { qualityOrderMap: order, newDetailList } = reply
  const turnover = isTurnover(order)
  const { delivered, old } = partsOut(reply, entered, form)
  const goodsOut = delivered.map(row => {
    const sent = { ...unmarked(row), goodsBarcode: newCode(row) }
    if (turnover) return { ...sent, servicerPrice: feeOf(row) }
    const small = without(sent, 'barCode', 'goodsCount', 'orderId', 'detailId')
    return isReturned(order) ? without(small, 'newGoodsId') : small
  })
  const oldOut = old.map(row => (turnover ? lostOrBack(row, order) : replaced(row)))
  const lines: DispatchedLine[] = delivered.length
    ? newDetailList
    : newDetailList.map(line => (turnover ? line : { ...line, goodsBarcode: '' }))
  return {
    orderId: order.orderId,
    realTime: form.realTime || timeNow(),
    faultConfirm: order.servicerTypeName,
    updateTime: order.updateTime,
    newGoodsList: JSON.stringify(lines),
    deliveryGoodsList: JSON.stringify(goodsOut),
    oldGoodsList: oldOut.length || turnover ? JSON.stringify(oldOut) : '',
    fileId: form.photos.join(','),
    remark: form.remark,
    submitStatus,
  }
}

/** The photo of a battery's test; empty when it was removed, or there is none. */
export const photoOf = ({ oldFileId, fileId }: OldPart) => photoIds(oldFileId)[0] ?? photoIds(fileId)[0] ?? ''

const replaced = (row: OldPart): OldPart => ({
  ...unmarked(row),
  fileId: photoOf(row),
  changeStatus: isYes(row.changeStatus) ? yes : no,
})

function lostOrBack(row: OldPart, order: MatchingOrder): OldPart {
  const sent = { ...unmarked(row), goodsCount: isSet(row.goodsCount) ? row.goodsCount : 1 }
  if (!isPrefilled(order)) return sent
  return { ...without(sent, 'oldFileId', 'oldGoodsId', 'orderId'), ...(photoOf(row) && { fileId: photoOf(row) }) }
}

/**
 * What an order, or its submission, says of a job, in whatever order its batteries come: by that one save is told from
 * another.
 */
export const contentOf = (
  { fileId, remark }: Pick<MatchingOrder, 'fileId' | 'remark'>,
  delivered: NewPart[],
  old: OldPart[],
) =>
  digest([
    photoIds(fileId),
    remark ?? '',
    delivered.map(row => [newCode(row), cutTo(row.servicerPrice)]).sort(),
    old
      .map(row => [
        ...[row.goodsBarcode, row.goodsType, row.faultConfirm, row.goodsRemark].map(text => text ?? ''),
        ...[row.goodsElectronic, row.goodsConductance, row.servicerPrice, row.stationPrice].map(figure =>
          cutTo(figure),
        ),
        isYes(row.changeStatus),
        isYes(row.lostStatus) && cutTo(row.goodsCount),
        photoOf(row),
      ])
      .sort(),
  ])

export const versionOf = (order: MatchingOrder): OrderVersion => ({
  updateTime: order.updateTime ?? '',
  isEditable: isEditable(order),
})

/** A battery can't go out and come back on one order. */
export function codeOnBothSides({ delivered, old }: ReturnType<typeof partsOut>) {
  return delivered.some(row => old.some(({ goodsBarcode }) => sameBarcode(goodsBarcode, newCode(row))))
}
