import type { World } from '../practice'
import { makeRecord } from '../samples'
import { idsOf, makeAccounts, makeEmployee, userByAccount, type PracticeUser } from '../users'

const usersOf = (world: World) => [...world.users.values()]

/** By the id that the order server has for a provider or shop. */
export const dealerById = (world: World, dealerId: unknown) =>
  usersOf(world).find(({ record }) => idsOf(record.userId).dealer === String(dealerId))

/** By the order server's user id. */
export const personById = (world: World, userId: unknown) =>
  usersOf(world).find(({ record }) => idsOf(record.userId).dealerUser === String(userId))

/** The provider or shop that somebody works for. */
export const dealerIdOf = (user: PracticeUser | undefined) =>
  (user?.accounts.qorda_yg || user?.accounts.qorda || undefined)?.d_id

export const staffOf = (world: World, dealerId: unknown) =>
  usersOf(world).filter(user => user.accounts.qorda_yg && dealerIdOf(user) === String(dealerId))

/** The sub-providers that work for a provider; a lost one does not. */
export const subProvidersOf = (world: World, dealerId: unknown) =>
  usersOf(world).filter(
    ({ accounts, record }) =>
      accounts.qorda && !accounts.qorda_yg && accounts.qorda.d_pid === String(dealerId) && record.isJh !== 3,
  )

/** The first character of each letter, as dictionaries sort them. */
const firsts = '阿芭擦搭蛾发噶哈击喀垃妈拿哦啪期然撒塌挖昔压匝'
const letters = 'ABCDEFGHJKLMNOPQRSTWXYZ'
const collator = new Intl.Collator('zh-CN')

/** Names that begin with a figure or sign have no letter. */
function letterOf(name = '') {
  const [first = ''] = name
  if (!/\p{Script=Han}/u.test(first)) return /[a-z]/i.test(first) ? first.toUpperCase() : ''
  const at = [...firsts].findIndex(begin => collator.compare(first, begin) < 0)
  return letters.at(at < 0 ? -1 : at - 1)
}

export function personRow({ jobs }: World, { record, accounts }: PracticeUser) {
  const account = accounts.qorda_yg || undefined
  const userId = idsOf(record.userId).dealerUser
  const isBusy = [...jobs.values()].some(({ detail: { tradeDistributeInfo: info } }) => {
    return info.dDistributeUserId === userId && (info.dStatus === '60' || info.dStatus === '65')
  })
  return {
    userId,
    userTrueName: record.userContactName,
    userMobile: record.userContactPhone,
    userSex: account?.user_sex ?? '1',
    userImgId: account?.user_img_id ?? 0,
    userFirstLetter: letterOf(record.userContactName),
    userStatus: record.userStatus,
    statusStr: isBusy ? '配送中' : '未配送',
  }
}

export const subProviderRow = ({ record, accounts }: PracticeUser) => ({
  dId: idsOf(record.userId).dealer,
  dUserId: idsOf(record.userId).dealerUser,
  dShopName: record.userRecordName,
  dCompanyName: record.userRecordName,
  dNameRemark: (accounts.qorda || undefined)?.d_name_remark ?? '',
  userImgId: '0',
  userFirstLetter: letterOf(record.userRecordName),
  dContactName: record.userContactName,
  dContactMobile: record.userContactPhone,
  d_level: (accounts.qorda || undefined)?.d_level,
})

/** More hands for the provider: staff, one of them gone, and a shop with a long name. */
export function cloudPeople(world: World): PracticeUser[] {
  const provider = userByAccount(world, 'provider')!
  const record = makeRecord(
    '100204',
    'ZDS',
    {
      name: '欧阳建国',
      firm: '武汉市东西湖区金银潭大道鑫顺达汽车电瓶救援服务中心（吴家山店）',
      phone: '13800000023',
      district: 420112,
      address: '东西湖区金银潭大道 1208 号鑫顺达汽配城 A 区 17 号',
    },
    { userPid: provider.record.userId, userRegid: provider.record.userId },
  )
  return [
    makeEmployee(provider, '100105', '钱文斌', '13800000021'),
    makeEmployee(provider, '100106', '冯小军', '13800000022', -1),
    {
      record,
      accounts: makeAccounts(record, 'HSWD', { d_pid: idsOf(provider.record.userId).dealer }),
      menu: 'shop',
    },
  ]
}
