/*
 * Carries an application for repairing faulty batteries from draft through test and review to
 * rating. `orderStatus` steers it: 0 is a draft, 1 waits for the test, 2 for the review, 3 is
 * finished, and 4 is a failed application that may be edited again. `apply` writes orders into
 * `world.repairOrders`; the later steps run through `onOrder`, which finds the order and turns a
 * step's result into a reply. Each step that changes an order first checks its status, so the
 * calls only work in that sequence.
 */
import type { RepairListMode, RepairOrderLine } from '@/qualityBattery/repairs/records'
import { listField } from '../../oldBatteries/fields'
import {
  cutPage,
  noBody,
  ok,
  okBody,
  timeText,
  type Area,
  type Extension,
  type Handler,
  type World,
} from '../../practice'
import {
  addRepairSamples,
  nextOrderNo,
  productOf,
  repairReply,
  sampleCode,
  sampleRepairs,
  type StoredRepair,
} from '../../repairs/orders'
import { isFound, partsOf, type Fields } from '../../sales/answer'
import { skus } from '../../sales/goods'
import { idsOf } from '../../users'

/**
 * Carries code 0 whatever the text says. `apply` also uses it for reasons not to save, whereas
 * steps under `onOrder` refuse with code -1.
 */
const told = (msg: string) => ok({ code: 0, msg, body: null })

/** A step gives its reply, a text to refuse with, or nothing when it is done. */
const onOrder =
  (step: (order: StoredRepair, fields: Fields, world: World) => unknown): Handler =>
  ({ fields }, world) => {
    // Steps can rely on an existing order, since an unknown number is refused before they run.
    const order = world.repairOrders.get(fields.orderNo)
    if (!order) return noBody('申请单不存在', -1)
    const result = step(order, fields, world)
    // Any text a step returns counts as a refusal, so a success message must be wrapped in `told`.
    // A step that returns nothing, like `remove`, gets the standard success reply.
    return typeof result === 'string' ? noBody(result, -1) : (result ?? told('操作成功'))
  }

/**
 * `apply` and `merge` both read the lines here, and both must cope with `undefined`.
 */
const linesIn = ({ orderGoodsJson }: Fields) =>
  listField<RepairOrderLine>(orderGoodsJson) as RepairOrderLine[] | undefined

/** A shop without a superior has nobody to repair its batteries. */
const repairers: Handler = ({ fields }, { users }) => {
  const shop = users.get(fields.zdsUserId)?.record
  if (!shop) return noBody('用户不存在')
  // The value 3 marks a shop that has no superior yet, which is refused with a text of its own.
  if (Number(shop.isJh) === 3) return noBody('您还没有上级服务商，请先维护上级服务商后再报修', -1)
  // A superior who is not among the users gives an empty list, not a refusal.
  const provider = users.get(String(shop.userPid))?.record
  return okBody({ list: provider ? [{ userId: provider.userId, userRecordName: provider.userRecordName }] : [] })
}

/** Saves the application; `submitted` moves it on. */
const apply =
  (submitted: boolean): Handler =>
  ({ fields }, world) => {
    // The raw text of the lines is taken out so that it is not stored with the order; the parsed
    // lines go into `goodsList`. Everything else that was sent is kept through `entered`.
    const { orderNo, orderGoodsJson: _lines, ...entered } = fields
    const lines = linesIn(fields)
    const former = world.repairOrders.get(orderNo)
    // No number means a new application. A number that is not stored is refused, so callers cannot
    // choose their own.
    if (orderNo && !former) return noBody('申请单不存在')
    // Only a draft or a failed application may be changed, the same two states in which `remove`
    // allows deletion.
    if (former && ![0, 4].includes(Number(former.orderStatus))) return told('该申请单已提交，不能修改')
    if (!lines?.length) return told('请录入次电')
    if (!fields.orderAddress) return told('退货地址不能为空')
    if (!fields.orderCheckSupplierId) return told('没有可检测的服务商')
    // All bar codes are checked before anything is stored. The `!` on the second lookup below
    // relies on this, and on both places trimming the code alike.
    const unknown = lines.find(line => !productOf(world, String(line.goodsBarCode).trim()))
    if (unknown) return told(`电池${unknown.goodsBarCode}匹配不到产品`)
    const number = orderNo || nextOrderNo(world)
    // A shop's application goes to the provider's test first. One entered by anybody else skips
    // the test and goes straight to review.
    const next = entered.orderCreateUserType === 'ZDS' ? 1 : 2
    // The order of the spreads matters: defaults first, then the stored order, then what was sent,
    // and last the values fixed here. So remarks and ratings survive an edit, and a status or
    // creation time sent by the caller has no effect. Saving a failed order without submitting
    // leaves it at 4; submitting a shop's order sets 1.
    world.repairOrders.set(number, {
      isRecovery: '',
      orderAppraiseList: [],
      orderAuditRemark: '',
      ...former,
      ...entered,
      orderNo: number,
      orderStatus: submitted ? next : (former?.orderStatus ?? 0),
      orderCreateTime: submitted ? timeText() : (former?.orderCreateTime ?? ''),
      goodsList: lines.map(line => {
        // These three values come from the product found now and replace whatever the sent line
        // held.
        const { ckCustomer, ckTime, scZBK } = productOf(world, String(line.goodsBarCode).trim())!
        return { ...line, orderNo: number, ckCustomer, ckTime, scZBK }
      }),
    })
    return told(submitted ? '提交成功' : '保存成功')
  }

/**
 * An empty filter lets everything through. A missing id counts as '', so it fails any filter that
 * is set.
 */
const isOf = (wanted: string | undefined, id: unknown) => !wanted || wanted === String(id ?? '')

const list: Handler = ({ fields }, world) => {
  // State '5' gathers drafts and failed orders, '7' or no state shows all, and any other value
  // must equal the status.
  const { orderStatus: state, orderAuditServerId: engineer } = fields
  const rows = [...world.repairOrders.values()]
    .reverse()
    .filter(
      order =>
        isFound(fields.orderNo, [order.orderNo, order.orderCheckSupplierName]) &&
        isOf(fields.orderCreateUserId, order.orderCreateUserId) &&
        isOf(fields.orderZdsUserId, order.orderZdsUserId) &&
        isOf(fields.orderCheckSupplierId, order.orderCheckSupplierId) &&
        isOf(engineer, order.orderAuditServerId) &&
        (state === '5'
          ? [0, 4].includes(Number(order.orderStatus))
          : state === '7' || !state || state === String(order.orderStatus)),
    )
    .map(repairReply)
  return okBody({ list: cutPage(rows, fields), total: rows.length })
}

const waiting: Handler = ({ fields }, world) => {
  // Not reversed as in `list`, so the application entered first is first in line. One that is
  // submitted again keeps its place, because setting an existing Map key does not move it.
  const rows = [...world.repairOrders.values()]
    .filter(
      order =>
        Number(order.orderStatus) === 2 && isFound(fields.orderNo, [order.orderNo, order.orderCheckSupplierName]),
    )
    .map(repairReply)
  return okBody({ list: cutPage(rows, fields), total: rows.length })
}

const withdraw = onOrder((order, { userId }) => {
  if (userId !== String(order.orderCreateUserId)) return '只能撤回自己的申请单'
  // The state that `apply` gives on submission. A shop's order that the provider has already
  // passed on stands at 2 and can no longer be withdrawn.
  const state = order.orderCreateUserType === 'ZDS' ? 1 : 2
  if (Number(order.orderStatus) !== state) return '该申请单已处理，不能撤回'
  // As a draft it can be edited, submitted again or deleted.
  order.orderStatus = 0
  return told('撤回成功')
})

const remove = onOrder((order, { userId }, world) => {
  if (userId !== String(order.orderCreateUserId)) return '只能删除自己的申请单'
  if (![0, 4].includes(Number(order.orderStatus))) return '该申请单已提交，不能删除'
  world.repairOrders.delete(order.orderNo)
})

/**
 * What each line must hold before a test can be submitted.
 */
const tested = ['goodsVoltage2', 'goodsConductance2', 'checkResult', 'hasChange'] as const

/** Takes over the values of the lines that were sent. */
function merge(order: StoredRepair, fields: Fields) {
  // Lines are matched by bar code. Stored lines that were not sent stay as they are, sent lines
  // with an unknown code are ignored, and of two with the same code the last wins. With no
  // readable lines the map is empty and nothing changes.
  const sent = new Map(linesIn(fields)?.map(line => [line.goodsBarCode, line]))
  order.goodsList = order.goodsList.map(line => ({ ...line, ...sent.get(line.goodsBarCode) }))
}

const test = (submitted: boolean) =>
  onOrder((order, fields) => {
    if (Number(order.orderStatus) !== 1) return '该申请单不在待检测状态'
    if (fields.orderCheckSupplierId !== String(order.orderCheckSupplierId)) return '只能检测分配给自己的申请单'
    // Merged before the check for completeness, so that values saved earlier count together with
    // those sent now.
    merge(order, fields)
    if (!submitted) return told('保存成功')
    // Missing means null, undefined or ''; a measured 0 counts as filled in.
    if (order.goodsList.some(line => tested.some(name => line[name] == null || line[name] === '')))
      return '电池信息未填写完整'
    Object.assign(order, { orderStatus: 2, orderCheckTime: timeText() })
    return told('提交成功')
  })

const audit = onOrder((order, fields) => {
  const { orderStatus, orderAuditServerId, orderAuditServerName, orderAuditRemark, isRecovery } = fields
  if (Number(order.orderStatus) !== 2) return '该申请单不在待审核状态'
  // A shop's order that fails goes back to 1, to be tested again by the provider. Others had no
  // test to repeat, so they go to 4, where the applicant can edit and resubmit them.
  const failed = order.orderCreateUserType === 'ZDS' ? '1' : '4'
  if (orderStatus !== '3' && orderStatus !== failed) return '审核状态不正确'
  if (orderStatus !== '3' && !orderAuditRemark) return '请输入审核不通过原因'
  // The reviewer may correct measured values together with the verdict.
  merge(order, fields)
  Object.assign(order, {
    orderStatus: Number(orderStatus),
    orderAuditServerId,
    orderAuditServerName,
    orderAuditRemark,
    isRecovery,
    orderAuditTime: timeText(),
  })
  return told('审核成功')
})

const points = {
  FWS: [
    ['11', '检测速度'],
    ['12', '服务态度'],
    ['13', '专业程度'],
  ],
  FWGCS: [
    ['21', '审核时效'],
    ['22', '沟通态度'],
  ],
}
/**
 * A user type without points gives an empty list.
 */
const pointsOf = (userType: string) =>
  (points[userType as keyof typeof points] ?? []).map(([typeId, typeName]) => ({ typeId, typeName }))

const rate = onOrder((order, { userType, appraiseStars, appraiseTypeIds, appraiseContent, appraiseAttachment }) => {
  if (Number(order.orderStatus) !== 3) return '申请单尚未完成'
  const rated = order.orderAppraiseList
  // One rating for each user type; a second is refused, not added.
  if (rated.some(row => row.userType === userType)) return '您已评价过该申请单'
  const stars = partsOf(appraiseStars)
  // Points and stars belong together by position: ids 11 and 13 with stars 5 and 4 give 5 for the
  // first and 4 for the second. The text and attachment are repeated on every row.
  const rows = partsOf(appraiseTypeIds).map((typeId, at) => ({
    ...pointsOf(userType).find(point => point.typeId === typeId)!,
    appraiseStar: stars[at],
    appraiseContent,
    appraiseAttachment,
    userType,
  }))
  order.orderAppraiseList = [...rated, ...rows]
  return told('保存成功')
})

/** A reopened order knows its shop by the id of the recycling backend alone. */
const anyShopId: Extension = (request, { users }, next) => {
  // An id that is no key among the users passes through unchanged. Otherwise `dealerId` becomes
  // that user's sales id, and `userId`, if sent, gets the same one. The request is copied, so the
  // original keeps its fields.
  const { dealerId, userId } = request.fields
  if (!users.has(dealerId)) return next()
  const known = idsOf(dealerId).sales
  return next({ ...request, fields: { ...request.fields, dealerId: known, ...(userId && { userId: known }) } })
}

const pages = '/qualityBattery/pages'
/** The page of a sample order's first battery. */
function battery(mode: RepairListMode, sample: keyof typeof sampleRepairs, sku: string) {
  const orderNo = sampleRepairs[sample]
  return `${pages}/batteryDetail?orderNo=${orderNo}&goodsBarCode=${sampleCode(orderNo, sku)}&type=${mode}`
}

export default {
  title: '次电报修',
  after: ['sales/records'],
  start: addRepairSamples,
  nested: ['sfa repairOrder/'],
  endpoints: {
    'sfa repairOrder/getFWSList': repairers,
    'sfa repairOrder/getOrderInfo': onOrder(order => okBody(repairReply(order))),
    'sfa repairOrder/saveOrderInfo': apply(false),
    'sfa repairOrder/submitOrderInfo': apply(true),
    'sfa repairOrder/getOrderList': list,
    'sfa repairOrder/fwGcsGetUnAuditOrderList': waiting,
    'sfa repairOrder/withDrawOrder': withdraw,
    'sfa repairOrder/deleteOrderInfo': remove,
    'sfa repairOrder/getGoodsInfoByBarcode': ({ fields }, world) => {
      // Gives the product by the same lookup that `apply` uses when it saves the lines.
      const product = productOf(world, fields.barcode)
      return product ? okBody(product) : noBody('该条码匹配不到产品', -1)
    },
    'sfa repairOrder/editOrderGoods': test(false),
    'sfa repairOrder/checkOrderGoods': test(true),
    'sfa repairOrder/auditOrderInfo': audit,
    'sfa repairOrder/getAppraiseTypeList': ({ fields }) => okBody({ list: pointsOf(fields.userType) }),
    'sfa repairOrder/saveOrderAppraiseResult': rate,
  },
  extends: {
    'sfa sfaDealer/querySfaDealer': anyShopId,
    'sfa sfaDealer/queryAddressList': anyShopId,
    'sfa sfaDealer/addSfaDealerDeliver': anyShopId,
  },
  links: [
    { text: '次电报修', as: 'shop', page: `${pages}/batteryRepairs` },
    { text: '次电报修（服务商）', as: 'provider', page: `${pages}/batteryRepairs` },
    { text: '代客报修', as: 'provider', page: `${pages}/batteryRepairs?type=replace` },
    { text: '次电报修：草稿', as: 'shop', page: `${pages}/batteryRepairs?orderNo=${sampleRepairs.draft}&type=replace` },
    { text: '次电报修：审核不通过', as: 'provider', page: `${pages}/batteryRepairs?orderNo=${sampleRepairs.failed}` },
    { text: '次电录入', as: 'shop', page: `${pages}/batteryEntrying?type=update` },
    { text: '我的订单（终端商）', as: 'shop', page: `${pages}/myOrder?type=myOrder` },
    { text: '我的订单（服务商）', as: 'provider', page: `${pages}/myOrder?type=myOrder` },
    { text: '次电检测', as: 'provider', page: `${pages}/myOrder?type=orderTest` },
    { text: '质量电池审核', as: 'engineer', page: `${pages}/myOrder?type=orderAudit` },
    {
      text: '申请单：待检测',
      as: 'provider',
      page: `${pages}/orderDetail?type=orderTest&orderNo=${sampleRepairs.toTest}`,
    },
    {
      text: '申请单：待审核',
      as: 'engineer',
      page: `${pages}/orderDetail?type=orderAudit&orderNo=${sampleRepairs.toAudit}`,
    },
    { text: '申请单：已完成', as: 'shop', page: `${pages}/orderDetail?type=myOrder&orderNo=${sampleRepairs.finished}` },
    {
      text: '申请单：退回复测',
      as: 'provider',
      page: `${pages}/orderDetail?type=orderTest&orderNo=${sampleRepairs.sentBack}`,
    },
    {
      text: '申请单：已评价',
      as: 'provider',
      page: `${pages}/orderDetail?type=myOrder&orderNo=${sampleRepairs.ownFinished}`,
    },
    { text: '电池检测', as: 'provider', page: battery('orderTest', 'toTest', skus.agm60) },
    { text: '电池检测：复核', as: 'engineer', page: battery('orderAudit', 'toAudit', skus.agm60) },
    { text: '电池检测：结果', as: 'shop', page: battery('myOrder', 'finished', skus.agm80) },
    { text: '发表评价', as: 'shop', page: `${pages}/publishComments?orderNo=${sampleRepairs.finished}` },
  ],
} satisfies Area
