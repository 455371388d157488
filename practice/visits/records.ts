/*
 * Holds the field visits of a practice world and finds the customers they lead to. A visit names
 * its customer by id only; `customerOf` looks among the users of the network first and then among
 * the outsiders. An open visit has status 1 and an empty sign-out time, and `openVisit` finds it
 * by visitor, customer and kind. `addVisit` puts each new visit in front, which keeps the list in
 * order only if visits arrive in order of time, so the samples are sorted once they are in.
 */
import { storedPosition } from '@/common/values/positions'
import type { VisitCustomer, VisitKind, VisitRecord } from '@/customerVisit/visits/records'
import { networkRow } from '../network/shops'
import { hoursAgo, lately, type World } from '../practice'
import { fits, isFound, type Fields } from '../sales/answer'
import { userByAccount, type PracticeUser } from '../users'

/** A visit, with its record under the names of the replies. */
export interface StoredVisit extends VisitRecord {
  visitNo: string
  visitId: string
  visitType: VisitKind
  visitStatus: 1 | 2
  visitorId: string
  visitorName: string
  /**
   * Either a user of the network or an outsider; `customerOf` accepts both.
   */
  visitedUserId: string
  visitSignInTime: string
  visitSignOutTime: string
}

/** A customer outside the network, entered by whoever visits it. */
interface Outsider extends VisitCustomer {
  user_id: string
  ownerId: string
}

declare module '../practice' {
  interface World {
    /** The newest first. */
    fieldVisits: StoredVisit[]
    outsiders: Map<string, Outsider>
    /** Ids of visits and outsiders. */
    lastVisitId: number
  }
}

/** Cities of a session, joined by ",": an empty list holds everybody. */
export const isInArea = ({ record }: PracticeUser, areaIds = '') =>
  !areaIds || areaIds.split(',').includes(String(record.cityId))

export const customerOf = ({ users, outsiders }: World, userId: string | undefined): VisitCustomer | undefined => {
  const user = users.get(userId ?? '')
  // A user goes through `networkRow`, whereas an outsider is the stored object itself, so a change
  // to that one changes the world. An id that neither map knows gives undefined.
  return user ? networkRow(user) : outsiders.get(userId ?? '')
}

export const searched = (row: VisitCustomer, word?: string) =>
  isFound(word, [row.user_record_name, row.user_contact_name, row.user_contact_phone, row.user_address])

/** Providers and shops of the cities that were asked for, as the lists of managers and reps give them. */
export const customersIn = (
  { users }: World,
  { managerAreaId, keyName, userType, userStatus, userAuditStatus }: Fields,
) =>
  [...users.values()]
    .filter(({ record }) => (userType ? record.userType === userType : ['FWS', 'ZDS'].includes(record.userType)))
    .filter(({ record }) => fits(userStatus, record.userStatus) && fits(userAuditStatus, record.userAuditStatus))
    .filter(user => isInArea(user, managerAreaId))
    .map(networkRow)
    .filter(row => searched(row, keyName))

/**
 * Raised before it is read, so the start value is not given out: after 970000 comes '970001'.
 */
export const nextId = (world: World) => String(++world.lastVisitId)

/** A picked point as the stored positions have it. */
export function storedPoint(lat: string, lng: string) {
  const { latitude, longitude } = storedPosition({ longitude: lng, latitude: lat })
  // Six decimals as text, so 30.5995 becomes '30.599500', the form that the sample outsiders have.
  return { user_lat: latitude.toFixed(6), user_lng: longitude.toFixed(6) }
}

/** The number of a visit stands in front of the record that other services know by its id. */
export const openVisit = ({ fieldVisits }: World, visitorId: string, visitedUserId: string, visitType: unknown) =>
  fieldVisits.find(
    visit =>
      visit.visitStatus === 1 &&
      visit.visitorId === visitorId &&
      visit.visitedUserId === visitedUserId &&
      String(visit.visitType) === String(visitType),
  )

export function addVisit(world: World, visit: Omit<StoredVisit, 'visitNo' | 'visitId'>): StoredVisit {
  const visitId = nextId(world)
  // The new id and number come after the spread, so they win over any that a caller passes along.
  const stored = { ...visit, visitId, visitNo: `BF${visitId}` } as StoredVisit
  world.fieldVisits.unshift(stored)
  return stored
}

/** The customers of the samples, and where they lie from a machine without a position. */
export const visited = {
  /** At the door. */
  near: '100215',
  /** A key customer, at most 3 km away. */
  key: '100214',
  /** Some km away. */
  far: '100201',
  dealer: '100121',
}

/**
 * Fixed ids that do not pass through `nextId`. The counter starts at 970000 and needs 10,001 steps
 * to reach the first of them.
 */
export const sampleOutsiders = { near: '980001', unplaced: '980002', dealer: '980003' }

/** An open and a finished visit of each kind, one by somebody else, and one of last week. */
export function addVisitSamples(world: World) {
  if (world.fieldVisits) return
  // Both have to be set before the first `addVisit`, which counts up the one and puts visits into
  // the other.
  world.fieldVisits = []
  world.lastVisitId = 970000
  const of = (account: string) => userByAccount(world, account)?.record
  // Gives a pair for the Map below. Values in `more` come last and replace the defaults, as the
  // dealer does with its type and owner. The provider has to exist, since its id is read for each
  // row.
  const outsider = (user_id: string, more: Partial<Outsider>): [string, Outsider] => [
    user_id,
    {
      user_id,
      ownerId: of('provider')!.userId,
      user_type: 'ZDS',
      user_contact_name: '丁广林',
      user_contact_phone: '13900000501',
      provinceName: '湖北省',
      cityName: '武汉市',
      districtName: '江岸区',
      ...more,
    },
  ]
  world.outsiders = new Map([
    outsider(sampleOutsiders.near, {
      user_record_name: '江岸区老丁补胎',
      user_address: '江岸区沿江大道 160 号',
      user_lat: '30.599500',
      user_lng: '114.312200',
    }),
    outsider(sampleOutsiders.unplaced, {
      user_record_name: '球场路电瓶修理',
      user_address: '江岸区球场路 51 号',
      user_lat: '',
      user_lng: '',
    }),
    outsider(sampleOutsiders.dealer, {
      user_record_name: '汉口北汽配批发',
      user_type: 'JXS',
      user_class: 'JXS',
      user_dealer_nc_no: 'NC420103',
      user_address: '黄陂区汉口北大道 88 号',
      user_lat: '30.601000',
      user_lng: '114.314000',
      ownerId: of('manager')!.userId,
    }),
  ])

  const add = (
    account: string,
    visitType: VisitKind,
    visitedUserId: string,
    hours: number,
    more: VisitRecord,
    open = false,
  ) => {
    const visitor = of(account)
    // An account that this world lacks gets no visit, and no number is used up.
    if (!visitor) return
    // A finished visit lasts 1.35 hours, or 81 minutes: one begun 30 hours ago ends 28.65 hours
    // ago. Its `hours` must therefore be more than 1.35, or the end would lie in the future.
    // `lately` is given days, hence the division by 24.
    addVisit(world, {
      visitType,
      visitStatus: open ? 1 : 2,
      visitorId: visitor.userId,
      visitorName: visitor.userContactName ?? '',
      visitedUserId,
      visitSignInTime: open ? lately(hours / 24) : hoursAgo(hours),
      visitSignOutTime: open ? '' : hoursAgo(hours - 1.35),
      ...more,
    })
  }
  const sales = { goodsSaleCount: '35', purchaseCount: '20', supplyPrice: '60Ah 295元，80Ah 410元' }
  const door = { bannerPics: '9141', storeDisplayPics: '9142', packBoxCodePics: '' }
  const survey = {
    s15: '9141', s1: '120', s2: '35', s3: '其他,骆驼', s4: '风帆', s5: '利润更高,门店要求主推', s61: '9142', s62: '', s63: '',
    s7: '随要随送', s8: '45', s9: '电导仪', s10: '是', s11: '三个月', s12: '次日', s13: '一般', s14: '老板愿意试卖两款启停电池',
  } // prettier-ignore
  const oilDealer = {
    purchaseCount: '62', zdCount: '85', monthZdCount: '30', jxsMonthAvgShipment: '12', addZdCount: '0', zdPayedCount: '30天',
    oliPersonnelRatio: '1人专职', batteryActiveZdCount: '26', visitGoal: '库存盘点,新品推广', todayFinishItem: '完成盘点',
    todayOtherFinishItem: '机油库存偏高', nextVisitPlanGoal: '带样品拜访前十终端', otherVisitGoal: '',
    vlmVisitShipmentGoods: [{ goodsModel: '5W-30 4L', goodsInventory: '40', monthSaleCount: '18' }, { goodsModel: '5W-40 4L', goodsInventory: '22', monthSaleCount: '9' }],
  } // prettier-ignore
  const oilShop = {
    hasReplenishment: 0, replenishmentAmount: '1680', replenishmentAttachment: '9141,9142', visitRemark: '补货两箱，陈列靠近收银台',
  } // prettier-ignore
  const goal = {
    userClass: '电工电器店',
    visitGoal: '新品推广',
    bannerPics: '9141',
    krGoodsInventory: '',
    competingGoodsNote: '',
  }

  add('provider', 1, visited.far, 30, {
    ...sales,
    ...door,
    visitRemark: '本月主推AGM电池，客户反馈价格略高，约定下周再来谈陈列位置和铺货数量',
  })
  add('provider', 1, visited.near, 200, { ...sales, ...door, visitRemark: '八天前的拜访' })
  add('employee', 1, visited.near, 4, { ...sales, ...door, visitRemark: '' }, true)
  add('provider', 5, visited.key, 52, survey)
  add('provider', 5, '100220', 3, { ...survey, s14: '' }, true)
  add('manager', 2, '100216', 26, { ...goal, visitRemark: '农忙前备货' })
  add('manager', 2, visited.dealer, 5, { ...goal, userClass: '二批商', visitRemark: '' }, true)
  add('rep', 2, visited.far, 27, { ...goal, visitRemark: '了解竞品价格' })
  add('oilrep', 3, '100104', 50, oilDealer)
  add('oilrep', 4, visited.near, 28, oilShop)
  // The spreads copy one level only, so both visits made from `oilDealer` hold the same
  // `vlmVisitShipmentGoods` list. Replace that list in a visit rather than change it in place.
  add('oilrep', 3, visited.dealer, 2, { ...oilDealer, nextVisitPlanGoal: '' }, true)
  add('oilrep', 4, visited.far, 1.5, { ...oilShop, visitRemark: '' }, true)
  // The calls above are not in order of time: the first visit is 30 hours old and the second 200.
  // Comparing the times as text works as long as the year stands first and every part has a fixed
  // width.
  world.fieldVisits.sort((one, other) => other.visitSignInTime.localeCompare(one.visitSignInTime))
}
