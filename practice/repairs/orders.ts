/*
 * Keeps the repair orders of a practice world and fills it with one sample order for each name in
 * `sampleRepairs`. A battery's code leads through `productOf` to its model, capacity and weight,
 * which `addRepairSamples` copies into the order's lines as text. Totals are worked out by
 * `repairReply` when an order is read, so a change to `goodsList` needs no second update.
 * `addRepairSamples` creates the map that `nextOrderNo` reads, and it needs the three user
 * accounts to exist before it runs.
 */
import type { RepairAppraisal, RepairOrder, RepairOrderLine } from '@/qualityBattery/repairs/records'
import { daysAgo, type World } from '../practice'
import { codeOf, goodsOfCode, skus, specOf } from '../sales/goods'
import { userByAccount } from '../users'

export interface StoredRepair extends RepairOrder {
  goodsList: RepairOrderLine[]
  orderAppraiseList: RepairAppraisal[]
}

declare module '../practice' {
  interface World {
    /** Repair orders by their number, the newest last. */
    repairOrders: Map<string, StoredRepair>
  }
}

/** What the backend knows of a battery by its code. */
export function productOf({ newBatteries, cardBatteries }: World, code: string) {
  const goods = goodsOfCode(code)
  if (!goods) return undefined
  // The time of the last entry in the battery's trail; a battery without a trail gets the fixed
  // time below.
  const shipped = newBatteries.get(code)?.trail.at(-1)?.operateTime
  // Capacity and weight follow from the ampere-hours: 60 Ah gives 60 × 12 / 1000 = "0.72" and 60 ×
  // 0.27 = "16.2". Goods without `ah` give "0.00" and "0.0".
  return {
    goods_sku: goods.sku,
    goods_model_brand: `${specOf(goods)}/${goods.series}/${goods.brand}`,
    goods_kvah: (((goods.ah ?? 0) * 12) / 1000).toFixed(2),
    goods_weight: ((goods.ah ?? 0) * 0.27).toFixed(1),
    ckCustomer: '湖北楚天新能源蓄电池销售服务集团有限公司',
    ckTime: shipped ?? '2026-03-12 09:30:00',
    scZBK: cardBatteries?.get(code)?.card ? '是' : '否',
  }
}

/**
 * Line values may be text, and an empty or non-numeric one counts as 0: "16.2" and "" with one
 * decimal give "16.2".
 */
const total = (lines: RepairOrderLine[], valueOf: (line: RepairOrderLine) => unknown, decimals: number) =>
  lines.reduce((sum, line) => sum + (Number(valueOf(line)) || 0), 0).toFixed(decimals)

/** An order as the replies carry it: counts and totals come from its batteries. */
export const repairReply = (order: StoredRepair): RepairOrder => ({
  ...order,
  orderGoodsCount: order.goodsList.length,
  orderCancelCount: order.goodsList.filter(line => String(line.hasChange) === '1').length,
  orderTotalWeight: total(order.goodsList, line => line.goodsWeight, 1),
  orderTotalKVAH: total(order.goodsList, line => line.goodsKvah, 2),
})

export function nextOrderNo({ repairOrders }: World) {
  // Takes the highest number, not the size of the map, so a gap left by a removed order does no
  // harm.
  const last = Math.max(0, ...[...repairOrders.keys()].map(key => Number(key.slice(2))))
  // Numbers handed out here start above 26120000, clear of the samples: with nothing but those,
  // the next one is CD26120001.
  return `CD${Math.max(26120000, last) + 1}`
}

/**
 * The last two digits go into the battery codes: `sampleCode` gives the lines of CD26110003 the
 * serials 8030, 8031 and so on. They must differ between orders, and an order has room for ten
 * lines before it runs into the next one's serials.
 */
export const sampleRepairs = {
  draft: 'CD26110001',
  toTest: 'CD26110002',
  toAudit: 'CD26110003',
  finished: 'CD26110004',
  failed: 'CD26110005',
  sentBack: 'CD26110006',
  onBehalf: 'CD26110007',
  ownToAudit: 'CD26110008',
  ownFinished: 'CD26110009',
}

/** The code of a sample order's battery, by its SKU and its place in the order. */
export const sampleCode = (orderNo: string, sku: string, at = 0) =>
  codeOf(sku, 8000 + Number(orderNo.slice(-2)) * 10 + at)

/** Orders in every state, of the shop and of its provider. */
export function addRepairSamples(world: World) {
  // A world that has its orders already keeps them, with whatever was changed in them.
  if (world.repairOrders) return
  world.repairOrders = new Map()
  const [shop, provider, engineer] = ['shop', 'provider', 'engineer'].map(name => userByAccount(world, name)!.record)

  function line(orderNo: string, sku: string, at: number, more: Partial<RepairOrderLine> = {}): RepairOrderLine {
    const goodsBarCode = sampleCode(orderNo, sku, at)
    // Holds as long as each sample SKU yields a code that `goodsOfCode` recognises.
    const product = productOf(world, goodsBarCode)!
    return {
      orderNo,
      goodsBarCode,
      goodsSku: product.goods_sku,
      goodsModelBrand: product.goods_model_brand,
      goodsKvah: product.goods_kvah,
      goodsWeight: product.goods_weight,
      goodsCount: 1,
      cancelCount: 1,
      goodsVoltage: '10.8',
      goodsConductance: '320',
      goodsVoltage2: '',
      goodsConductance2: '',
      checkResult: '',
      hasChange: '',
      goodAttachment1: '9141',
      goodAttachment2: '9142',
      goodAttachment3: '',
      goodAttachment4: '',
      goodAttachment5: '',
      ckCustomer: product.ckCustomer,
      ckTime: product.ckTime,
      scZBK: product.scZBK,
      ...more,
    }
  }
  // What a line carries once the battery was tested; spread last in `line`, it replaces the blank
  // second readings and result.
  const tested: Partial<RepairOrderLine> = {
    goodsVoltage2: '10.6',
    goodsConductance2: '298',
    checkResult: '更换电池',
    hasChange: 1,
    goodAttachment3: '落差 2.1V',
    goodAttachment4: '静置两小时后复测',
    goodAttachment5: '9142',
  }
  const fine: Partial<RepairOrderLine> = { ...tested, goodsVoltage2: '12.7', checkResult: '电池良好', hasChange: 0 }

  type Creator = typeof shop
  function add(
    name: keyof typeof sampleRepairs,
    creator: Creator,
    orderStatus: number,
    days: number,
    lines: [sku: string, more?: Partial<RepairOrderLine>][],
    more: Partial<StoredRepair> = {},
  ) {
    const orderNo = sampleRepairs[name]
    // Compares the objects themselves, so `add` must be given the very `shop` record taken out
    // above, not a copy.
    const ofShop = creator === shop
    // Moves forward from the creation time: with `days` 4, `at(0.4)` is 3.6 days ago. In the
    // `goodsList` callback below, `at` is the line's index instead.
    const at = (later: number) => daysAgo(days - later)
    // The times depend on the state: a draft (0) has none, states above 1 have a check time if the
    // shop created the order, and states above 2 have an audit time. `more` comes last and may
    // replace any of these fields.
    world.repairOrders.set(orderNo, {
      orderNo,
      orderStatus,
      orderType: 1,
      orderCreateUserId: creator.userId,
      orderCreateUserName: creator.userContactName,
      orderCreateUserType: creator.userType,
      orderZdsUserId: ofShop ? shop.userId : '',
      orderZdsUserName: ofShop ? shop.userContactName : '',
      orderCheckSupplierId: provider.userId,
      orderCheckSupplierName: ofShop ? provider.userRecordName : provider.userContactName,
      orderAuditServerId: '',
      orderAuditServerName: '',
      orderAddress: creator.userAddress,
      orderAreaId: String(creator.userAreaId),
      orderCreateRemark: '',
      orderAuditRemark: '',
      isRecovery: '',
      orderCreateTime: orderStatus ? at(0) : '',
      orderCheckTime: orderStatus > 1 && ofShop ? at(0.2) : '',
      orderAuditTime: orderStatus > 2 ? at(0.4) : '',
      goodsList: lines.map(([sku, values], at) => line(orderNo, sku, at, values)),
      orderAppraiseList: [],
      ...more,
    })
  }
  const audited = { orderAuditServerId: engineer.userId, orderAuditServerName: engineer.userContactName }
  const { agm60, agm80, efb, plain60, lithium } = skus

  add('draft', shop, 0, 1, [[efb]], { orderCreateRemark: '客户说早上打不着火' })
  add('toTest', shop, 1, 2, [[agm60], [agm80]], { orderType: 2, orderCreateRemark: '两只都有鼓包' })
  add('toAudit', shop, 2, 4, [
    [agm60, tested],
    [efb, fine],
  ])
  add('finished', shop, 3, 9, [[agm80, tested]], { ...audited, isRecovery: 1 })
  add('failed', provider, 4, 6, [[plain60, tested]], { ...audited, orderAuditRemark: '请补拍放电叉读数的照片' })
  // Back in state 1, it has no check or audit time, yet it keeps its test readings, the engineer
  // and the remark.
  add('sentBack', shop, 1, 7, [[efb, tested]], { ...audited, orderAuditRemark: '电导与电压不符，请复测' })
  // Created by the provider, whose orders have empty `orderZds…` fields by default; here they name
  // the shop.
  add('onBehalf', provider, 0, 3, [[agm60]], { orderZdsUserId: shop.userId, orderZdsUserName: shop.userRecordName })
  add('ownToAudit', provider, 2, 5, [
    [lithium, tested],
    [plain60, tested],
  ])
  const rating = { appraiseContent: '审核很快', appraiseAttachment: '9142', userType: 'FWGCS' }
  add('ownFinished', provider, 3, 20, [[efb, tested]], {
    ...audited,
    isRecovery: 2,
    orderAppraiseList: [
      { ...rating, typeId: '21', typeName: '审核时效', appraiseStar: 5 },
      { ...rating, typeId: '22', typeName: '沟通态度', appraiseStar: 4 },
    ],
  })
}
