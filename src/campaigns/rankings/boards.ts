import { figure } from '@/common/values/figures'
import { exact, rounded, type Amount } from '@/common/values/numbers'
import type { Maybe } from '@/common/requests/reply'

/** By which figure a monthly board ranks. */
export type MonthlyBoardType = 1 | 2 | 3 | 4 | 5 | 6

export interface BoardRow {
  user_record_name?: Maybe<string>
  /** The board's figure. */
  data1?: Maybe<string | number>
  /** The monthly active rate in percent. */
  data2?: Maybe<string | number>
  /** The rank. */
  ph?: Maybe<string | number>
}

export interface BoardReply {
  list?: Maybe<BoardRow[]>
  /** The user's own row. */
  user?: Maybe<BoardRow>
}

export interface MonthlyBoard {
  type: MonthlyBoardType
  title: string
  /** Heads the ranked figure; it breaks at the space. */
  head: string
  hasRate?: boolean
  rules: string[]
}

const period = '活动时间：2024年3月至2024年12月；'
const toYesterday = '榜单数据截止至昨日。'
const providerRules = (...counted: string[]) => [
  ...counted,
  period,
  '每月榜单第一名的服务商奖励1000元，次月发放；',
  toYesterday,
]
const shopRules = (useFields: string) => [
  '每月上半月按质保卡数排名，下半月按认证店完成任务后的质保卡数排名；',
  useFields,
  period,
  '每月榜单第一名的认证店奖励500元，次月发放；',
  toYesterday,
]

export const providerBoards: MonthlyBoard[] = [
  {
    type: 3,
    title: '新开电工店榜',
    head: '新开电工 店数',
    hasRate: true,
    rules: providerRules('每月上半月按新开电工店数排名，下半月按月活率达到50%及以上的电工店数排名；'),
  },
  {
    type: 4,
    title: '最佳认证店榜',
    head: '最佳认证 店数',
    rules: providerRules(
      '按服务商所辖认证店当月新审核通过的数量排名；',
      '当月有认证店被取消资格的服务商，不参与当月评选；',
    ),
  },
  {
    type: 5,
    title: '服务商销量榜',
    head: '月质保卡量',
    rules: providerRules(
      '每月上半月按服务商所辖认证店生成的质保卡数排名；',
      '下半月仍按质保卡数排名，但所辖认证店的质保卡数须达到其月均销量的80%及以上；',
    ),
  },
  {
    type: 6,
    title: '最佳达标认证店榜',
    head: '达标认证 店数',
    rules: providerRules('按服务商所辖完成月销量目标的认证店数排名；'),
  },
]

export const shopBoards: MonthlyBoard[] = [
  {
    type: 1,
    title: '签约产品销量榜',
    head: '月质保卡量',
    rules: shopRules('统计签约认证店在以下使用领域的质保卡：华中地区的轻卡和农机，四大品牌的商用车（含驻车）；'),
  },
  {
    type: 2,
    title: '驻车电池销量榜',
    head: '驻车 质保卡量',
    rules: shopRules('仅统计签约认证店使用领域为驻车空调电池的质保卡；'),
  },
]

export const orDash = (value: Maybe<string | number>) => (value == null || value === '' ? '-' : value)

export const rateText = (rate: Amount) => (exact(rate).eq(0) ? '-' : `${rounded(rate)}%`)

/** A row's figures in the order of the board's columns. */
export const cellsOf = ({ hasRate }: MonthlyBoard, { data1, data2 }: BoardRow) => [
  figure(data1),
  ...(hasRate ? [rateText(data2)] : []),
]

/** A certified shop whose sales its provider watches. */
export interface SalesWarningRow {
  user_record_name?: Maybe<string>
  /** Warranty cards per month, as an average of the last three. */
  zbkNum?: Maybe<string | number>
  /** The volume it signed for, per month. */
  rz_qy_month?: Maybe<string | number>
}

export const warningCells = ({ zbkNum, rz_qy_month }: SalesWarningRow) => [figure(zbkNum), orDash(rz_qy_month)]
