/*
 * Backs the form by which a sales rep adds or edits a customer. The form reads brands and streets,
 * may look for customers with the same name or mobile number, and then sends everything to save. A
 * customer lives in two maps under one id: salesDealers holds the party itself, customers the rep,
 * the suppliers and the form's details. save keeps both in step, with newCustomer creating the
 * pair.
 */
import { dictionaryOf, ok, timeText, type Area, type World } from '../../practice'
import { areaFields } from '../../samples'
import { answer, partsOf } from '../../sales/answer'
import { segmentText } from '../../sales/customers'
import { customersOf, dealerOf, dealerRecord, dealers, repIdOf } from '../../sales/dealers'
import { noDealer } from '../../sales/placing'

const noRep = '业务员不存在'

/** An id begins with its district's; those that end in 005 are the towns that the practice map answers. */
const streets = [
  { street_id: '420102005', street_name: '大智街道' },
  { street_id: '420102006', street_name: '一元街道' },
  { street_id: '420103005', street_name: '民意街道' },
  { street_id: '420106005', street_name: '中南路街道' },
]

const brands = ['Karsto', 'Orvel', '远驰', '其他', 'ZV', '劲航']

/**
 * The request fields that save copies into a customer's details. A form field that is not named
 * here is dropped silently; supplierIds is left out because it has its own place on the customer.
 */
const storedFields = [
  ...['dealerType', 'dealerName', 'dealerContactName', 'dealerContactMobile', 'dealerAddress', 'dealerAreaId'],
  ...['dealerAddressLatitude', 'dealerAddressLongitude', 'dealerSubType', 'dealerBrand', 'dealerFields'],
  ...['dealerMainField', 'recoverFlow', 'imgData', 'dealerStatus'],
]

function newCustomer(world: World, repId: string) {
  // Counts on from the size of the map: with 3 customers the next id is 391004. Ids stay distinct
  // just as long as customers are not removed.
  const id = String(391001 + world.customers.size)
  // The blank values are placeholders that save overwrites in the same request.
  world.salesDealers.set(id, {
    id,
    dealerId: id,
    name: '',
    type: '',
    contact: '',
    mobile: '',
    districtId: 0,
    address: '',
  })
  world.customers.set(id, { repId, classify: '1', supplierIds: [], addTime: timeText() })
  return id
}

const save = answer((fields, world) => {
  const repId = repIdOf(world, fields.userId)
  if (!repId) return noRep
  if (!fields.dealerName || !fields.dealerContactMobile) return '客户信息不完整'
  // This check has to come before the next step, because newCustomer writes to the world and a
  // refusal after it would leave a blank customer behind.
  const street = streets.find(({ street_id }) => street_id === fields.dealerAreaId)
  if (!street) return '所在街道不在管辖片区内'
  const dealer = dealerOf(world, fields.dealerId || newCustomer(world, repId))
  const customer = world.customers.get(dealer?.id ?? '')
  if (!dealer || !customer) return noDealer

  // The first six digits of a street id are its district: 420106005 gives 420106.
  const districtId = Number(street.street_id.slice(0, 6))
  const area = areaFields(districtId)
  Object.assign(dealer, {
    name: fields.dealerName,
    type: fields.dealerType,
    contact: fields.dealerContactName,
    mobile: fields.dealerContactMobile,
    address: fields.dealerAddress,
    districtId,
  })
  // Replaces the whole list of suppliers. An unknown id yields an empty array, which flatMap
  // drops, so it is skipped without an error.
  customer.supplierIds = partsOf(fields.supplierIds).flatMap(id => dealerOf(world, id)?.id ?? [])
  // Order matters: stored details come first, the entered fields replace them, and the area names
  // derived from the street win over both.
  customer.details = {
    ...customer.details,
    ...Object.fromEntries(Object.entries(fields).filter(([name]) => storedFields.includes(name))),
    provId: area.provinceId,
    provName: area.provinceName,
    cityId: area.cityId,
    cityName: area.cityName,
    areaId: area.userAreaId,
    areaName: area.districtName,
    segmentForm: segmentText(fields.dealerSubType),
    deleteStatus: '1',
  }
})

/**
 * Looks for the exact name among this rep's own customers. The customer being edited is left out,
 * or it would be reported as its own duplicate.
 */
const byName = answer(({ dealerId, dealerName, managerId }, world) => {
  const repId = repIdOf(world, managerId)
  if (!repId) return noRep
  const records = customersOf(world, repId).map(dealer => dealerRecord(world, dealer))
  return ok(records.filter(record => record.dealerName === dealerName && record.dealerId !== dealerId))
})

/**
 * Unlike the check by name, this one covers the customers of every rep. The assertion relies on
 * each key in customers having a dealer.
 */
const byMobile = answer(({ dataDealer }, world) => {
  const records = [...world.customers.keys()].map(id => dealerRecord(world, dealerOf(world, id)!))
  return ok(records.filter(record => record.dealerContactMobile === dataDealer))
})

const as = 'fieldrep'
const form = '/sfa/pages/customerList/customerAdd'

export default {
  title: '工作台与我的',
  after: ['workstation/customers'],
  dictionaries: { 'sfa dealerBrand': brands.map(name => [name, name]) },
  start(world) {
    // The default stands before the spread, so a customer that already has a street keeps it. The
    // samples must be in the world by then.
    for (const customer of world.customers.values())
      customer.details = { dealerAreaId: streets[0].street_id, ...customer.details }
  },
  endpoints: {
    'sfa common/queryDic': ({ fields }, world) =>
      ok(dictionaryOf(world, 'sfa', fields.code).map(({ code, name }) => ({ dic_value: code, dic_name: name }))),
    'sfa common/queryYWGXStreet_onlyStreet': ({ fields }, world) => ok(repIdOf(world, fields.userId) ? streets : []),
    'sfa sfaDealer/addSfaDealer': save,
    'sfa sfaDealer/checkSfaDealer': byName,
    'sfa sfaDealer/querySfaDealerDtoList': byMobile,
  },
  links: [
    { text: '新增客户', as, page: form },
    { text: '编辑客户', as, page: `${form}?dealerId=${dealers.shop}` },
  ],
} satisfies Area
