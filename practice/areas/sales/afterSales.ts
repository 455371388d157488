/*
 * Takes after-sale claims from application through listing and detail to audit or cancellation.
 * onAfterSale finds the claim and passes it to a step; only adds a test of the caller's side and
 * of the open status, so audit and cancellation can't act on a claim already settled. Steps refuse
 * by returning a plain text. The outcome is written onto the claim held in world.afterSales, where
 * the list and the detail read it.
 */
import { cutPage, ok, timeText, type Area, type World } from '../../practice'
import {
  afterSaleRow,
  afterSaleStates,
  applyForAfterSale,
  canAudit,
  claimRows,
  passAfterSale,
  type AfterSale,
} from '../../sales/afterSales'
import { answer, fits, isFound, type Fields } from '../../sales/answer'
import { isManagerId, partyIdOf } from '../../sales/dealers'
import { applicationOf } from '../../sales/orderReplies'
import { onOrder } from '../../sales/orders'
import { noDealer } from '../../sales/placing'

type Step = (afterSale: AfterSale, fields: Fields, world: World) => unknown

const onAfterSale = (step: Step) =>
  answer((fields, world) => {
    const afterSale = world.afterSales.get(fields.sfaAfterSaleOrderId)
    return afterSale ? step(afterSale, fields, world) : '售后单不存在'
  })

/** A step of the applicant ("-1") or the other party ("1") while the audit is open. */
const only = (side: '-1' | '1', step: Step) =>
  onAfterSale((afterSale, fields, world) => {
    // The side is tested before the status, so a dealer with no part in the claim isn't told
    // whether it is settled.
    if (canAudit(world, afterSale, partyIdOf(world, fields.dealerId)) !== side) return '无权操作该售后单'
    return afterSale.status === afterSaleStates.open ? step(afterSale, fields, world) : '售后单已处理，请刷新后查看'
  })

const apply = onOrder((order, fields, world) => {
  const made = applyForAfterSale(world, order, fields)
  // applyForAfterSale gives either a refusal as text or the new claim, and the type tells them
  // apart.
  if (typeof made === 'string') return made
  return ok({
    sfaAfterSaleOrderId: made.id,
    sfaAfterSaleOrderNo: made.no,
    orderId: made.orderId,
    addTime: made.addTime,
  })
})

const list = answer((fields, world) => {
  const askerId = partyIdOf(world, fields.dealerId)
  // A known dealer sees the claims it has a part in. Without one, a valid manager id is required,
  // and the manager then sees the claims of all dealers.
  if (!askerId && !isManagerId(world, fields.ywjlId)) return noDealer
  // Newest first, with equal times settled by id as a number: compared as text, 9 would outrank
  // 10.
  const rows = [...world.afterSales.values()]
    .sort((one, other) => other.addTime.localeCompare(one.addTime) || Number(other.id) - Number(one.id))
    .flatMap(afterSale => {
      const row = afterSaleRow(world, afterSale, askerId)
      const goods = claimRows(world, afterSale).map(claim => claim.goodsName)
      const texts = [row.sfaAfterSaleOrderNo, row.orderNo, row.custName, row.supperName, ...goods]
      const isOwn = !askerId || row.canAudit !== '0'
      // Returning one row or none lets flatMap filter and convert in one pass, since the filter
      // needs the finished row.
      return isOwn && fits(fields.status, row.status) && isFound(fields.searchKey, texts) ? [row] : []
    })
  return ok(cutPage(rows, fields), { total: rows.length })
})

const audit = only('1', (afterSale, { status, refuseReason }, world) => {
  // '1' passes the claim and '-1' rejects it; another value is refused and leaves the claim as it
  // was.
  if (status === '1') return passAfterSale(world, afterSale)
  if (status !== '-1') return '审核结果不正确'
  Object.assign(afterSale, { status: afterSaleStates.rejected, auditTime: timeText(), refuseReason })
})

export default {
  title: '新电池订单',
  after: ['sales/records'],
  endpoints: {
    'sfa order/afterSale': onOrder((order, _fields, world) => ok(applicationOf(world, order))),
    'sfa order/addAfterSale': apply,
    'sfa order/afterSaleOrderList': list,
    'sfa order/afterSaleOrderGoodsDetail': onAfterSale((afterSale, { dealerId }, world) =>
      ok({
        orderInfo: afterSaleRow(world, afterSale, partyIdOf(world, dealerId)),
        goodsList: claimRows(world, afterSale),
      }),
    ),
    'sfa order/afterSaleOrderAudit': audit,
    'sfa order/afterSaleCancel': only('-1', afterSale => {
      Object.assign(afterSale, { status: afterSaleStates.cancelled, cancelTime: timeText() })
    }),
  },
} satisfies Area
