/*
 * Builds the fixed people and firms of the practice backend, each with a master record from
 * makeRecord and the accounts derived from it. sampleUsers makes the service provider first and
 * passes it to the builders of those who depend on it, which take its user id as their parent.
 * People without a shop get empty accounts and, for the most part, a role instead. Other samples
 * look users up by their account name, so renaming 'provider', 'shop' or 'manager' breaks them.
 */
import type { UserType } from '@/common/session/records'
import { makeRecord } from '../samples'
import { idsOf, makeAccounts, makeEmployee, type PracticeUser } from '../users'

/** Somebody without a shop: master record only. */
export const makeStaff = (userId: string, userType: UserType, name: string, phone: string, firm = '') =>
  makeRecord(
    userId,
    userType,
    { name, firm, phone, district: 420103, address: '江汉区建设大道 700 号' },
    { userSaleType: '', userClass: '', userBusiness: '', userDoorImgId: '', userLicenseImgId: '' },
  )

/** Cash for warranty cards. */
const cyActMap = { amount: 5, start_time: '2025-01-01 00:00:00', end_time: '2030-12-31 23:59:59' }

/**
 * The firm on which the shop, the employee, the lost shop and the first of the several accounts
 * hang, through userPid 100101.
 */
function makeProvider(): PracticeUser {
  const record = makeRecord(
    '100101',
    'FWS',
    {
      name: '陈建波',
      firm: '武汉骏途蓄电池服务有限公司',
      phone: '13800000001',
      district: 420103,
      address: '江汉区常青路 88 号骏途汽配园 3 栋 1 层',
    },
    {
      userLng: '114.268735',
      userLat: '30.616482',
      userSaleType: 'PF',
      userClass: '经销商',
      userClassMap: { ydType: '旗舰店,标准店,社区店' },
      multiAreaBrand: 'Karsto锂电,Karsto启停,Orvel',
      isYdJxs: 1,
      userDealerNcNo: 'NC420103',
      userDealerNcName: '武汉骏途蓄电池服务有限公司',
      edMap: { type: '支付到车主', amount: 50000 },
      isED: 1,
      isSign: '1',
      giftNum: 0,
    },
  )
  // customerCityName and customerCityIds are parallel lists, 武汉市 with 420100 and 宜昌市 with 420500,
  // so a city must be added to both at the same place. The tags in cyMenu repeat codes that the
  // provider's menu also has.
  return {
    account: 'provider',
    record,
    accounts: makeAccounts(record, 'SCZX', { dl_top_dealer_status: '1' }),
    menu: 'provider',
    asksCode: true,
    reply: {
      isJxs: 1,
      fbjg: '1',
      customerCityName: '武汉市,宜昌市',
      customerCityIds: '420100,420500',
      cyMenu: [{ menu_tag: 'PSDD' }, { menu_tag: 'DKXD' }, { menu_tag: 'FWSSJD' }, { menu_tag: 'FWSCDBX' }],
      cyActMap,
      ydShow: 1,
      ydSecShow: 1,
      dgdShow: 1,
      dgdShow1: 1,
      hasDiamond: 1,
      QMJH: 1,
      ZZJH: 1,
      zavShow: 1,
    },
  }
}

/**
 * Names its parent in two kinds of id: the record holds the provider's user id, and d_pid the
 * dealer id that idsOf derives from it. Both must change together, or the record and the account
 * would point to different firms.
 */
function makeShop(provider: PracticeUser): PracticeUser {
  const record = makeRecord(
    '100201',
    'ZDS',
    {
      name: '刘敏',
      firm: '江岸区宏顺汽车维修店',
      phone: '13800000002',
      district: 420102,
      address: '江岸区解放大道 1560 号附 6 号',
    },
    {
      userLng: '114.306218',
      userLat: '30.631904',
      userPid: provider.record.userId,
      userRegid: provider.record.userId,
      authAuditStatus: 1,
      edMap: { type: '支付到终端', amount: 8000 },
      isED: 1,
    },
  )
  return {
    account: 'shop',
    record,
    accounts: makeAccounts(record, 'HSWD', { d_pid: idsOf(provider.record.userId).dealer }),
    menu: 'shop',
    reply: { cyActMap },
  }
}

/** Logs in as itself and works with its employer's accounts. */
function makeSampleEmployee(provider: PracticeUser): PracticeUser {
  // makeStaff takes no parent, so userPid is laid over the finished record.
  const record = { ...makeStaff('100102', 'YG', '赵磊', '13800000003'), userPid: provider.record.userId }
  // The spread comes first, so that account, note and record stand whatever makeEmployee returns
  // under these names.
  return {
    ...makeEmployee(provider, record.userId, '赵磊', '13800000003'),
    account: 'employee',
    note: '为服务商骏途工作',
    record,
  }
}

/**
 * Shares the user type FWS with the provider. What sets it apart is 'JZZYD' for its accounts and
 * userIsJzzyd in the reply. It names no parent, so it needs no provider to be built.
 */
function makeTransferPoint(): PracticeUser {
  const record = makeRecord(
    '100103',
    'FWS',
    {
      name: '王立军',
      firm: '石家庄鑫运旧电池集中转运站',
      phone: '13800000009',
      district: 130108,
      address: '裕华区塔北路 212 号物流园 B 区 7 号库',
    },
    {
      userSaleType: 'PF',
      userClass: '二批商',
      userDealerNcNo: 'NC130108',
      edMap: { type: '支付到转运点', amount: 120000 },
      isED: 1,
    },
  )
  return {
    account: 'transferPoint',
    note: '集中转运点',
    record,
    accounts: makeAccounts(record, 'JZZYD', { dl_top_dealer_status: '1' }),
    menu: 'transferPoint',
    reply: { userIsJzzyd: '1', fbjg: '1' },
  }
}

/**
 * Still carries the provider as its parent in userPid, userRegid and d_pid, although the note says
 * that it must choose a new one; isJh is what its record has beyond an ordinary shop's.
 */
function makeLostShop({ record: provider }: PracticeUser): PracticeUser {
  const record = makeRecord(
    '100202',
    'ZDS',
    {
      name: '黄国强',
      firm: '硚口区恒远电瓶经营部',
      phone: '13800000010',
      district: 420104,
      address: '硚口区古田二路 35 号',
    },
    { isJh: 3, userPid: provider.userId, userRegid: provider.userId, userClass: '电工电器店' },
  )
  return {
    account: 'lostShop',
    note: '已流失，要重新选择上级',
    record,
    accounts: makeAccounts(record, 'HSWD', { d_pid: idsOf(provider.userId).dealer }),
    menu: 'shop',
  }
}

/** One phone number, three accounts. */
function makeSeveral({ record: provider }: PracticeUser): PracticeUser[] {
  // Spread into both records, and its name and phone go to the representative too. The three must
  // keep the same phone number, or there is nothing to choose between after login.
  const person = { name: '何志远', phone: '13800000011', district: 420502 }
  const owner = makeRecord(
    '100104',
    'FWS',
    { ...person, firm: '宜昌众联汽配服务部', address: '西陵区东山大道 95 号' },
    { userPid: provider.userId, userSaleType: 'PF', userClass: '二批商' },
  )
  // Hangs on the owner and not on the provider, which makes a chain of three: 100203 below 100104
  // below 100101.
  const shop = makeRecord(
    '100203',
    'ZDS',
    { ...person, firm: '宜昌众联快修店', address: '西陵区东山大道 97 号' },
    { userPid: owner.userId, userRegid: owner.userId },
  )
  return [
    {
      account: 'several',
      note: '一个手机号，登录后选择账号',
      record: owner,
      accounts: makeAccounts(owner, 'SCZX', { d_level: '13', d_pid: idsOf(provider.userId).dealer }),
      menu: 'provider',
    },
    { account: 'severalShop', record: shop, accounts: makeAccounts(shop, 'HSWD', {}), menu: 'shop' },
    {
      account: 'severalRep',
      record: makeStaff('100402', 'BFYWY', person.name, person.phone),
      accounts: {},
      role: 'BFYWY',
    },
  ]
}

/** Users of a single role carry its name in place of accounts, and but for the manager no token. */
function makeRoles(): PracticeUser[] {
  // The punch clock's user is known by the company id that idsOf derives. The user id passed here
  // must be the one given to makeStaff in the same entry.
  const punchClock = (userId: string) => ({ kqdk: 1, kqUser: { userId: idsOf(userId).company } })
  // Where a role is set, it repeats the user type given to makeStaff, so the two change together.
  // The attendance entry has its type in the record alone.
  return [
    {
      account: 'manager',
      record: makeStaff('100301', 'YWJL', '周文涛', '13800000004'),
      accounts: {},
      role: 'YWJL',
      menu: 'manager',
      user: punchClock('100301'),
      reply: { customerCityName: '武汉市,宜昌市', customerCityIds: '420100,420500', zavShow: 1 },
    },
    {
      account: 'rep',
      record: makeStaff('100401', 'BFYWY', '孙浩', '13800000005'),
      accounts: {},
      role: 'BFYWY',
      user: punchClock('100401'),
      reply: { customerCityName: '武汉市', customerCityIds: '420100' },
    },
    {
      account: 'engineer',
      record: makeStaff('100501', 'FWGCS', '吴俊杰', '13800000006'),
      accounts: {},
      role: 'FWGCS',
    },
    {
      account: 'factory',
      record: makeStaff('100601', 'HSGC-YG', '郑海', '13800000007'),
      accounts: {},
      role: 'HSGC-YG',
      user: { wxOpenId: '200600', pRecordName: '湖北绿循再生铅业有限公司' },
    },
    {
      account: 'attendance',
      record: makeStaff('100701', 'KQDK_RS', '林雅婷', '13800000008'),
      accounts: {},
    },
  ]
}

/** The people and firms that the practice backend starts with: one for each role, all invented. */
export function sampleUsers(): PracticeUser[] {
  // Made once, so that all who depend on it refer to the same record. The list comes to thirteen
  // users: five from makeRoles, three from makeSeveral and five single ones. A new one needs a
  // user id of its own.
  const provider = makeProvider()
  return [
    provider,
    makeShop(provider),
    makeSampleEmployee(provider),
    ...makeRoles(),
    makeTransferPoint(),
    makeLostShop(provider),
    ...makeSeveral(provider),
  ]
}
