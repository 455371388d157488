/*
 * Plays the backend for matching orders, in which a dealer delivers new parts, records the old
 * ones and submits both for review. Orders at 910 and 915 are open and can be saved any number of
 * times; submitting moves them to 920, and the review returns them to 915. `world.matchingOrders`
 * keeps each order together with its delivered and old parts, which a save replaces as a whole.
 * The barcode look-up of the repair pages is extended here, so that part codes are understood
 * there too.
 */
import type { NewPart, OldPart } from '@/afterSale/orders/records'
import {
  addMatchingSamples,
  partCodes,
  partGoodsOf,
  partId,
  sampleMatching,
  type StoredMatching,
} from '../../afterSale/orders'
import { labelAddress } from '../../cloud/goods'
import { listField } from '../../oldBatteries/fields'
import {
  cutPage,
  no,
  ok,
  PracticeFile,
  timeText,
  type Area,
  type Extension,
  type Handler,
  type Link,
  type World,
} from '../../practice'
import { answer, isFound, type Fields } from '../../sales/answer'
import { allGoods, codeOf, goodsOfCode } from '../../sales/goods'

const statusNames: Record<string, string> = {
  910: '待配送',
  915: '审核不通过',
  920: '已配送',
  930: '已审核',
  940: '已结算',
  950: '已关闭',
}

/** A dealer is named by its id or by the phone number of its record. */
const ownerOf = ({ users }: World, { dealerId, userPhone }: Fields) =>
  dealerId ||
  String([...users.values()].find(({ record }) => record.userContactPhone === userPhone)?.record.saleDealerId ?? '')

const list: Handler = ({ fields }, world) => {
  const open = ['910', '915']
  const rows = [...world.matchingOrders.values()]
    .filter(({ dealerId, order }) => {
      // There are two tabs: '910' shows the open orders and any other value shows the rest. An
      // order at 915 gives true === true for tab '910'; one at 930 gives false === false for tab
      // '920'.
      const inTab = open.includes(order.orderStatus) === (fields.tabStatus === '910')
      return dealerId === ownerOf(world, fields) && inTab && isFound(fields.orderNo, [order.orderNo])
    })
    .map(({ order }) => ({ ...order, orderStatusName: statusNames[order.orderStatus] }))
  // The total counts all rows found, before the page is cut.
  return ok(cutPage(rows, fields), { total: rows.length })
}

/**
 * Wraps a step that needs a stored order: it looks the order up by `orderId` and refuses an
 * unknown one, so the steps can rely on having it.
 */
const onOrder = (step: (found: StoredMatching, fields: Fields, world: World) => unknown) =>
  answer((fields, world) => {
    const found = world.matchingOrders.get(fields.orderId)
    return found ? step(found, fields, world) : '订单不存在'
  })

/**
 * Saves a draft or, with `submitStatus` '1', submits the order. All refusals stand before the
 * first change, so a refused request leaves the order as it was.
 */
const submit = onOrder((found, fields, world) => {
  const { order, dealerId } = found
  const { submitStatus } = fields
  if (fields.dealerId !== dealerId) return '该订单不属于当前经销商'
  if (!['910', '915'].includes(order.orderStatus)) return '该订单已提交，不能修改'
  // The page must send the time it was given with the order. If the order was saved or reviewed
  // since, the times differ, and the older page can't overwrite the newer state.
  if (fields.updateTime !== order.updateTime) return '订单已更新，请返回重新打开'
  // A missing list counts as empty and so clears the parts stored before.
  const delivered = listField<NewPart>(fields.deliveryGoodsList) ?? []
  const old = listField<OldPart>(fields.oldGoodsList) ?? []
  // A draft may be saved without the receipt.
  if (submitStatus === '1' && !fields.fileId) return '请上传收条总表'
  // `arrIndex` is not stored; its presence marks a part as entered by hand. It is compared with
  // undefined because the first index, 0, must count as well. The ids come after `...row` and so
  // replace any that were sent: parts get new ids with each save.
  found.delivered = delivered.map(({ arrIndex, ...row }) => ({
    ...row,
    newGoodsId: partId(world),
    detailId: partId(world),
    orderId: order.orderId,
    goodsCount: 1,
    ...(arrIndex !== undefined && { manualEntry: 1 }),
  }))
  // As with the claims, the upload's `fileId` is kept as `oldFileId`.
  found.old = old.map(({ fileId, ...row }) => ({
    ...row,
    oldFileId: fileId,
    oldGoodsId: partId(world),
    orderId: order.orderId,
  }))
  // Status and remarks change on submission alone. A returned order saved as a draft therefore
  // stays at 915 and keeps the reviewers' remarks in view.
  Object.assign(order, {
    realTime: fields.realTime,
    remark: fields.remark,
    fileId: fields.fileId,
    submitStatus,
    // Two saves within a second differ too.
    updateTime: `${timeText()}.${partId(world)}`,
    ...(submitStatus === '1' && { orderStatus: '920', engineerRemark: '', custServiceRemark: '' }),
  })
})

/** The reviewers return every submitted order. */
const review: Handler = (_request, world) => {
  // The new `updateTime` matters: a page opened before the review still holds the old one and is
  // refused by `submit` until it is opened again.
  for (const { order } of world.matchingOrders.values())
    if (order.orderStatus === '920')
      Object.assign(order, {
        orderStatus: '915',
        engineerRemark: '旧件照片看不清读数，请重新拍摄',
        custServiceRemark: '收条总表缺少服务站盖章',
        updateTime: `${timeText()}.${partId(world)}`,
      })
  return new PracticeFile(null, 'text/plain', { location: '/practice' }, 302)
}

/**
 * Part codes are tried first, then the codes of the sales goods; undefined means that neither
 * knows the code.
 */
const goodsBehind = (code: string) => partGoodsOf(code) ?? goodsOfCode(code)

/** The look-up of the repair pages, with what the after-sales pages read as well. */
const lookUp: Extension = async (request, _world, next) => {
  const { barcode } = request.fields
  // Refused before any look-up, so the owner of the endpoint is not asked about this code.
  if (barcode === partCodes.barred) return no('该电池属于周转件，不可提报')
  const goods = goodsBehind(barcode)
  // Codes unknown here go on unchanged, and the owner's reply stands as it is.
  if (!goods) return next()
  // The owner is asked with a code it can read: a part code is swapped for a sales code of the
  // same `sku`, while a sales code is passed as it came. The request is copied, not changed.
  const reply = await next<{ data: { body: object } }>({
    ...request,
    fields: { ...request.fields, barcode: partGoodsOf(barcode) ? codeOf(goods.sku, 1) : barcode },
  })
  // Adds to the body of the owner's reply in place, and replaces fields of the same name.
  Object.assign(reply.data.body, {
    fgk_gs_type: goods.model,
    goods_model: goods.model,
    goods_brand: goods.brand,
    goods_series: goods.series,
    goods_structure: '卷绕式',
    goods_use_field: '汽车起动',
  })
  return reply
}

/** The badge of the role home: what is still to deliver. */
const openOrders: Handler = ({ fields }, world) =>
  ok(
    [...world.matchingOrders.values()].filter(
      ({ dealerId, order }) => dealerId === fields.dealerId && ['910', '915'].includes(order.orderStatus),
    ).length,
  )

const pages = '/afterSale/pages/afterSaleList'
const link = (text: string, page: string): Link => ({ text, as: 'provider', page: `${pages}/${page}` })
const ids = sampleMatching

export default {
  title: '配套售后',
  after: ['sales/records', 'repairs/orders'],
  start: addMatchingSamples,
  endpoints: {
    'oem myCompanyConnect/queryQualityOrderMapByDealerId': list,
    'oem myCompanyConnect/queryQualityOrderInfoAndDetail': onOrder(({ order, lines, delivered, old }) =>
      ok({ qualityOrderMap: order, newDetailList: lines, deliveryGoodsList: delivered, orderOldGoodsMapList: old }),
    ),
    'oem myCompanyConnect/submitQualityOrderMap': submit,
    'oem myCompanyConnect/queryQualityOrderNum': openOrders,
    'oem myCompanyConnect/queryQualityOrderOldGoodsMapByOrderId': onOrder(({ old }) => ok(old)),
    'oem myCompanyConnect/getLackOldCountByMap': () => ok(4),
    'oem myCompanyConnect/queryGoodsByBarcode': ({ fields }) => {
      // Here the barred code is a successful reply with a message and no goods, unlike the refusal
      // in `lookUp`. A code that is merely unknown also has a null body, but an empty message.
      if (fields.barcode === partCodes.barred) return ok({ msg: '该条码属于周转件', goods: { body: null } })
      const goods = goodsBehind(fields.barcode)
      return ok({ msg: '', goods: { body: goods ? { goods_sku: goods.sku } : null } })
    },
    'oem qualityProductType/list': () =>
      ok([...new Set(allGoods.map(goods => goods.model).filter(Boolean))].map(productType => ({ productType }))),
    'practice aftersale-review': review,
  },
  extends: {
    'sfa repairOrder/getGoodsInfoByBarcode': lookUp,
  },
  codes: [
    ['启停电池 AGM60', partCodes.one],
    ['启停电池 AGM80', partCodes.other],
    ['商用车电池', partCodes.truck],
    ['查不到的电池', partCodes.unknown],
    ['周转件，不可提报', partCodes.barred],
  ].map(([text, code]) => ({ text, code: labelAddress(code) })),
  links: [
    { text: '审核员退回所有已配送的配套订单', href: '/practice/aftersale-review' },
    link('配套订单', 'index'),
    link('小循环：新订单', `orderDetailsXXH?orderId=${ids.smallNew}`),
    link('小循环：已保存', `orderDetailsXXH?orderId=${ids.smallDraft}`),
    link('小循环：审核不通过', `orderDetailsXXH?orderId=${ids.smallReturned}`),
    link('小循环：已审核', `orderDetailsXXH?orderId=${ids.smallDone}`),
    link('小循环：新件录入', 'newEnteringXXH?orderStatus=910'),
    link('小循环：旧件录入', 'oldEnteringXXH?orderStatus=910'),
    link('周转件：新订单', `orderDetailsZZJ?orderId=${ids.turnNew}`),
    link('周转件：已保存', `orderDetailsZZJ?orderId=${ids.turnDraft}`),
    link('周转件：审核不通过', `orderDetailsZZJ?orderId=${ids.turnReturned}`),
    link('周转件：已审核', `orderDetailsZZJ?orderId=${ids.turnDone}`),
    link('周转件：新件录入', 'newEnteringZZJ?zzStatus=072'),
    link('周转件：手工录入', 'artificial?arrIndex=0&servicerPrice=60'),
    link('周转件：旧件录入', 'oldEnteringZZJ'),
    link('周转件：旧件详情', `oldEnteringZZJ?look=true&orderId=${ids.turnReturned}`),
  ],
} satisfies Area
