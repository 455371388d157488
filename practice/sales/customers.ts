/*
 * Fills the practice world with a rep's customers around a fixed phone position, and measures how
 * far a customer is from a given point. `addCustomerSamples` first adds the missing dealers with
 * their customer entries, then walks over all customers, older ones included, to set entry time
 * and details. `metresTo` reads the position from those details, with the same scale that
 * `positionAt` used to write it.
 */
import { daysAgo, lately, type World } from '../practice'
import { areaFields } from '../samples'
import { dealerOf, dealers, fieldRep, type Customer } from './dealers'

/** Where the practice map puts the phone. */
export const phonePlace = { latitude: 30.59276, longitude: 114.30525 }

export const segments = [
  { path_subnumber: '101', segment_form: '乘用车维修店', largeForm: '零售' },
  { path_subnumber: '102', segment_form: '商用车维修店', largeForm: '零售' },
  { path_subnumber: '103', segment_form: '轮胎店', largeForm: '零售' },
  { path_subnumber: '104', segment_form: '蓄电池专卖店', largeForm: '零售' },
  { path_subnumber: '201', segment_form: '汽配批发商', largeForm: '批发' },
  { path_subnumber: '202', segment_form: '蓄电池批发商', largeForm: '批发' },
]

export const segmentText = (code: string | undefined) =>
  segments.find(segment => segment.path_subnumber === code)?.segment_form ?? ''

/**
 * These are the ids of the last three `names`: 24 names from 390012 on end at 390035. A shorter
 * list would leave them without a customer.
 */
export const sampleCustomers = {
  /** 5 km from the phone. */
  far: '390033',
  withoutPosition: '390034',
  unsubmitted: '390035',
}

const metresPerDegree = 111320
/**
 * A degree of longitude shrinks with the cosine of the latitude: here the factor is about 0.861,
 * so 0.01 degrees east is some 958 m instead of 1113 m.
 */
const narrowing = Math.cos((phonePlace.latitude * Math.PI) / 180)

/** Nothing when either has no position. */
export function metresTo({ details = {} }: Customer, latitude: unknown, longitude: unknown) {
  // A missing field or the text "null" becomes NaN and an empty text 0; both count as no position,
  // and so does a true coordinate of 0.
  const degrees = [details.dealerAddressLatitude, details.dealerAddressLongitude, latitude, longitude].map(Number)
  if (!degrees.every(Boolean)) return undefined
  return Math.hypot(degrees[0] - degrees[2], (degrees[1] - degrees[3]) * narrowing) * metresPerDegree
}

/** So far from the phone, each turn in another direction. */
const positionAt = (metres: number, turn: number) => ({
  dealerAddressLatitude: (phonePlace.latitude + (metres * Math.cos(turn * 2.4)) / metresPerDegree).toFixed(6),
  dealerAddressLongitude: (
    phonePlace.longitude +
    (metres * Math.sin(turn * 2.4)) / metresPerDegree / narrowing
  ).toFixed(6),
})

const names =
  '鑫源 顺发 通达 永盛 金桥 华信 恒通 万里 安捷 宝骏 东方 联众 兴隆 远航 瑞丰 德邦 天成 广源 福运 明辉 中泰 盛达 佳和 新锐'
const streets = ['中山大道', '沿江大道', '黄浦大街', '解放大道']
const trades = ['汽修厂', '卡车服务站', '轮胎行', '电瓶店', '汽配商行', '电源商贸']

/** Metres from the phone of the first customers; the others lie 7 km away and further. */
const distances = [120, 800, 1500, 2200, 9000, 38000, 450, 1100, 1900, 2600]

/** Brings the rep's customers to 30, and gives each its record. */
export function addCustomerSamples(world: World) {
  // This id is added below, so its presence shows that the samples are already in.
  if (world.salesDealers.has(sampleCustomers.far)) return
  names.split(' ').forEach((name, at) => {
    const id = String(390012 + at)
    // The size before adding is the place the customer will have in the second pass, so the trade
    // in its name fits its segment there: with 6 customers present, the first name gets 0, and 6 %
    // 6 is 0 too.
    const kind = (world.customers.size + 6) % segments.length
    world.salesDealers.set(id, {
      id,
      dealerId: id,
      name: name + trades[kind],
      type: segments[kind].largeForm === '批发' ? 'PF' : 'LS',
      contact: `${'赵钱孙周吴郑'[at % 6]}${'建国强丽'[at % 4]}`,
      mobile: `139000004${String(at).padStart(2, '0')}`,
      districtId: 420102,
      address: `江岸区${streets[at % streets.length]} ${20 + 13 * at} 号`,
    })
    world.customers.set(id, { repId: fieldRep.userId, classify: String(1 + (at % 5)), supplierIds: [dealers.provider] })
  })
  ;[...world.customers].forEach(([id, customer], at) => {
    // Every customer already in the world needs a dealer that `dealerOf` finds, or this throws.
    const { districtId, type } = dealerOf(world, id)!
    const area = areaFields(districtId)
    const segment = segments[at < 6 && type !== 'PF' ? 0 : at % segments.length]
    // After the ten listed distances the place decides: index 10 lies 7000 m away.
    const metres = id === sampleCustomers.far ? 5000 : (distances[at] ?? 700 * at)
    customer.addTime = at ? daysAgo(1 + 4 * at) : lately(1)
    // Details that a customer already has are spread last and win over these samples.
    customer.details = {
      ...(id === sampleCustomers.withoutPosition
        ? { dealerAddressLatitude: 'null', dealerAddressLongitude: 'null' }
        : positionAt(metres, at)),
      provId: area.provinceId,
      provName: area.provinceName,
      cityId: area.cityId,
      cityName: area.cityName,
      areaId: area.userAreaId,
      areaName: area.districtName,
      dealerSubType: segment.path_subnumber,
      segmentForm: segment.segment_form,
      dealerBrand: at % 4 === 3 ? '信息未获取' : 'Karsto,Orvel',
      dealerFields: at % 2 ? '乘用车' : '乘用车,商用车',
      dealerMainField: '乘用车',
      recoverFlow: '供货商上门回收',
      recoverPrice: at % 3 ? 'null' : '8.6',
      imgData: '0,0,0',
      shopSales: String(30 * (1 + (at % 4))),
      companySales: '20',
      dealerStatus: '1',
      deleteStatus: id === sampleCustomers.unsubmitted ? '0' : '1',
      ...customer.details,
    }
  })
}
