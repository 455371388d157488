/*
 * Records a rep's store visits and serves them back as details, lists and open visits. Signing in
 * creates an entry in world.storeVisits, later saves merge form values into it, and signing out
 * stamps the end time and copies some of the form to the customer. A visit without signOutTime is
 * open, and the customer's details carry its visitId until sign-out empties it. Saving and signing
 * out therefore need the visitId that signing in returned.
 */
import { cutPage, ok, timeText, type Area, type World } from '../../practice'
import { answer, fits, isFound, type Fields } from '../../sales/answer'
import { metresTo, sampleCustomers } from '../../sales/customers'
import { dealerOf, dealerRecord, dealers, repIdOf } from '../../sales/dealers'
import { noDealer } from '../../sales/placing'
import { addVisitSamples, sampleVisits, type StoreVisit } from '../../sales/visits'

const noRep = '业务员不存在'
const noVisit = '拜访记录不存在'

/**
 * Only these request fields enter a visit's form; ids and status flags sent along with them are
 * dropped by formOf.
 */
const formFields = [
  ...['dealerBrand', 'shopSales', 'companySales', 'canRecover', 'recoverPrice', 'supplyPrice'],
  ...['bannerPics', 'goodsPics', 'decoratePics', 'visitRemark'],
]
/**
 * Fields the request does not send are missing from the result too, so merging it into a form
 * keeps the earlier values.
 */
const formOf = (fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([name]) => formFields.includes(name)))

const customerOf = (world: World, dealerId: string) => world.customers.get(dealerOf(world, dealerId)?.id ?? '')
/**
 * The lookup is asserted, so each stored visit needs a customerId that dealerOf can resolve.
 */
const recordOf = (world: World, visit: StoreVisit) => dealerRecord(world, dealerOf(world, visit.customerId)!)
/**
 * The status is derived from signOutTime and not stored, so the two cannot disagree: '1' is open,
 * '2' is signed out.
 */
const statusOf = (visit: StoreVisit) => (visit.signOutTime ? '2' : '1')

/**
 * Newest first. Comparing the times as text works because they run from the year down to the
 * smaller units.
 */
const visitsOf = (world: World, repId: string) =>
  [...world.storeVisits.values()]
    .filter(visit => visit.repId === repId)
    .sort((one, other) => other.signInTime.localeCompare(one.signInTime))

/**
 * Each check returns its message before anything is written, so a refused sign-in leaves the
 * visits and the customer as they were.
 */
function signIn(fields: Fields, world: World, repId: string) {
  const dealer = dealerOf(world, fields.dealerId)
  const customer = customerOf(world, fields.dealerId)
  if (!dealer || !customer) return noDealer
  // Number gives NaN for a missing latitude and 0 for '0'; both are falsy and count as having no
  // position.
  if (!Number(customer.details?.dealerAddressLatitude))
    return '未获取到该门店定位信息，请维护完整客户定位后，再进行拜访操作'
  if (!Number(fields.visitSignInLat)) return '未获取到签到位置'
  // With 3 visits stored the next id is '950004'. This relies on visits not being removed from the
  // map, or an id would be given out twice.
  const visitId = String(950001 + world.storeVisits.size)
  const signInTime = timeText()
  world.storeVisits.set(visitId, { visitId, repId, customerId: dealer.id, signInTime, form: formOf(fields) })
  // From here on the customer points to the open visit. The visitTime set below is also what the
  // month report reads to count visited customers.
  customer.details = { ...customer.details, visitId }
  customer.visitTime = signInTime
  return ok({ visitId })
}

const store = answer((fields, world) => {
  const repId = repIdOf(world, fields.managerId)
  if (!repId) return noRep
  // Signing in has to branch off first, as there is no visit to look up yet.
  if (fields.visitSignInStatus === '1') return signIn(fields, world, repId)
  const visit = world.storeVisits.get(fields.visitId)
  // An unknown visitId and another rep's visit end alike: without a visit the left side is
  // undefined, which never equals the repId found above.
  if (visit?.repId !== repId) return noVisit
  // A signed-out visit is final, and its form takes no more changes.
  if (visit.signOutTime) return '该拜访已签退'
  // The merge comes before the sign-out step, so values sent together with the sign-out also reach
  // the customer.
  Object.assign(visit.form, formOf(fields))
  if (fields.visitSignOutStatus === '1') {
    visit.signOutTime = timeText()
    const customer = world.customers.get(visit.customerId)!
    const { dealerBrand, recoverPrice, shopSales, companySales, decoratePics: imgData } = visit.form
    // decoratePics is stored under the name imgData, and the empty visitId ends the link to the
    // open visit.
    customer.details = { ...customer.details, dealerBrand, recoverPrice, shopSales, companySales, imgData, visitId: '' }
  }
  return ok({ visitId: visit.visitId })
})

const detail = answer(({ visitId }, world) => {
  const visit = world.storeVisits.get(visitId)
  if (!visit) return noVisit
  const [customer, { form }] = [recordOf(world, visit), visit]
  // visit_status is a number here but text in the lists, and missing sales figures go out as the
  // text 'null'.
  return ok({
    visit_id: visitId,
    dealer_id: customer.dealerId,
    dealer_name: customer.dealerName,
    dealer_address: customer.dealerAddress,
    dealer_type: customer.dealerType,
    dealer_contact_name: customer.dealerContactName,
    dealer_contact_mobile: customer.dealerContactMobile,
    visit_status: Number(statusOf(visit)),
    visit_sign_in_time: visit.signInTime,
    visit_sign_out_time: visit.signOutTime ?? null,
    dealer_brand: form.dealerBrand,
    shop_sales: form.shopSales ?? 'null',
    company_sales: form.companySales ?? 'null',
    can_recover: form.canRecover,
    recoverPrice: form.recoverPrice,
    supplyPrice: form.supplyPrice,
    decorate_pics: form.decoratePics,
    banner_pics: form.bannerPics,
    goods_pics: form.goodsPics,
    visit_remark: form.visitRemark,
  })
})

/**
 * The common row for all lists; olderRow renames its fields for the answer without paging.
 */
const listRow = (world: World, visit: StoreVisit) => ({
  visitId: visit.visitId,
  dealerName: recordOf(world, visit).dealerName,
  visitDate: visit.signInTime.slice(0, 10),
  visitStatus: statusOf(visit),
  visitSignInTime: visit.signInTime,
  visitSignOutTime: visit.signOutTime,
  visitRemark: visit.form.visitRemark,
  orderNum: [...world.salesOrders.values()].filter(order => order.visitId === visit.visitId).length,
})

function olderRow(row: ReturnType<typeof listRow>) {
  // Replacing the space with T gives Date.parse the ISO form. A visit from 09:10:00 to 09:42:30
  // yields '09:10-09:42' and 32 whole minutes; an open one is measured up to now, and its text
  // ends after the dash.
  const [from, to] = [row.visitSignInTime, row.visitSignOutTime ?? timeText()].map(time => time.replace(' ', 'T'))
  return {
    visit_id: row.visitId,
    dealer_name: row.dealerName,
    visit_date: row.visitDate,
    visit_status: row.visitStatus,
    visit_remark: row.visitRemark,
    orderNum: row.orderNum,
    timetxt: `${from.slice(11, 16)}-${row.visitSignOutTime?.slice(11, 16) ?? ''}`,
    timedate: Math.floor((Date.parse(to) - Date.parse(from)) / 60000),
  }
}

const list = answer((fields, world) => {
  const repId = repIdOf(world, fields.userId)
  if (!repId) return noRep
  const { visitDateStart: first, visitDateEnd: last } = fields
  const rows = visitsOf(world, repId)
    .filter(visit => {
      // Type '2' asks for one dealer's visits and skips the other filters.
      if (fields.type === '2') return visit.customerId === dealerOf(world, fields.dealerId)?.id
      const { dealerName, dealerContactName, dealerAddress, dealerType } = recordOf(world, visit)
      // Cut to the day so that the last day is included: '2024-08-15 17:00:00' as a whole would
      // sort after '2024-08-15'.
      const day = visit.signInTime.slice(0, 10)
      return (
        isFound(fields.cusInfo, [dealerName, dealerContactName, dealerAddress]) &&
        fits(fields.dealerType, dealerType) &&
        (!first || (day >= first && day <= last))
      )
    })
    .map(visit => listRow(world, visit))
  // A request with a page gets that slice and the full count; without one, type '2' gets plain
  // rows and the rest get the older shape.
  if (fields.page) return ok(cutPage(rows, fields), { total: rows.length })
  return ok(fields.type === '2' ? rows : rows.map(olderRow))
})

const openVisits = answer(({ managerId }, world) => {
  const repId = repIdOf(world, managerId)
  if (!repId) return noRep
  const open = visitsOf(world, repId).filter(visit => !visit.signOutTime)
  return ok(open.map(visit => ({ dealerId: recordOf(world, visit).dealerId })))
})

const isInDistance = answer(({ dealerId, visitSignOutLat, visitSignOutLng }, world) => {
  const customer = customerOf(world, dealerId)
  // A distance that cannot be worked out counts as infinite and so as too far. The limit is
  // exclusive: exactly 1000 metres gives false.
  return customer ? ok((metresTo(customer, visitSignOutLat, visitSignOutLng) ?? Infinity) < 1000) : noDealer
})

const as = 'fieldrep'
const pages = '/sfa/pages/customerVisit'
const visit = `${pages}/clientVisit`

export default {
  title: '工作台与我的',
  after: ['workstation/customers'],
  start: addVisitSamples,
  endpoints: {
    'sfa visit/addVisitList': store,
    'sfa visit/visitDetail': detail,
    'sfa visit/queryVisitList': list,
    'sfa visit/haveNotSingOutVistInfo': openVisits,
    'sfa visit/isInDistance': isInDistance,
  },
  links: [
    { text: '客户拜访：列表', as, page: `${pages}/cVisitListNew` },
    { text: '客户拜访：进店', as, page: `${visit}?id=${dealers.shop}` },
    { text: '客户拜访：客户在 5 公里外', as, page: `${visit}?id=${sampleCustomers.far}` },
    { text: '客户拜访：客户没有定位', as, page: `${visit}?id=${sampleCustomers.withoutPosition}` },
    { text: '客户拜访：已拜访', as, page: `${visit}?visitId=${sampleVisits.withDelivery}` },
    { text: '客户拜访：旧版入口', as, page: `${pages}/customerVisit` },
    { text: '拜访记录：旧版列表', as, page: `${pages}/cVisitList` },
  ],
} satisfies Area
