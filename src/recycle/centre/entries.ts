import { withQuery, type PageAddress } from '@/app/registry'

/** A row of "我的". */
interface CentreEntry {
  title: string
  page?: PageAddress
  /** The usable credit stands in the row, which opens nothing. */
  showsCredit?: true
}

const enterprise: CentreEntry = {
  title: '企业信息',
  page: withQuery('/recycle/pages/register/regtext', { myCenter: 1 }),
}
const credit: CentreEntry = { title: '授权单位可用额度', showsCredit: true }
const messages: CentreEntry = { title: '我的消息', page: '/recycle/pages/myCenter/mynews' }
export const terminalsEntry: CentreEntry = {
  title: '回收终端',
  page: '/recycle/pages/tabBar/recycleOrder/selectEndUser',
}

const credentials: CentreEntry[] = [
  { title: '修改登录密码', page: '/recycle/pages/myCenter/changePw' },
  { title: '修改手机号码', page: '/recycle/pages/myCenter/changePhone' },
]

const collectorEntries: CentreEntry[] = [
  enterprise,
  { title: '关联回收网点', page: '/recycle/pages/relationHSWD/relationHSWD' },
  { title: '运输司机', page: '/recycle/pages/myCenter/ransportDriver' },
  { title: '附近回收工厂', page: '/recycle/pages/myCenter/recyclingPlant' },
  ...credentials,
]

const roles: Record<string, { text: string; entries: CentreEntry[] } | undefined> = {
  HSWD: {
    text: '回收网点',
    entries: [enterprise, { title: '关联收储中心', page: '/recycle/pages/myCenter/storageCenter' }, ...credentials],
  },
  SCZX: { text: '收储中心', entries: collectorEntries },
  JZZYD: { text: '集中转运点', entries: collectorEntries },
  YWJL: { text: '业务经理', entries: [messages] },
  FGSZJL: { text: '分公司总经理', entries: [messages] },
  SCZX_SJ: { text: '司机', entries: credentials },
  HSGC: { text: '回收工厂', entries: [enterprise, ...credentials] },
  SQHSS: { text: '授权回收商', entries: [credit, terminalsEntry, ...credentials] },
  JXS: { text: '分公司业务经理', entries: [credit] },
}

export const centreOf = (platform: string) => roles[platform] ?? { text: '', entries: [] }
