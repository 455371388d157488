/*
 * Makes up purchases, delivery addresses and points for the people of the practice world.
 * Purchases come from one fixed table, whose ages are turned into times at each call, so every
 * shop or provider has the same history under ids of its own. The dealer or member id is first
 * traced back to a user through idsOf; an unknown one gives an empty list, or false for the
 * wallet.
 */
import { timeText, type World } from '../practice'
import { idsOf } from '../users'

const day = 86_400_000

/** Who has a shop's or provider's id on the sales backend, or on the points platform. */
const owner = ({ users }: World, platform: 'sales' | 'points', id: string) =>
  [...users.values()].find(({ record }) => idsOf(record.userId)[platform] === id)

/**
 * The last part of a row is spread over the finished order, so it can replace the counts as well
 * as add fields.
 */
const states: [days: number, orderType: string, orderStatus: string, more: object][] = [
  [0, 'ZD_DELI', '10', { actId: 1, supperScope: '300101,300104,300131' }],
  [2, 'MOBILE', '10', {}],
  [5, 'ZD_DELI', '20', { supperName: '武汉骏途蓄电池服务有限公司', sendCount: 0 }],
  [9, 'VISIT_DELI', '30', { supperName: '武汉骏途蓄电池服务有限公司', goodsCount: 1280, sendCount: 1265 }],
  [16, 'VISIT_STAT', '40', { supperName: '武汉骏途蓄电池服务有限公司' }],
  [27, 'ZD_DELI', '-10', {}],
  [41, 'ZD_DELI', '40', { actId: 1, supperName: '湖北楚天新能源蓄电池销售服务集团有限公司', sendCount: 36 }],
  [58, 'MOBILE', '0', {}],
  [75, 'ZD_DELI', '5', {}],
  [104, 'VISIT_DELI', '40', { supperName: '武汉骏途蓄电池服务有限公司' }],
]

/** The batteries that a shop or provider bought in a range of time. */
export function purchasesOf(world: World, fields: Record<string, string>) {
  // Both dates are needed: a missing one makes its comparison false, and no order is left. The
  // limits themselves are included.
  const { dealerId, submitDateStart, submitDateEnd } = fields
  if (!owner(world, 'sales', dealerId)) return []
  return states
    .map(([days, orderType, orderStatus, more], at) => {
      // The filter below compares these times as text, so the limits must be written the way
      // timeText writes them.
      const submitTime = timeText(Date.now() - days * day)
      // The row's place makes the id: the first row of dealer X is X01, the tenth X10. Inserting a
      // row in the middle renumbers those after it.
      const orderId = dealerId + String(at + 1).padStart(2, '0')
      const orderNo = `XD${submitTime.replace(/\D/g, '').slice(0, 8)}${orderId}`
      // The count falls by 3 with each row, from 36 to 9 in the tenth; a thirteenth would reach 0.
      // The fourth row replaces its 27 by 1280.
      const counts = { goodsCount: 36 - 3 * at, sendCount: 0 }
      return { orderId, orderNo, orderType, orderStatus, submitTime, ...counts, ...more }
    })
    .filter(({ submitTime }) => submitTime >= submitDateStart && submitTime <= submitDateEnd)
}

export function addressesOf(world: World, dealerId: string) {
  // Area and position come from the user's own record, so both addresses share them and differ
  // only in contact and place.
  const record = owner(world, 'sales', dealerId)?.record
  if (!record) return []
  const { provinceName, cityName, districtName, userAreaId } = record
  const address = (deliverId: string, name: string, mobile: string, place: string) => ({
    deliverId: `${dealerId}${deliverId}`,
    dealerId,
    dealerContactName: name,
    dealerContactMobile: mobile,
    dealerAddress: `${provinceName}${cityName}${districtName}${place}`,
    dealerAreaId: userAreaId,
    provName: provinceName,
    cityName,
    areaName: districtName,
    dealerAddressLongitude: record.userLng,
    dealerAddressLatitude: record.userLat,
  })
  return [
    address('1', '仓库 李师傅', '13900000301', '物流园 3 号仓库'),
    address('2', '门店收货', '13900000302', '汽配城 A 区 17 号，送货请提前半小时电话联系，货车从北门进'),
  ]
}

const entries: [days: number, text: string, points: number][] = [
  [0, '质保卡录入：Karsto启停蓄电池 AGM60-L2', 120],
  [1, '积分抽奖', -50],
  [6, '年度销售目标达成奖励', 1286000],
  [33, '兑换：车载充气泵（便携款）× 2', -3600],
  [80, '新会员注册', 500],
]

/** The points of a member, the newest first. */
export const pointsLog = () =>
  entries.map(([days, d_operate_info, d_operate_value]) => ({
    d_operate_info,
    d_operate_time: timeText(Date.now() - days * day),
    d_operate_value,
  }))

export function pointsTotals() {
  // Skips the first two parts of each entry. The gains make 1286620, and the 3650 spent leave
  // 1282970.
  const points = entries.map(([, , value]) => value)
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
  return { ZJF: sum(points.filter(value => value > 0)), dWalletIntegral: sum(points) }
}

export const hasWallet = (world: World, memberId: string) => Boolean(owner(world, 'points', memberId))
