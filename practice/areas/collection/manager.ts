import { sum } from '@/common/values/numbers'
import { listRow, monthOf } from '../../oldBatteries/orderReplies'
import { isIn, type OutOrder, type states } from '../../oldBatteries/orders'
import { allUnits, providerOf } from '../../oldBatteries/partners'
import { managerRow, monthAmounts } from '../../oldBatteries/transferReplies'
import { isTransferIn, type transferStates } from '../../oldBatteries/transfers'
import { signedIn, unitOf, type Unit } from '../../oldBatteries/units'
import { cutPage, no, ok, type Area, type World } from '../../practice'
import { makeRecord } from '../../samples'
import { idsOf, makeAccounts, type PracticeUser } from '../../users'

/** The one sample manager is in charge of every unit. */
const asManager = (answer: (fields: Record<string, string>, world: World) => unknown) =>
  signedIn((fields, world, { userId, userType }) =>
    userType === 'YWJL' && userId === fields.managerId ? answer(fields, world) : no('业务经理不存在'),
  )

/** A tab holds the states that read as its title. */
const tabs: Record<string, (keyof typeof states)[]> = {
  10: ['open', 'received'],
  30: ['complete'],
  '-10': ['void', 'refused'],
}
const transferTabs: Record<string, (keyof typeof transferStates)[]> = {
  10: ['toShip', 'inTransit', 'toStore'],
  30: ['done'],
  '-10': ['void'],
}

/** An outlet of the recycling log-in has no sales account, but is known to its manager under such an id too. */
const salesIdOf = (world: World, unit: Unit) =>
  unit.sfaUserId ?? (world.recyclingUnits.has(unit.id) ? idsOf(unit.id).sales : '')

const orderList = asManager((fields, world) => {
  const all = [...world.outOrders.values()]
  const transfers = [...world.transfers.values()]
  const tab = tabs[fields.outStatus]
  const rows = [
    ...all
      .filter(order => !tab || isIn(order, ...tab))
      .map(order => ({ ...listRow(world, order, all), orderType: 'OUT', sfaUserId: salesIdOf(world, order.seller) })),
    ...transfers.filter(it => !tab || isTransferIn(it, ...transferTabs[fields.outStatus])).map(managerRow),
  ].sort((one, other) => other.outAddTime.localeCompare(one.outAddTime) || Number(other.outId) - Number(one.outId))
  return ok(
    cutPage(rows, fields).map(row => {
      const order = all.find(other => monthOf(other) === row.outAddMonth)
      const ofOrders = order && listRow(world, order, all)
      const { settled, open } = monthAmounts(transfers, row.outAddMonth)
      return {
        ...row,
        monthTotalActualPrice: sum(ofOrders?.monthTotalActualPrice, settled).toNumber(),
        monthTotalPrice: sum(ofOrders?.monthTotalPrice, open).toNumber(),
      }
    }),
  )
})

const unitOfUser = (world: World, userId: string) =>
  unitOf(world, world.users.get(userId)?.accounts.battery?.userCompanyId)

function accountRow(world: World, { record }: PracticeUser) {
  const shop = record.userType === 'ZDS' && unitOfUser(world, record.userId)
  return {
    user_id: record.userId,
    user_record_name: record.userRecordName,
    user_record_simple_name: record.userRecordName?.replace(/(股份)?有限公司$/, ''),
    user_contact_name: record.userContactName,
    user_contact_phone: record.userContactPhone,
    user_address: record.userAddress,
    user_status: String(record.userStatus),
    p_is_recovery: shop && !providerOf(world, shop) ? '-1' : '1',
  }
}

/** Shops without a provider stand first. */
const accountList = asManager(({ userType, searchKey = '' }, world) => {
  if (userType !== 'FWS' && userType !== 'ZDS') return no('用户类型不正确')
  const isFound = ({ record }: PracticeUser) =>
    record.userType === userType &&
    [record.userRecordName, record.userContactName, record.userContactPhone].some(text => text?.includes(searchKey))
  const rows = [...world.users.values()].filter(isFound).map(user => accountRow(world, user))
  return ok(rows.sort((one, other) => Number(one.p_is_recovery) - Number(other.p_is_recovery)))
})

/** The order list names the shop by its sales id, the account list by its user id. */
const assign = asManager(({ vlmUserId, parentUserId }, world) => {
  const shop =
    unitOfUser(world, vlmUserId) ?? allUnits(world).find(unit => vlmUserId && salesIdOf(world, unit) === vlmUserId)
  if (shop?.platform !== 'HSWD') return no('终端商不存在')
  const record = world.users.get(parentUserId)?.record
  const provider = unitOfUser(world, parentUserId)
  if (record?.userType !== 'FWS' || !provider) return no('服务商不存在')
  if (String(record.userStatus) !== '1') return no('该服务商已锁定')
  // A shop's first link names its provider; an outlet keeps its other centres.
  const replaced = [providerOf(world, shop)?.id, provider.id]
  const kept = world.centreLinks.filter(({ hswdId, sczxId }) => hswdId !== shop.id || !replaced.includes(sczxId))
  world.centreLinks = [{ hswdId: shop.id, sczxId: provider.id }, ...kept]
  return ok(1)
})

const campaignReport = asManager((_fields, { outOrders }) => {
  const orders = [...outOrders.values()].filter(order => order.cards.length && !isIn(order, 'void', 'refused'))
  const complete = orders.filter(order => isIn(order, 'complete'))
  const unitsAs = (side: 'seller' | 'buyer') => new Set(orders.map(order => order[side].id)).size
  const cardsOf = (some: OutOrder[]) => some.flatMap(order => order.cards).length
  const rewardOf = (some: OutOrder[]) => sum(...some.map(order => order.krqPrice)).toNumber()
  const lines = orders.flatMap(order => order.receipt?.lines ?? order.lines)
  return ok({
    zds_count: unitsAs('seller'),
    fws_count: unitsAs('buyer'),
    warranty_count: sum(...lines.map(line => line.og_goods_num)).toNumber(),
    occupy_count: cardsOf(orders) - cardsOf(complete),
    complete_count: cardsOf(complete),
    order_count: orders.length,
    reward_price: rewardOf(orders),
    pay_price: rewardOf(complete),
  })
})

function sampleAccounts(): PracticeUser[] {
  const shop = makeRecord('100241', 'ZDS', {
    name: '邓秋实',
    firm: '孝南区秋实汽车养护中心',
    phone: '13800000091',
    district: 420902,
    address: '孝南区槐荫大道 218 号',
  })
  const locked = makeRecord(
    '100141',
    'FWS',
    {
      name: '谭永年',
      firm: '孝感永年电源商贸有限公司',
      phone: '13800000092',
      district: 420902,
      address: '孝南区北京路 56 号',
    },
    { userStatus: -1, userSaleType: 'PF', userClass: '二批商' },
  )
  return [
    {
      account: 'unassignedShop',
      note: '还没有回收服务商',
      record: shop,
      accounts: makeAccounts(shop, 'HSWD', {}),
      menu: 'shop',
    },
    { record: locked, accounts: makeAccounts(locked, 'SCZX'), menu: 'provider' },
  ]
}

const pages = '/recycle/pages/YWJLpage'

export default {
  title: '旧电回收',
  after: ['oldBatteries'],
  accounts: sampleAccounts,
  endpoints: {
    'battery outOrderAppController/queryManagerOrderList': orderList,
    'battery outOrderAppController/managerVlmuserList': accountList,
    'battery outOrderAppController/updateBatteryParentRecord': assign,
    'battery outOrderAppController/queryActWarrantReport': campaignReport,
  },
  links: [
    { text: '业务经理：旧电订单', as: 'manager', page: `${pages}/orderList` },
    { text: '业务经理：选择回收服务商', as: 'manager', page: `${pages}/fwslist?vlmUserId=100241` },
    { text: '业务经理：服务商列表', as: 'manager', page: `${pages}/userlist` },
    { text: '业务经理：终端商列表', as: 'manager', page: `${pages}/userlist?type=ZDS` },
    { text: '业务经理：选择服务商去报备', as: 'manager', page: `${pages}/userlist?statusType=1` },
    { text: '业务经理：活动数据统计', as: 'manager', page: `${pages}/hddata` },
  ],
} satisfies Area
