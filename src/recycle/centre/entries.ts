import { withQuery, type PageAddress } from '@/app/registry'

/** A row of "我的". The credit row, `info` "1", opens nothing. */
export interface CentreEntry {
  title: string
  page?: PageAddress
  info?: '1'
}

const enterprise: CentreEntry = {
  title: '企业信息',
  page: withQuery('/recycle/pages/register/regtext', { myCenter: 1 }),
}
const credit: CentreEntry = { title: '授权单位可用额度', info: '1' }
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

const roles: Record<string, { text: string; pagelist: CentreEntry[] } | undefined> = {
  HSWD: {
    text: '回收网点',
    pagelist: [enterprise, { title: '关联收储中心', page: '/recycle/pages/myCenter/storageCenter' }, ...credentials],
  },
  SCZX: { text: '收储中心', pagelist: collectorEntries },
  JZZYD: { text: '集中转运点', pagelist: collectorEntries },
  YWJL: { text: '业务经理', pagelist: [messages] },
  FGSZJL: { text: '分公司总经理', pagelist: [messages] },
  SCZX_SJ: { text: '司机', pagelist: credentials },
  HSGC: { text: '回收工厂', pagelist: [enterprise, ...credentials] },
  SQHSS: { text: '授权回收商', pagelist: [credit, terminalsEntry, ...credentials] },
  JXS: { text: '分公司业务经理', pagelist: [credit] },
}

export const centreOf = (platform: string) => roles[platform] ?? { text: '', pagelist: [] }
