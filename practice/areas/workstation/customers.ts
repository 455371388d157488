/*
 * Lets a sales rep list customers, link them with suppliers and look after delivery addresses.
 * Requests first resolve their ids to a rep, dealer or party, and return a refusal text before
 * anything is written if that fails. A supply link is not an object of its own: it is an id in the
 * customer's supplierIds, and linkId makes the name under which unlink finds it again. Delivery
 * addresses are one shared list in the world, tied to their owner by dealerId.
 */
import { cutPage, ok, type Area, type World } from '../../practice'
import { answer, fits, isFound, partsOf, type Fields } from '../../sales/answer'
import { addCustomerSamples, metresTo, phonePlace, segments } from '../../sales/customers'
import {
  addressesOf,
  customersOf,
  dealerOf,
  dealerRecord,
  dealers,
  partyIdOf,
  providersOf,
  repIdOf,
  supplierRow,
  suppliersOf,
  type Dealer,
} from '../../sales/dealers'
import { noDealer } from '../../sales/placing'

const noRep = '业务员不存在'

/**
 * An empty first turns the check off, whatever last contains. Times are compared as text, so both
 * sides need the same layout with the year in front.
 */
const isWithin = (time: string, first = '', last = '') => !first || (time >= first && time <= last)

function listRow(world: World, dealer: Dealer, { latitude, longitude }: Fields) {
  // The caller must pass a dealer that is in world.customers; for any other the reads below would
  // throw.
  const customer = world.customers.get(dealer.id)!
  return {
    ...dealerRecord(world, dealer),
    dealerSubType: customer.details?.dealerSubType ?? '',
    addTime: customer.addTime ?? '',
    distance: metresTo(customer, latitude, longitude),
  }
}
type ListRow = ReturnType<typeof listRow>

/**
 * Keyed by the sorting number of the request. Numbers 3 and 4, and likewise 5 and 6, are the same
 * order up and down.
 */
const sortings: Record<string, (one: ListRow, other: ListRow) => number> = {
  // A customer without a distance counts as 1e9 metres away and so goes to the end.
  1: (one, other) => (one.distance ?? 1e9) - (other.distance ?? 1e9),
  2: (one, other) => one.dealerName.localeCompare(other.dealerName, 'zh'),
  3: (one, other) => one.visitTime.localeCompare(other.visitTime),
  4: (one, other) => other.visitTime.localeCompare(one.visitTime),
  5: (one, other) => one.addTime.localeCompare(other.addTime),
  6: (one, other) => other.addTime.localeCompare(one.addTime),
}

const customerList = answer((fields, world) => {
  const repId = repIdOf(world, fields.managerId)
  if (!repId) return noRep
  const subTypes = partsOf(fields.dealerSubType)
  // A blank, zero or unreadable distance becomes Infinity, which switches the limit off. With a
  // limit of 5000, a customer without a position counts as 100000 away and drops out; with no
  // limit it stays.
  const reach = Number(fields.distance) || Infinity
  // Rows are built before filtering, because the filter and the sorting both read values that
  // listRow adds, such as the distance.
  const found = customersOf(world, repId)
    .map(dealer => listRow(world, dealer, fields))
    .filter(
      row =>
        isFound(fields.dataKey, [row.dealerName, row.dealerContactName, row.dealerAddress]) &&
        fits(fields.dealerClassify, row.dealerClassify) &&
        (!subTypes.length || subTypes.includes(row.dealerSubType)) &&
        isWithin(row.addTime, fields.startTime, fields.endTime) &&
        isWithin(row.visitTime, fields.startTime1, fields.endTime1) &&
        // A customer without a position may be anywhere in the territory, but is not round the corner.
        (row.distance ?? 100000) <= reach,
    )
    .sort(sortings[fields.sorting] ?? sortings[6])
  // Without a page number the whole list is returned. The total counts the matches before the cut,
  // so the caller can tell how many pages there are.
  return ok(fields.page ? cutPage(found, fields) : found, { total: found.length })
})

/**
 * Draws a slightly slanted four-cornered area around the phone's place, moved by east degrees. An
 * area at 0 reaches from -0.03 to 0.03 and one at -0.06 from -0.09 to -0.03, so the two lie side
 * by side. Longitude comes first in each point.
 */
function gridArea(area_name: string, east: number) {
  const at = (x: number, y: number) => `${phonePlace.longitude + east + x},${phonePlace.latitude + y}`
  const ring = [at(-0.03, -0.03), at(0.03, -0.035), at(0.03, 0.03), at(-0.03, 0.035)]
  return { area_name, area_center: at(0, 0.02), area_boundaries: ring.join(';') }
}

/**
 * unlink splits this text at the hyphen, so neither id may contain one.
 */
const linkId = (customer: Dealer, supplier: Dealer) => `${customer.id}-${supplier.id}`

const linkedSuppliers = answer(({ dealerId }, world) => {
  const customer = dealerOf(world, dealerId)
  if (!customer) return noDealer
  // offerRow is declared further down; that works because this body runs on a request, after the
  // module has loaded.
  return ok(suppliersOf(world, customer).map(each => ({ ...offerRow(each), rela_id: linkId(customer, each) })))
})

const offerRow = (dealer: Dealer) => ({ ...supplierRow(dealer), segment_form: '蓄电池批发商' })

const supplierOffer = answer((fields, world) => {
  const customer = dealerOf(world, fields.dealerId)
  // Leaves out the suppliers picked so far, those already linked and the customer itself. Without
  // a known customer just the picked ones count. An unknown id turns into undefined, which equals
  // no dealer's id.
  const leftOut = [
    ...partsOf(fields.supplierIds).map(id => dealerOf(world, id)),
    ...(customer ? [customer, ...suppliersOf(world, customer)] : []),
  ].map(dealer => dealer?.id)
  // Candidates are the providers plus the sales dealers of type JXS.
  const found = [
    ...providersOf(world),
    ...[...world.salesDealers.values()].filter(({ type }) => type === 'JXS'),
  ].filter(
    ({ id, name, contact, address }) => !leftOut.includes(id) && isFound(fields.dataKey, [name, contact, address]),
  )
  return ok(cutPage(found, fields).map(offerRow), { total: found.length })
})

const link = answer(({ dealerId, userId, supplierIds }, world) => {
  if (!repIdOf(world, userId)) return noRep
  const customer = world.customers.get(dealerOf(world, dealerId)?.id ?? '')
  if (!customer) return noDealer
  // An unknown id becomes an empty text, which the next line looks for. One such id refuses the
  // whole request, so a link is not made in part.
  const ids = partsOf(supplierIds).map(id => dealerOf(world, id)?.id ?? '')
  if (ids.includes('')) return '供货商不存在'
  // The set removes repeats, so linking the same supplier again changes nothing. Earlier suppliers
  // keep their place in front.
  customer.supplierIds = [...new Set([...customer.supplierIds, ...ids])]
})

const unlink = answer(({ userId, relaId = '' }, world) => {
  if (!repIdOf(world, userId)) return noRep
  // For example, 391001-100101 gives customer 391001 and supplier 100101. An absent relaId gives
  // an empty customer id and ends in the refusal below.
  const [customerId, supplierId] = relaId.split('-')
  const customer = world.customers.get(customerId)
  // Covers both an unknown customer and a supplier that is not linked.
  if (!customer?.supplierIds.includes(supplierId)) return '供货关系不存在'
  customer.supplierIds = customer.supplierIds.filter(id => id !== supplierId)
})

const noAddress = '收货地址不存在'

const saveAddress = answer((fields, world) => {
  const owner = dealerOf(world, fields.dealerId)
  if (!owner) return noDealer
  if (!partyIdOf(world, fields.userId)) return '用户不存在'
  if (!fields.dealerContactName || !fields.dealerAddress || !fields.dealerAreaId) return '收货地址不完整'
  // Renames the form's provinces, citys and areas to the names used in a stored address. The
  // owner's id is taken from the dealer found, not from the request.
  const entered = {
    dealerId: owner.id,
    dealerContactName: fields.dealerContactName,
    dealerContactMobile: fields.dealerContactMobile,
    dealerAddress: fields.dealerAddress,
    dealerAreaId: fields.dealerAreaId,
    provName: fields.provinces,
    cityName: fields.citys,
    areaName: fields.areas,
    dealerAddressLongitude: fields.dealerAddressLongitude,
    dealerAddressLatitude: fields.dealerAddressLatitude,
  }
  // An absent deliverId means a new address. The counter starts from 9600000, so the first id is
  // 9600001, and since it just counts up, deleting an address does not free its id.
  if (!fields.deliverId) {
    world.lastAddressId = (world.lastAddressId ?? 9600000) + 1
    world.deliveryAddresses.push({ deliverId: String(world.lastAddressId), ...entered })
    return
  }
  const saved = world.deliveryAddresses.find(({ deliverId }) => deliverId === fields.deliverId)
  if (!saved) return noAddress
  // Changes the stored object in place, so its deliverId and its position in the list remain.
  Object.assign(saved, entered)
})

const deleteAddress = answer((fields, world) => {
  if (!partyIdOf(world, fields.userId)) return '用户不存在'
  const at = world.deliveryAddresses.findIndex(({ deliverId }) => deliverId === fields.deliverId)
  // This check must precede the splice: with -1 it would remove the last address in the list.
  if (at < 0) return noAddress
  world.deliveryAddresses.splice(at, 1)
})

/**
 * Optional, because the counter first appears when an address is added.
 */
declare module '../../practice' {
  interface World {
    lastAddressId?: number
  }
}

const as = 'fieldrep'
const pages = '/sfa/pages/customerList'

export default {
  title: '工作台与我的',
  after: ['sales/records'],
  start: addCustomerSamples,
  endpoints: {
    'sfa sfaDealer/querySfaDealerList': customerList,
    'sfa common/querySegment': ({ fields }) =>
      ok(segments.filter(({ largeForm }) => fits(fields.largeForm, largeForm))),
    'sfa common/queryGridByManagerId': answer(({ managerId }, world) =>
      repIdOf(world, managerId) ? ok({ 武汉市: [gridArea('江岸一片', 0), gridArea('江汉二片', -0.06)] }) : noRep,
    ),
    'sfa sfaDealer/querySupplierList': linkedSuppliers,
    'sfa sfaDealer/selectSupplierList': supplierOffer,
    'sfa sfaDealer/queryRelevanceSupplier': link,
    'sfa sfaDealer/delectSfaDealerRela': unlink,
    'sfa sfaDealer/addSfaDealerDeliver': saveAddress,
    'sfa sfaDealer/delectSfaDealerDeliver': deleteAddress,
  },
  // A function, because the last link hands over the provider's latest address as it stands in the
  // world.
  links: world => [
    { text: '客户列表', as, page: `${pages}/customerList` },
    { text: '客户列表：选择要拜访的客户', as, page: `${pages}/customerList?toVisit=true` },
    { text: '附近客户', as, page: `${pages}/customerListFj` },
    { text: '新增用户：最近的五个客户', as, page: `${pages}/customerFiveli` },
    { text: '客户详情', as, page: `${pages}/customerDet?id=${dealers.shop}` },
    { text: '客户详情：名称很长', as, page: `${pages}/customerDet?id=${dealers.longNamedShop}` },
    { text: '选择供货商', as, page: `${pages}/supplierList?gldealerId=${dealers.prospect}` },
    { text: '我的地址', as: 'provider', page: '/sfa/pages/myCenter/addList?mycenter=true' },
    {
      text: '添加收货地址',
      as: 'provider',
      page: `${pages}/editAdd?mycenter=true`,
      handOver: { addSfaDealerDeliverdealerId: dealers.provider },
    },
    {
      text: '编辑收货地址',
      as: 'provider',
      page: `${pages}/editAdd?bianji=true&mycenter=true`,
      handOver: { addSfaDealerDeliver: addressesOf(world, dealerOf(world, dealers.provider)!).at(-1) },
    },
  ],
} satisfies Area
