/*
 * Turns fixed tables and one counted loop into the practice users of a dealer network: shops,
 * second-tier providers and one very large network. networkPeople takes two superiors from the
 * world, then hands the table rows to makeShop or makeProvider, which make the record first and
 * derive the accounts from it. A row's own fields are spread last, so they win over the defaults.
 * Positions are computed from the user id and nothing is random, so the same people come out of
 * each run.
 */
import type { BaseUserRecord } from '@/common/session/records'
import { daysAgo, type World } from '../practice'
import { areaFields, makeRecord } from '../samples'
import { idsOf, makeAccounts, userByAccount, type PracticeUser } from '../users'

/**
 * Taken from the third parameter of makeRecord, so a change to what makeRecord wants shows up as a
 * type error in person and the tables.
 */
type Person = Parameters<typeof makeRecord>[2]
type More = Partial<BaseUserRecord>

/**
 * The order of the arguments matters: firm, name, phone and address are all text, so the compiler
 * does not notice two that were swapped. The district is a numeric area code such as 420103.
 */
const person = (firm: string, name: string, phone: string, district: number, address: string): Person => ({
  firm,
  name,
  phone,
  district,
  address,
})

/**
 * Shared by two rows below. makeShop spreads it into a fresh object, so one shop's extra fields
 * never reach the other.
 */
const waiting: More = { userAuditStatus: '1', isJh: 2, userDoorAuditStatus: '0', userLicenseAuditStatus: '0' }

/** Shops below the provider: one for each state, class, mark and filter of its list. Days since they registered. */
const shops: [userId: string, Person, days: number, More][] = [
  ['100211', person('江汉区万顺轮胎汽修', '万顺', '13800000031', 420103, '江汉区青年路 218 号'), 0, waiting],
  [
    '100212',
    person(
      '武汉经济技术开发区沌口街道新能源汽车电器维修与道路救援联合服务站（东风大道旗舰店）',
      '司马长风',
      '13800000032',
      420105,
      '汉阳区东风大道与三角湖路交汇处武汉国际汽车配件博览中心二期 B 区 12 栋 1 层 108-112 号',
    ),
    3,
    { ...waiting, userClass: '电工电器店', userSaleType: 'PF' },
  ],
  [
    '100213',
    person('硚口区老宋电瓶', '宋建军', '13800000033', 420104, '硚口区解放大道 201 号'),
    5,
    {
      userAuditStatus: '-2',
      isJh: 2,
      userAuditType: '门头照片不清晰',
      userAuditRemark: '请在白天重新拍摄，招牌要完整',
      userDoorAuditStatus: '2',
      userDoorAuditRemark: '请在白天重新拍摄，招牌要完整',
    },
  ],
  [
    '100214',
    person('洪山区驰加汽车服务中心', '梁静', '13800000034', 420111, '洪山区雄楚大道 489 号'),
    12,
    {
      userSaleType: 'PF',
      userClass: '商用车维修店',
      userLabel: '驰加',
      segmentForm: '重点终端',
      authAuditStatus: 1,
      shpx: 1,
      qylb: 1,
    },
  ],
  [
    '100215',
    person('武昌区佳明汽车电器', '卢佳明', '13800000035', 420106, '武昌区中北路 96 号'),
    40,
    // Stands where a machine without a position is.
    { userClass: '电工电器店', authAuditStatus: 2, qylb: 1, userLng: '114.312900', userLat: '30.599800' },
  ],
  [
    '100216',
    person('苏家屯区丰收农机维修站', '佟国富', '13800000036', 210111, '苏家屯区雪松路 70 号'),
    75,
    { userClass: '农机维修站', userCustomerCity: '210100' },
  ],
  [
    '100217',
    person('青山区平安道路救援', '石磊', '13800000037', 420107, '青山区友谊大道 1026 号'),
    90,
    { userClass: '道路救援公司', userLabel: '活动开发终端', isJh: 2 },
  ],
  [
    '100218',
    person('汉南区长江船舶电器', '江涛', '13800000038', 420113, '汉南区通江二路 9 号'),
    120,
    { userSaleType: 'PF', userClass: '船用电工店', userLabel: 'ZV旗舰店', isJh: 2 },
  ],
  [
    '100219',
    person('蔡甸区永昌汽配', '汪永昌', '13800000039', 420114, '蔡甸区汉阳大街 312 号'),
    150,
    { userClass: '易损件汽配店', userStatus: -1 },
  ],
  [
    '100220',
    person('江夏区宏图电池批发部', '夏宏图', '13800000040', 420115, '江夏区文化大道 55 号'),
    300,
    { userSaleType: 'PF', userClass: '二批商', userBusiness: 'JDHS,SHYW', userLabel: '连锁终端' },
  ],
  [
    '100221',
    person('黄陂区前川诚信修理厂', '胡诚', '13800000041', 420116, '黄陂区黄陂大道 388 号'),
    420,
    { isJh: 3, authAuditStatus: 1, shpx: 1 },
  ],
]

/** Second-tier providers, who are the dealer's distributors too. The last has only joined the recycling platform. */
const providers: [userId: string, Person, days: number, More, only?: 'battery'][] = [
  [
    '100121',
    person('黄石市众诚蓄电池经营部', '程众', '13800000051', 420202, '黄石港区湖滨大道 178 号'),
    0,
    { segmentForm: '重点分销', isYdSec: 1 },
  ],
  [
    '100122',
    person(
      '荆州市沙市区江津路新能源蓄电池批发零售与旧电池回收综合服务有限公司',
      '诸葛文轩',
      '13800000052',
      421002,
      '沙市区江津中路 266 号荆州国际汽配城 6 栋 1-3 层 101、201、301 号',
    ),
    6,
    {},
  ],
  [
    '100123',
    person('孝感市鑫源汽配', '袁鑫', '13800000053', 420902, '孝南区长征路 42 号'),
    200,
    { userSaleType: 'LS' },
    'battery',
  ],
  // Of the transfer point.
  [
    '100124',
    person('石家庄市恒源旧电池收购站', '牛恒源', '13800000054', 130108, '裕华区南二环东路 65 号'),
    60,
    { userPid: '100103' },
  ],
]

/** Shops of another provider, in another city. */
const farShops: [userId: string, Person, More][] = [
  [
    '100231',
    person('伍家岗区三峡电器行', '向三峡', '13800000061', 420503, '伍家岗区桔城路 28 号'),
    { userClass: '电工电器店', authAuditStatus: -1 },
  ],
  [
    '100232',
    person('夷陵区顺达重卡维修', '覃顺达', '13800000062', 420506, '夷陵区发展大道 101 号'),
    { userClass: '商用车维修店', authAuditStatus: 0 },
  ],
  [
    '100233',
    person(
      '西陵区宜昌东站汽车救援与蓄电池上门服务连锁店（东山大道总店）',
      '欧阳娜娜',
      '13800000063',
      420502,
      '西陵区东山大道 123 号',
    ),
    { authAuditStatus: 1 },
  ],
  [
    '100234',
    person('点军区江南汽修', '田江南', '13800000064', 420504, '点军区江南大道 66 号'),
    { userClass: '电工电器店', authAuditStatus: 2 },
  ],
  [
    '100235',
    person('猇亭区金猇路汽配', '邹金', '13800000065', 420505, '猇亭区金猇路 12 号'),
    { userClass: '电工电器店', authAuditStatus: 3 },
  ],
]

/** Somewhere around the provider, always at the same place. */
function placeOf(userId: string) {
  // Multiplying and taking the remainder scatters neighbouring ids. For '100211' the number is
  // 211: 211 * 37 % 311 = 32 gives longitude 114.182000, and 211 * 53 % 197 = 151 gives latitude
  // 30.651000. Only the last four digits count, so 110211 lands on the same spot.
  const number = Number(userId.slice(-4))
  return {
    userLng: (114.15 + ((number * 37) % 311) / 1000).toFixed(6),
    userLat: (30.5 + ((number * 53) % 197) / 1000).toFixed(6),
  }
}

/**
 * The superior goes into both userPid and userRegid. listBelow finds a shop through userPid, so a
 * wrong superior here takes the shop out of its provider's list.
 */
function makeShop(userId: string, about: Person, superior: string, more: More): PracticeUser {
  // The order of the spreads decides: place and superior are defaults, and more comes last to
  // replace them. Shop 100215 gets its fixed position this way.
  const record = makeRecord(userId, 'ZDS', about, {
    ...placeOf(userId),
    userPid: superior,
    userRegid: superior,
    ...more,
  })
  // Only who takes part in the online orders has an account there.
  const inCloud = String(record.userBusiness).includes('DSWD') && record.userAuditStatus === '2'
  // A shop in the online orders hands over its superior's dealer id as d_pid, the others hand over
  // undefined. idsOf works from the id alone, so the superior's record need not have been made
  // yet.
  return {
    record,
    accounts: makeAccounts(record, 'HSWD', inCloud ? { d_pid: idsOf(superior).dealer } : undefined),
    menu: 'shop',
  }
}

/**
 * Unlike makeShop it sets no superior itself; networkPeople passes userPid within more, and the
 * owner of the large network is made without one.
 */
function makeProvider(userId: string, about: Person, more: More, only?: 'battery'): PracticeUser {
  // The sale type and class are only defaults: 100123 replaces PF by LS, and the owner of the
  // large network replaces the class.
  const record = makeRecord(userId, 'FWS', about, {
    ...placeOf(userId),
    userSaleType: 'PF',
    userClass: '二批商',
    ...more,
  })
  const accounts = makeAccounts(record, 'SCZX')
  // With only given, the other accounts are dropped and a single key stays, as for 100123, which
  // keeps nothing but battery.
  return { record, accounts: only ? { [only]: accounts[only] } : accounts, menu: 'provider' }
}

/** Has something to confirm or to sign for every warning of the role home. */
function makeRemindedShop(superior: string): PracticeUser {
  const about = person('东西湖区常青汽车电器', '常青', '13800000042', 420112, '东西湖区金山大道 1288 号')
  const userId = '100222'
  // Goes through makeShop like the table rows, so place, superior and accounts follow the same
  // rules. The account name is added afterwards; the table shops have none and therefore do not
  // appear on the pop-up page.
  const user = makeShop(userId, about, superior, { streetQY: '3101', giftNum: 1, addTime: daysAgo(30) })
  return {
    ...user,
    account: 'remindedShop',
    note: '首页有全部提醒',
    reply: {
      isRealYdSec: 1,
      cyMenu: [{ menu_tag: 'ZDSCDBX' }, { menu_tag: 'CGXD' }],
    },
  }
}

/**
 * The names are looked up by area code, so the district in a shop's name and address agrees with
 * the code in its record.
 */
const districts = [420102, 420103, 420104, 420105, 420106, 420107, 420111, 420112, 420115, 420116].map(id => ({
  id,
  name: areaFields(id).districtName,
}))
const trades = ['汽车维修中心', '电瓶经营部', '轮胎服务店', '汽车电器行', '汽修快修连锁', '重卡维修站']
const surnames = '王李张刘陈杨黄赵周吴徐孙朱马胡郭林何高罗'
const words = ['鑫源', '宏达', '顺风', '兴隆', '诚信', '永安', '金桥', '众友', '捷通', '安顺', '天成', '恒发', '新世纪']
/**
 * The first class stands twice on purpose of the cycle: two of six places, so a third of the shops
 * get it.
 */
const classes = ['乘用车维修店', '乘用车维修店', '电工电器店', '商用车维修店', '易损件汽配店', '道路救援公司']

/** A provider whose network is as large as networks get. */
function makeLargeNetwork(provider: PracticeUser): PracticeUser[] {
  // Takes the brands of the sample provider, so that provider has to exist before this runs.
  const owner = makeProvider(
    '100131',
    person('武汉江城联合蓄电池销售服务集团有限公司', '尉迟志强', '13800000043', 420106, '武昌区中南路 99 号'),
    { userClass: '经销商', multiAreaBrand: provider.record.multiAreaBrand, userDealerNcNo: 'NC420106' },
  )
  // Each list is walked with its own period: 13 words, 10 districts, 6 trades and 20 surnames.
  // Index 13 is back at the first word, but has district 420105, the second trade and the surname
  // 马. The running number keeps names unique even where all periods meet again.
  const shops = Array.from({ length: 600 }, (_, at) => {
    const word = words[at % words.length]
    const district = districts[at % districts.length]
    const name = surnames[at % surnames.length] + word.slice(-1)
    const about = person(
      `${district.name}${word}${trades[at % trades.length]}（${at + 1}店）`,
      name,
      String(15900000001 + at),
      district.id,
      `${district.name}汉江大道 ${at + 1} 号`,
    )
    // Ids run from 110001 to 110600, clear of the ids in the tables. The remainders spread the
    // states: index 0, 40, 80 wait for an audit and 7, 62, 117 are refused. For isJh the first
    // test wins, so index 166, which fits both, gets 3. Ages grow by 1.7 days, up to about 1018
    // for the last shop.
    return makeShop(String(110001 + at), about, owner.record.userId, {
      addTime: daysAgo(at * 1.7),
      userAuditStatus: at % 40 === 0 ? '1' : at % 55 === 7 ? '-2' : '2',
      userSaleType: at % 4 === 3 ? 'PF' : 'LS',
      userClass: classes[at % classes.length],
      userBusiness: at % 10 ? 'XDXS,JDHS,SHYW' : 'XDXS,JDHS,DSWD,SHYW',
      isJh: at % 23 === 5 ? 3 : at % 9 === 4 ? 2 : 1,
      authAuditStatus: at % 7 === 2 ? 1 : -1,
    })
  })
  // The owner's accounts are built again, this time with an empty object as third argument, which
  // makeProvider does not pass. Its reply is the sample provider's with hasDiamond set to 0.
  return [
    {
      ...owner,
      accounts: makeAccounts(owner.record, 'SCZX', {}),
      account: 'largeProvider',
      note: '有 600 家终端商',
      reply: { ...provider.reply, hasDiamond: 0 },
    },
    ...shops,
  ]
}

/** The network around the sample accounts. */
export function networkPeople(world: World) {
  // Both accounts must already be in the world: the assertion hides a missing one from the
  // compiler, and reading its record would then throw.
  const [provider, several] = ['provider', 'several'].map(name => userByAccount(world, name)!)
  const { userId } = provider.record
  // more is spread after addTime and userPid, so a row can replace either. That is how 100124 ends
  // up below 100103 instead of the provider.
  return [
    ...shops.map(([id, about, days, more]) => makeShop(id, about, userId, { addTime: daysAgo(days), ...more })),
    ...farShops.map(([id, about, more]) => makeShop(id, about, several.record.userId, more)),
    ...providers.map(([id, about, days, more, only]) =>
      makeProvider(id, about, { userPid: userId, addTime: daysAgo(days), ...more }, only),
    ),
    makeRemindedShop(userId),
    ...makeLargeNetwork(provider),
  ]
}
