/*
 * Builds the sample records of the reporting part of a world: platforms, prices, suppliers with
 * their accounts, daily releases, orders and weighed deliveries. `seedReports` replaces
 * `world.reports` as a whole, then adds releases and orders through the same functions that work
 * on the finished records. Orders come last because their entries look up suppliers and accounts.
 * The exported ids are written out by hand, so they hold only while suppliers and orders are
 * created in the present sequence.
 */
import type { ReportDriverLine, ReportGoodsLine } from '@/recycle/reports/records'
import { types } from '../oldBatteries/catalogue'
import { dayText } from '../oldBatteries/prices'
import { companies } from '../oldBatteries/units'
import type { World } from '../practice'
import { addOrder, type NewEntry, type NewHead } from './orders'
import type { Order, Supplier } from './records'
import { settlementAccountsOf, supplierOf } from './suppliers'
import { release, typeIsCarOf } from './tonnes'

export const people = { transferPoint: '100103', manager: '100301', factory: '100601' }
const managerName = '周文涛'
const transferPointName = '石家庄鑫运旧电池集中转运站'

export const platforms = {
  /** Plenty is left today. */
  main: '810001',
  /** Nothing is released yet. */
  unreleased: '810002',
  // Of another factory, by the state of the users' applications.
  notApplied: '810003',
  underReview: '810004',
  refused: '810005',
}

/** In the order of their filing. */
export const orders = {
  // The transfer point's.
  done: '850001',
  cancelled: '850002',
  partlyArrived: '850003',
  notArrived: '850004',
  // The manager's.
  managersDone: '850005',
  negotiatedFilled: '850006',
  managersOpen: '850007',
  negotiatedEmpty: '850008',
  /** The transfer point's of today. */
  reported: '850009',
}

export const deliveries = { ofDone: '870001', ofPartlyArrived: '870002', ofNegotiated: '870003' }

/**
 * Ids follow from the place in `sampleSuppliers`: 840001 plus the index. The list has 3 + 11 × 2
 * names before the last one, which therefore has index 25 and id 840026.
 */
export const suppliers = { twoAccounts: '840001', noAccount: '840002', longName: '840003', ofTransferPoint: '840026' }

/**
 * Without a third item a category is in force. `ownPrices` takes the first three, so those in
 * force have to stay in front.
 */
const priceList: [category: string, price: number, inForce?: false][] = [
  [types.above80, 9250],
  [types.eBike, 9680.5],
  [types.motorcycle, 8100],
  [types.ups, 8800, false],
]

const towns = '襄阳 宜昌 荆州 黄冈 孝感 咸宁 随州 十堰 荆门 鄂州 黄石 仙桃'.split(' ')
const contacts = '李国华 张明远 王秀兰 胡志刚 陈小梅'.split(' ')

function sampleSuppliers(): Supplier[] {
  const names = [
    '襄阳汉江再生资源有限公司',
    '谷城县老胡废旧电池回收站',
    '武汉临空港经济技术开发区长江再生资源废旧铅蓄电池回收利用服务有限公司',
    ...towns.slice(1).flatMap(town => [`${town}顺达物资回收有限公司`, `${town}绿源旧电池回收部`]),
    '正定县宏发废旧物资回收站',
  ]
  return names.map((recordName, at) => {
    // Every second one was added in the app and has no account of its own.
    const added = at % 2 === 1
    // The first 25 names belong to the manager, the last one to the transfer point. A name added
    // or removed before it shifts this limit and the ids in `suppliers`.
    const isManagers = at < 25
    return {
      recordId: String(840001 + at),
      ownerId: isManagers ? people.manager : companies.transferPoint,
      recordNo: added ? '' : `GYS${840001 + at}`,
      recordName,
      dgContactName: contacts[at % contacts.length],
      dgMobile: String(13900000001 + at),
      sysPlatForm: added ? 'FQDWD' : 'SCZX',
      ktVLM: added ? '0' : '1',
      saleChannel: added ? '' : '批发',
      areaAddress: isManagers ? '湖北省襄阳市谷城县' : '河北省石家庄市正定县',
      dgAddress: `工业园路 ${at + 11} 号`,
      managerTrueName: managerName,
    }
  })
}

/**
 * The record id ends both the bank and the tax number, which keeps them different between
 * suppliers.
 */
const account = (name: string, recordId: string, bank = '中国工商银行襄阳谷城支行') => ({
  settlement_name: name,
  settlement_bank_name: bank,
  settlement_bank_no: `1804001009200${recordId}`,
  settlement_tax_no: `91420625MA4K${recordId}`,
})

/**
 * The type must be in `priceList`, or the lookup throws. An electric-bike line gets the price
 * 9680.5 and `bbgIsCar` "2".
 */
const goods = (bbgType: string, bbgWeight: string): ReportGoodsLine => ({
  bbgType,
  bbgWeight,
  bbgPrice: priceList.find(([category]) => category === bbgType)![1],
  bbgIsCar: typeIsCarOf(bbgType),
})

const vehicles: Required<ReportDriverLine>[] = [
  {
    driverCarLicense: '冀A7K216',
    driverName: '赵铁柱',
    driverIdNo: '130108198503120000',
    driverMobile: '13700000001',
    bbZyCompany: '石家庄安捷危险货物运输有限公司',
    bbZyNo: '20251301000318',
  },
  {
    driverCarLicense: '鄂F3M908',
    driverName: '孙德旺',
    driverIdNo: '420625197911080000',
    driverMobile: '13700000002',
    bbZyCompany: '',
    bbZyNo: '',
  },
]

/**
 * The calls of `file` below run in the sequence of the ids in `orders`; a new sample belongs at
 * the end, or the later ids move on by one.
 */
function addSampleOrders(world: World) {
  const common = {
    bbReportId: platforms.main,
    bbFactoryId: companies.plant,
    bbManagerId: people.manager,
    bbManagerName: managerName,
    bbType: '0',
  }
  const own = {
    ...common,
    bbRecordId: companies.transferPoint,
    bbApplyId: people.transferPoint,
    bbApplyPlatform: 'JZZYD',
    bbRecordPlatform: 'JZZYD',
    bbApplyName: '王立军',
  }
  const managers = (bbRecordId: string) => ({
    ...common,
    bbRecordId,
    bbApplyId: people.manager,
    bbApplyPlatform: 'YWJL',
    bbRecordPlatform: 'SCZX',
    bbApplyName: managerName,
  })
  // Type "1" has prices of its own and takes no released tonnes. The head names no supplier, since
  // each entry brings its own.
  const negotiated = { ...managers(''), bbType: '1', expectBbWeight: '60' }
  // Each list price in force plus 100, so 9250 becomes 9350. Every call makes new objects, which
  // keeps one order's prices apart from another's.
  const ownPrices = () => priceList.slice(0, 3).map(([gpRuleName, price]) => ({ gpRuleName, gpPrice: price + 100 }))

  function entry(supplierId: string, lines: ReportGoodsLine[], drivers: ReportDriverLine[]) {
    // The transfer point is not among the suppliers, so for its company id this is undefined and
    // the name and address below step in.
    const supplier = supplierOf(world, supplierId)
    // There must be at least one account, as `payee` is read without a check;
    // `suppliers.noAccount` cannot be used here.
    const [payee] = settlementAccountsOf(world, supplierId)
    return {
      supplierId,
      supplierName: supplier?.recordName ?? transferPointName,
      bbStartSendAddr: supplier?.areaAddress ?? '河北省石家庄市裕华区',
      settlementName: payee.settlement_name ?? '',
      settlementBankName: payee.settlement_bank_name ?? '',
      settlementBankNo: payee.settlement_bank_no ?? '',
      settlementTaxNo: payee.settlement_tax_no ?? '',
      settlementInvoiceType: '3%增值税专用发票',
      bbSupplierGoodsInfoJson: lines,
      bbSupplierDriverInfoJson: drivers.map(driver => ({ ...driver })),
    }
  }

  function file(head: NewHead, daysAgo: number, bbStatus: number, ...entries: Omit<NewEntry, 'willArrivalTime'>[]) {
    // An order of today is filed at midnight, so its time never lies ahead of the clock, however
    // early the world is filled.
    const bbAddTime = `${dayText(daysAgo)} ${daysAgo ? '09:26:40' : '00:00:00'}`
    // The batteries are due the day after filing: for an order of today, `dayText(-1)`.
    const dated = entries.map(each => ({ ...each, willArrivalTime: dayText(daysAgo - 1) }))
    return addOrder(world, { ...head, bbStatus, bbAddTime }, dated, head.bbType === '1' ? ownPrices() : undefined)
  }

  // Records a delivery for the order's first entry, which must name a driver. `weighed` goes by
  // position with that entry's goods lines and may be shorter, but not longer.
  function deliver(id: string, { head, entries: [first] }: Order, weighed: Record<string, number | null>[]) {
    const [driver] = first.bbSupplierDriverInfoJson
    world.reports.deliveries.push({
      id,
      bbId: head.bbId,
      entryId: first.id,
      orderNo: `LZ${first.willArrivalTime.replace(/-/g, '')}${id.slice(-4)}`,
      carName: driver.driverName ?? '',
      carPhone: driver.driverMobile ?? '',
      carCard: driver.driverIdNo ?? '',
      carNumber: driver.driverCarLicense ?? '',
      addTime: `${first.willArrivalTime} 14:08:12`,
      goods: weighed.map((figures, at) => ({ goodsType: first.bbSupplierGoodsInfoJson[at].bbgType!, ...figures })),
    })
  }
  // The amounts are passed in, not calculated, so they have to fit together by hand. For 31.46 t
  // with 2.5 % water, 31.46 × 0.975 gives 30.674 t, and 30.674 × 9250 + 300 gives 284034.5.
  const settled = (goodsWeight: number, waterPercentage: number, finalWeight: number, finalAmount: number) => ({
    goodsWeight,
    waterPercentage,
    finalWeight,
    noTaxPrice: 8980.58,
    goodsPrice: 9250,
    hybridFine: 0,
    btPrice: 300,
    finalAmount,
  })
  const unweighed = { goodsWeight: 0, waterPercentage: null, finalWeight: 0, finalAmount: 0 }

  const { above80, eBike, motorcycle } = types
  const { transferPoint } = companies
  const [truck, secondTruck] = vehicles
  const done = file(own, 40, 5, entry(transferPoint, [goods(above80, '31.5'), goods(eBike, '2.25')], [truck]))
  deliver(deliveries.ofDone, done, [settled(31.46, 2.5, 30.674, 284034.5), unweighed])
  file(own, 35, 4, entry(transferPoint, [goods(motorcycle, '4')], []))
  // Two vehicles are named but one delivery follows, with 24.06 of the 48.12345 t of the first
  // line and nothing of the second.
  const partly = file(own, 3, 3, entry(transferPoint, [goods(above80, '48.12345'), goods(eBike, '12')], vehicles))
  deliver(deliveries.ofPartlyArrived, partly, [settled(24.06, 0, 24.06, 222855)])
  file(own, 2, 2, entry(transferPoint, [goods(eBike, '18.6')], []))

  const { twoAccounts, longName } = suppliers
  file(managers(twoAccounts), 38, 5, entry(twoAccounts, [goods(above80, '26.8')], [secondTruck]))
  // The negotiated price replaces the 9250 from `settled`: 29.302 × 9350 + 300 = 274273.7. The
  // delivery below repeats the same figures, and both should be changed together.
  const settledLine = { ...goods(above80, '30'), ...settled(29.9, 2, 29.302, 274273.7), goodsPrice: 9350 }
  // The entries add up to 30 + 22.5 = 52.5 t of the expected 60. Their `bbgPrice` values repeat
  // what `ownPrices` gives for the two categories.
  const filled = file(
    negotiated,
    5,
    3,
    entry(twoAccounts, [{ ...settledLine, bbgPrice: 9350 }], [secondTruck]),
    entry(longName, [{ ...goods(eBike, '22.5'), bbgPrice: 9780.5 }], []),
  )
  deliver(deliveries.ofNegotiated, filled, [{ ...settled(29.9, 2, 29.302, 274273.7), goodsPrice: 9350 }])
  file(managers(longName), 1, 1, entry(longName, [goods(above80, '1.1'), goods(motorcycle, '2.2')], [secondTruck]))
  file(negotiated, 1, 1)
  // Of today's release this leaves 200 − 20 = 180, 120 − 5.5 = 114.5 and 50 t, together 344.5.
  file(own, 0, 1, entry(transferPoint, [goods(above80, '20'), goods(eBike, '5.5')], [truck]))
}

/** Fills `world.reports`, with days counted from today. */
export function seedReports(world: World) {
  const platform = (id: string, name: string, factoryId = companies.otherPlant) => ({ id, name, factoryId })
  // A function, so that each user gets an object of their own and a changed state does not show up
  // for the other. `notApplied` has no key at all.
  const applications = () => ({
    [platforms.main]: 2,
    [platforms.unreleased]: 2,
    [platforms.underReview]: 1,
    [platforms.refused]: 3,
  })
  const sampled = sampleSuppliers()
  // The supplier without an account gets no key, which `settlementAccountsOf` reads as an empty
  // list.
  const settlementAccounts = Object.fromEntries(
    sampled
      .filter(({ recordId }) => recordId !== suppliers.noAccount)
      .map(({ recordId, recordName }) => [recordId, [account(recordName, recordId)]]),
  )
  settlementAccounts[suppliers.twoAccounts].push(
    account('襄阳汉江再生资源有限公司谷城分公司', '840901', '湖北银行谷城支行'),
  )
  // Filed under the company id, where `entry` looks for the payee of the transfer point's own
  // orders.
  settlementAccounts[companies.transferPoint] = [
    account(transferPointName, companies.transferPoint, '中国建设银行石家庄裕华支行'),
  ]

  // Has to be in place before the calls below, which read and extend these lists.
  world.reports = {
    platforms: [
      platform(platforms.main, '绿循谷城平台', companies.plant),
      platform(platforms.unreleased, '绿循老河口平台', companies.plant),
      platform(platforms.notApplied, '豫北安阳平台'),
      platform(platforms.underReview, '豫北济源平台'),
      platform(platforms.refused, '豫北邯郸循环经济产业园平台'),
    ],
    applications: { [people.transferPoint]: applications(), [people.manager]: applications() },
    releases: [],
    prices: priceList.map(([gpRuleName, gpPrice, inForce = true], at) => ({
      gpId: String(820001 + at),
      factoryId: companies.plant,
      gpRuleName,
      gpPrice,
      gpEffectiveStatus: inForce ? 1 : 2,
    })),
    suppliers: sampled,
    settlementAccounts,
    orders: [],
    deliveries: [],
  }
  // Today comes first: its release has the first id.
  for (const daysAgo of [0, 1, 2, 3, 4, 5, -1])
    release(world, platforms.main, dayText(daysAgo), { QcWeight: 200, FqcWeight1: 120, FqcWeight: 50 })
  addSampleOrders(world)
}
