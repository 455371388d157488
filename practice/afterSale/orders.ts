/*
 * Seeds the practice world with matching orders, and defines the part codes and stations that
 * other after-sale samples build on. A stored order keeps the dispatched lines apart from the new
 * parts delivered and the old ones taken back. The inner add derives the fields that follow from
 * type, status and rows, so a sample states little more than those. The users must be in the world
 * first, because the dealer ids are read from their records.
 */
import type { DispatchedLine, MatchingOrder, NewPart, OldPart } from '@/afterSale/orders/records'
import { daysAgo, type World } from '../practice'
import { findGoods, goodsOf, skus, specOf, type Goods } from '../sales/goods'
import { userByAccount } from '../users'

export interface StoredMatching {
  /** The dealer's id on the sale backend. */
  dealerId: string
  order: MatchingOrder & { orderId: string; orderStatus: string; submitStatus: string; updateTime: string }
  /**
   * What was sent out, by model and count. The two lists after it hold what has been entered
   * against it.
   */
  lines: DispatchedLine[]
  delivered: NewPart[]
  old: OldPart[]
}

declare module '../practice' {
  interface World {
    /** By the order's id, the newest first. */
    matchingOrders: Map<string, StoredMatching>
    /**
     * Shared by lines, new parts and old parts, so their ids don't collide with each other.
     */
    lastPartId: number
  }
}

export const sampleMatching = {
  smallNew: '960001',
  smallDraft: '960002',
  smallReturned: '960003',
  smallDone: '960004',
  smallMatching: '960005',
  turnNew: '960011',
  turnDraft: '960012',
  turnReturned: '960013',
  turnDone: '960014',
  ofShop: '960021',
}

export const stations = {
  bus: {
    custId: '4101',
    custName: '武汉东风客车有限公司',
    stationId: '5101',
    stationName: '武汉公交汉阳保养场服务站',
    stationContactPerson: '熊师傅',
    stationContactPhone: '13900000601',
    stationContactAddr: '汉阳区龙阳大道 26 号公交保养场 3 号车间',
  },
  truck: {
    custId: '4102',
    custName: '湖北江山重型专用汽车制造股份有限公司',
    stationId: '5102',
    stationName: '襄阳江山重汽特约维修服务中心（东津新区店）',
    stationContactPerson: '诸葛明辉',
    stationContactPhone: '13900000602',
    stationContactAddr: '襄州区东津大道与唐城路交汇处东北角汽车产业园 B 区 12 栋',
  },
}

/** Batteries whose code can be typed on every page: letters and digits alone. */
const prefixes: Record<string, string> = {
  [skus.agm60]: 'PA60N',
  [skus.agm80]: 'PA80N',
  [skus.plain60]: 'PQ60N',
  [skus.truck]: 'PT200N',
}
/**
 * Pads to four digits: number 1 of agm60 gives PA60N0001, and 7001 gives PA60N7001. A sku needs
 * its entry in prefixes first, or the code would begin with the word undefined.
 */
export const partCode = (sku: string, number: number) => prefixes[sku] + String(number).padStart(4, '0')
/**
 * Goes back from a code to its goods by the prefix, in either case of letters: pa80n0002 finds
 * agm80. No prefix begins with another, so their order doesn't matter; a new one must keep it that
 * way.
 */
export const partGoodsOf = (code = ''): Goods | undefined =>
  findGoods(Object.keys(prefixes).find(sku => code.toUpperCase().startsWith(prefixes[sku])))

/**
 * The last two begin with PX and PZ, which no prefix covers, so partGoodsOf finds no sku for them.
 */
export const partCodes = {
  one: partCode(skus.agm60, 1),
  other: partCode(skus.agm80, 2),
  truck: partCode(skus.truck, 3),
  unknown: 'PX0000001',
  /** A turnover part, which these orders don't take. */
  barred: 'PZ0000001',
}

export const partId = (world: World) => String(++world.lastPartId)

/** Orders of both types: new, draft, returned by the reviewers, and done. */
export function addMatchingSamples(world: World) {
  // A second call must stop here: it would replace the orders and set the counter back, so that
  // ids already given out came again.
  if (world.matchingOrders) return
  world.matchingOrders = new Map()
  // Has to be set before the first line or part is made, since partId counts up from it; the first
  // id is 970001.
  world.lastPartId = 970000
  const dealerOf = (account: string) => userByAccount(world, account)!.record.saleDealerId!
  const dealerId = dealerOf('provider')
  const { agm60, agm80, plain60, truck } = skus

  const line = (sku: string, goodsCount: number): DispatchedLine => ({
    detailId: partId(world),
    goodsType: goodsOf(sku).model,
    goodsModel: specOf(goodsOf(sku)),
    goodsCount,
  })
  // One row is one battery with a code of its own, hence the count of 1. It draws two ids, one for
  // itself and one for its detail.
  const delivered = (sku: string, number: number, orderId: string): NewPart => ({
    goodsBarcode: partCode(sku, number),
    goodsType: goodsOf(sku).model,
    goodsModel: specOf(goodsOf(sku)),
    goodsSku: sku,
    servicerPrice: 60,
    newGoodsId: partId(world),
    detailId: partId(world),
    orderId,
    goodsCount: 1,
  })
  const old = (sku: string, number: number, orderId: string, more: Partial<OldPart> = {}): OldPart => ({
    goodsBarcode: partCode(sku, number),
    goodsType: goodsOf(sku).model,
    goodsElectronic: '10.4',
    goodsConductance: '285',
    faultConfirm: '更换电池',
    oldFileId: '9142',
    oldGoodsId: partId(world),
    orderId,
    ...more,
  })

  function add(
    orderId: string,
    typeNo: string,
    orderStatus: string,
    days: number,
    lines: DispatchedLine[],
    rows: Partial<Pick<StoredMatching, 'delivered' | 'old'>> = {},
    more: Partial<StoredMatching['order']> = {},
  ) {
    const time = daysAgo(days)
    // Whether anything has been entered. It is the presence of a list that counts, so even an
    // empty one would make the order touched and give it a time, a remark and a file.
    const isTouched = Boolean(rows.delivered ?? rows.old)
    // Odd ids go to the bus station and even ones to the truck station: 960001 to the first,
    // 960002 to the second. Renumbering a sample can therefore move it.
    const station = Number(orderId) % 2 ? stations.bus : stations.truck
    // submitStatus is 0 for an untouched order, 2 for a touched one still in 910 and 1 for a
    // touched one beyond that: smallNew, smallDraft and smallReturned show the three. newCount
    // adds up the lines, so smallReturned has 2 + 1 = 3. more is spread last and can replace any
    // of these fields.
    world.matchingOrders.set(orderId, {
      dealerId,
      lines,
      delivered: rows.delivered ?? [],
      old: rows.old ?? [],
      order: {
        ...station,
        orderId,
        orderNo: `PT${time.replace(/\D/g, '').slice(2, 8)}${orderId.slice(-3)}`,
        typeNo,
        typeName: typeNo === '1001' ? '小循环' : '周转件',
        orderStatus,
        submitStatus: isTouched ? (orderStatus === '910' ? '2' : '1') : '0',
        newCount: lines.reduce((all, { goodsCount }) => all + Number(goodsCount), 0),
        xxMatchStatusName: '否',
        zzStatus: typeNo === '1002' ? '072' : '074',
        servicerTypeName: '上门服务',
        realTime: isTouched ? time : '',
        addTime: time,
        addRemark: '车辆停在三号车间，进场请登记',
        remark: isTouched ? '已与服务站核对数量' : '',
        engineerRemark: orderStatus === '915' ? '第一只旧件的检测照片看不清读数' : '',
        custServiceRemark: orderStatus === '915' ? '收条总表缺少服务站盖章' : '',
        fileId: isTouched ? '9141' : '',
        updateTime: time,
        ...more,
      },
    })
  }
  const ids = sampleMatching
  // An old part of the smaller type of order, exchanged unless more says otherwise, as for the
  // second one of smallReturned.
  const one = (orderId: string, number: number, more?: Partial<OldPart>) =>
    old(plain60, number, orderId, { changeStatus: '072', ...more })

  add(ids.smallNew, '1001', '910', 0.3, [line(agm60, 1), line(agm80, 1)])
  // Left half done: two batteries were dispatched, and one new and one old are entered.
  add(ids.smallDraft, '1001', '910', 1, [line(agm60, 2)], {
    delivered: [delivered(agm60, 7001, ids.smallDraft)],
    old: [one(ids.smallDraft, 7101)],
  })
  add(ids.smallReturned, '1001', '915', 3, [line(agm60, 2), line(agm80, 1)], {
    delivered: [delivered(agm60, 7002, ids.smallReturned), delivered(agm80, 7003, ids.smallReturned)],
    old: [
      one(ids.smallReturned, 7102),
      one(ids.smallReturned, 7103, { changeStatus: '074', faultConfirm: '充电良好返回', oldFileId: '9141' }),
    ],
  })
  add(ids.smallDone, '1001', '930', 12, [line(agm80, 1)], {
    delivered: [delivered(agm80, 7004, ids.smallDone)],
    old: [one(ids.smallDone, 7104)],
  })
  // The empty rows keep the order untouched and hold the place before more, which turns the
  // matching state from 否 to 是.
  add(ids.smallMatching, '1001', '910', 2, [line(truck, 2)], {}, { xxMatchStatusName: '是' })

  // Lost batteries have no code to scan, so one row stands for two of them and gives the reason.
  // It lacks oldGoodsId and orderId because two orders share it, and each adds its own.
  const lost: OldPart = {
    lostStatus: '072',
    goodsType: goodsOf(truck).model,
    goodsCount: 2,
    goodsRemark: '服务站搬迁时遗失',
  }
  // A battery that did come back, the counterpart of lost: lostStatus is 074, and there is one row
  // for each.
  const back = (orderId: string, number: number) => old(truck, number, orderId, { lostStatus: '074', goodsCount: 1 })
  add(ids.turnNew, '1002', '910', 0.5, [line(truck, 2)])
  add(ids.turnDraft, '1002', '910', 1.5, [line(truck, 3)], {
    delivered: [delivered(truck, 7011, ids.turnDraft)],
    old: [back(ids.turnDraft, 7111)],
  })
  // One battery back and two lost make up the three dispatched.
  add(ids.turnReturned, '1002', '915', 4, [line(truck, 3)], {
    delivered: [delivered(truck, 7012, ids.turnReturned), delivered(truck, 7013, ids.turnReturned)],
    old: [back(ids.turnReturned, 7112), { ...lost, oldGoodsId: partId(world), orderId: ids.turnReturned }],
  })
  add(ids.turnDone, '1002', '930', 15, [line(truck, 1)], {
    delivered: [delivered(truck, 7014, ids.turnDone)],
    old: [{ ...lost, oldGoodsId: partId(world), orderId: ids.turnDone }],
  })
  add(ids.ofShop, '1001', '910', 1, [line(agm60, 1)])
  // add stores the provider as the dealer, so the shop's order is handed over afterwards.
  world.matchingOrders.get(ids.ofShop)!.dealerId = dealerOf('shop')
}
