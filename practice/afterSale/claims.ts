/*
 * Fills the practice world with after-sale claims in their various statuses, and lists the
 * providers that may collect a station's parts. addClaimSamples writes each claim through its
 * inner add, which derives the provider, the number and the receipt from status, station and age.
 * The users must be in the world beforehand, since the manager, the provider and the shop are
 * looked up by account.
 */
import type { Claim, ClaimPart, ClaimProvider } from '@/afterSale/claims/records'
import { daysAgo, type World } from '../practice'
import { allGoods, goodsOf, skus, specOf, type Goods } from '../sales/goods'
import { userByAccount } from '../users'
import { partCode, stations } from './orders'

export interface StoredClaim {
  managerId: string
  /** The dealer id of the provider that collects it. */
  servicerId: string
  claim: Claim & { orderId: string; orderStatus: string }
  parts: ClaimPart[]
  /** "072": the parts are entered on the phone. */
  canEdit: string
}

declare module '../practice' {
  interface World {
    /** By the claim's id, the newest first. */
    claims: Map<string, StoredClaim>
  }
}

export const sampleClaims = {
  one: '980001',
  other: '980002',
  elsewhere: '980003',
  assigned: '980011',
  assignedOpen: '980012',
  returned: '980013',
  returnedOpen: '980014',
  collected: '980021',
  collectedOpen: '980022',
  closed: '980023',
  ofShop: '980031',
}

/** Every station has the sample provider first, and one of its own. */
export function providersOf({ users }: World, stationId: string): ClaimProvider[] {
  const provider = userByAccount({ users } as World, 'provider')!.record
  const own = {
    [stations.bus.stationId]: ['700901', '武汉汉阳远航蓄电池配送服务有限公司', '欧阳志远', '13900000611'],
    [stations.truck.stationId]: ['700902', '襄阳捷安达汽车电瓶销售服务部', '向红梅', '13900000612'],
  }[stationId]
  // Only the two sample stations have an entry: 5101 gives 700901 and 5102 gives 700902. For any
  // other id the list is empty, without even the sample provider.
  if (!own) return []
  // The columns are id, name, contact and phone, in the order in which the rows are taken apart
  // below.
  const rows = [
    [provider.saleDealerId!, provider.userRecordName!, provider.userContactName!, provider.userContactPhone!],
    own,
  ]
  return rows.map(([servicerId, servicerName, servicerContactPerson, servicerContactPhone]) => ({
    servicerId,
    servicerNo: `S${servicerId}`,
    servicerName,
    servicerContactPerson,
    servicerContactPhone,
  }))
}

export const modelRow = (goods: Goods) => ({
  goodsAh: goods.ah,
  goodsBrand: goods.brand,
  goodsKvah: '',
  goodsModel: specOf(goods),
  goodsName: goods.name,
  goodsSeries: goods.series,
  goodsSku: goods.sku,
  goodsSpec: goods.model,
  goodsType: goods.model,
  goodsWeight: '',
})
export const customerModels = allGoods.filter(({ category, unlisted }) => category === 'battery' && !unlisted)

export function addClaimSamples(world: World) {
  // The map doubles as the mark that the samples are in, so a second call leaves changed claims
  // alone.
  if (world.claims) return
  world.claims = new Map()
  const managerId = userByAccount(world, 'manager')!.record.userId
  const { agm80, plain60, truck } = skus

  // more comes last, so that lost can write over the empty loss fields.
  const part = (sku: string, number: number, goodsCount: number, more: Partial<ClaimPart> = {}): ClaimPart => ({
    ...modelRow(goodsOf(sku)),
    goodsBarcode: partCode(sku, number),
    goodsCount,
    lostStatus: '',
    lostCount: '',
    oldFileId: '',
    ...more,
  })
  // One piece is lost whatever the count: lost(truck, 8013, 2) is a row of two batteries with one
  // missing.
  const lost = (sku: string, number: number, goodsCount: number) =>
    part(sku, number, goodsCount, { lostStatus: '072', lostCount: 1, oldFileId: '9142' })

  function add(
    orderId: string,
    orderStatus: string,
    days: number,
    station: (typeof stations)[keyof typeof stations],
    parts: ClaimPart[],
    canEdit = '074',
  ) {
    const addTime = daysAgo(days)
    // A claim in status 911 has no provider yet, so its servicerId and servicerName end up empty.
    // In the other statuses the first of the list takes it, which is the sample provider.
    const [provider] = orderStatus === '911' ? [] : providersOf(world, station.stationId)
    // The receipt's pictures exist from the returned status on: 925, 930 and 950 have them, 921
    // doesn't.
    const hasReceipt = ['925', '930', '950'].includes(orderStatus)
    // The number is SP, six digits for the day and the last three of the id, so claim 980001 ends
    // in 001. Ids that share these digits could collide on one day.
    world.claims.set(orderId, {
      managerId,
      servicerId: String(provider?.servicerId ?? ''),
      parts,
      canEdit,
      claim: {
        ...station,
        orderId,
        orderNo: `SP${addTime.replace(/\D/g, '').slice(2, 8)}${orderId.slice(-3)}`,
        orderStatus,
        addTime,
        servicerName: provider?.servicerName ?? '',
        recycleRequire: '旧件须带原厂标签，外壳破损的单独装箱并拍照',
        fileId: hasReceipt ? '9141,9142' : '',
      },
    })
  }

  const ids = sampleClaims
  const { bus, truck: truckStation } = stations
  // Statuses 911 to 930 come with fixed parts and also with '072', where the phone enters them.
  // That is why other and assignedOpen start with an empty list.
  add(ids.one, '911', 0.4, bus, [part(truck, 8001, 3), part(agm80, 8002, 1)])
  add(ids.other, '911', 2, bus, [], '072')
  add(ids.elsewhere, '911', 34, truckStation, [part(plain60, 8003, 2)])
  add(ids.assigned, '921', 3, bus, [part(truck, 8011, 3), part(agm80, 8012, 1)])
  add(ids.assignedOpen, '921', 5, truckStation, [], '072')
  add(ids.returned, '925', 9, bus, [lost(truck, 8013, 2), part(agm80, 8014, 1)])
  add(ids.returnedOpen, '925', 11, truckStation, [part(plain60, 8015, 1)], '072')
  add(ids.collected, '930', 20, bus, [lost(truck, 8021, 2), part(agm80, 8022, 1)])
  add(ids.collectedOpen, '930', 40, truckStation, [part(plain60, 8023, 1), part(agm80, 8024, 1)], '072')
  add(ids.closed, '950', 60, bus, [part(truck, 8025, 4)])
  add(ids.ofShop, '921', 2, bus, [part(agm80, 8031, 1)])
  const { saleDealerId, userRecordName } = userByAccount(world, 'shop')!.record
  // add has given this claim to the provider. Id and name are replaced together, or it would
  // belong to one firm and show another.
  const ofShop = world.claims.get(ids.ofShop)!
  ofShop.servicerId = saleDealerId!
  ofShop.claim.servicerName = userRecordName
}
