/*
 * Makes up a dealer's monthly assessments and works out the report behind each. `merchantsOf`
 * derives the counts of each secondary merchant from its place in the list and the cycle, so they
 * are not stored and come out the same on the next call. `reportOf` adds them up and turns them
 * into amounts and ratios, while `rules` states the terms as rows of text and rates.
 */
import { rounded, sum } from '@/common/values/numbers'
import { subProvidersOf } from '../cloud/people'
import type { World } from '../practice'
import { idsOf } from '../users'
import { topDealerId } from './records'

/** A dealer's cycle. What it gets or pays comes from the counts of its secondary merchants. */
interface Assessment {
  id: string
  dealerId: string
  /**
   * Year and month as digits, such as '202408'; `merchantsOf` also calculates with it.
   */
  cycle: string
  cycleStr: string
  /** 0 and 3 no bill yet, 1 waits, 2 settled. */
  settlementState: 0 | 1 | 2 | 3
  createTime: { time: number }
  remark: string
}

declare module '../practice' {
  interface World {
    assessments: Assessment[]
  }
}

const day = 24 * 3600 * 1000

export function makeAssessments(): Assessment[] {
  const now = new Date()
  return ([0, 1, 2, 3, 2] as const).map((settlementState, at) => {
    // Counting from the first keeps a 31st from spilling into another month, and a negative month
    // goes back into the year before.
    const month = new Date(now.getFullYear(), now.getMonth() - at, 1)
    const text = `${month.getFullYear()}年${String(month.getMonth() + 1).padStart(2, '0')}月`
    // A bill is dated 33 days after the first of its month, so early in the next one, but no later
    // than now. State 0 has time 0 instead.
    return {
      id: String(3105 - at),
      dealerId: idsOf(topDealerId).dealer,
      cycle: String(month.getFullYear() * 100 + month.getMonth() + 1),
      cycleStr: text,
      settlementState,
      createTime: { time: settlementState ? Math.min(month.getTime() + 33 * day, now.getTime()) : 0 },
      remark: settlementState === 1 ? '汉江汛期封路的 6 单已剔除，不计入时效考核' : '',
    }
  })
}

/** The counts of each secondary merchant: first of online orders, then of key accounts. */
export const merchantsOf = (world: World, { dealerId, cycle }: Assessment) =>
  subProvidersOf(world, dealerId).map(({ record }, at) => {
    // Cycle 202408 leaves 3 when divided by 7, so the first merchant has 46 + 12 = 58 orders and
    // the second 1187. Of the 58, `part(41)` makes 23.78, rounded to 24. That share falls by 6
    // points per merchant, so it stays above zero for the first seven.
    const orders = 46 + at * 1129 + (Number(cycle) % 7) * 4
    const part = (percent: number) => Math.round((orders * percent) / 100)
    return {
      serviceName: record.userRecordName,
      online: {
        all: orders,
        within30: part(41 - at * 6),
        within60: part(33),
        received: part(91 - at * 4),
        returned: part(3 + at * 2),
        sameDay: part(88),
        contacted: part(94 - at),
        late: at * 2,
      },
      keyAccount: {
        all: part(40),
        within30: part(24),
        after2h: part(3),
        returned: part(1),
        called: part(37),
        early: part(29),
        overdue: part(4),
      },
    }
  })

/** The report's figures: counts, ratios, and amounts by the rules. */
export function reportOf(world: World, bill: Assessment) {
  const merchants = merchantsOf(world, bill)
  const online = (name: keyof (typeof merchants)[0]['online']) => sum(...merchants.map(row => row.online[name]))
  const key = (name: keyof (typeof merchants)[0]['keyAccount']) => sum(...merchants.map(row => row.keyAccount[name]))
  // Without orders there is nothing to divide by, so the ratio is '0'.
  const percent = (part: ReturnType<typeof sum>, all: ReturnType<typeof sum>) =>
    all.eq(0) ? '0' : rounded(part.times(100).div(all), 1)
  // The rates repeat those in `rules`, such as 2 and 1 for a fast installation, and nothing ties
  // the two together, so change both. One merchant with 58 orders comes to 67 + 26.5 - 10 + 16.5
  // for online orders and 8 - 10 - 4 for key accounts, 94 in all.
  const amounts = {
    checkAzAmount: online('within30').times(2).plus(online('within60')).toNumber(),
    checkQushAmount: online('received').times(0.5).toNumber(),
    checkTdAmount: online('returned').times(-5).toNumber(),
    checkDdwjAmount: 0,
    checkJslxAmount: online('contacted').times(0.3).toNumber(),
    kaCheckAzAmount: key('within30').times(1).minus(key('after2h').times(3)).toNumber(),
    kaCheckTdAmount: key('returned').times(-10).toNumber(),
    kaCheckJslxAmount: 0,
    kaCheckJsscAmount: key('overdue').times(-2).toNumber(),
  }
  // `checkAmount` adds up whatever stands in `amounts`, so counts and ratios belong here and not
  // up there.
  return {
    ...amounts,
    checkAmount: sum(...Object.values(amounts)).toNumber(),
    azjlAmount: amounts.checkAzAmount,
    cityLevel: 2,
    remark: bill.remark,
    bxsCount: online('within30').toNumber(),
    yxsCount: online('within60').toNumber(),
    qushRatio: percent(online('received'), online('all')),
    tdRatio: percent(online('returned'), online('all')),
    ddwjRatio: percent(online('sameDay'), online('all')),
    jslxRatio: percent(online('contacted'), online('all')),
    csRatio: percent(online('late'), online('all')),
    refuseRatio: 0,
    kaBxsCount: key('within30').toNumber(),
    ka2xsCount: key('after2h').toNumber(),
    kaTdRatio: percent(key('returned'), key('all')),
    kaJslxRatio: percent(key('called'), key('all')),
    kaSfzscCount: key('early').toNumber(),
    kaCssfzscCount: key('overdue').toNumber(),
  }
}

const rule = (configAskStr: string, ruleStr: string, remark: string, configAmount: number) => ({
  configAskStr,
  ruleStr,
  remark,
  configAmount,
})

/**
 * Online orders first, then key accounts. A negative `configAmount` is a deduction.
 */
export const rules = [
  {
    KSAZ: [
      rule('1', '10-30分钟内完成安装', '占比60%以上', 2),
      rule('1', '10-30分钟内完成安装', '占比60%以下', 0),
      rule('2', '30-60分钟内完成安装', '不限占比', 1),
    ],
    QRSHL: [rule('1', '80%以上', '每单', 0.5), rule('1', '50%以下', '每单', -0.5)],
    TDL: [rule('1', '3%以内', '每单', 0), rule('2', '3%-8%', '退单', -5), rule('2', '3%-8%', '客户原因退单', 0)],
    DDDTWJL: [rule('1', '85%以上', '每单', 0), rule('2', '85%以下', '未完结', -2)],
    SFZLXZB: [rule('1', '90%以上', '每单', 0.3)],
    '72WAZ': [rule('1', '5单以上', '', 0)],
    JDL: [rule('1', '5%以上', '', 0)],
  },
  {
    KASX: [rule('1', '30分钟内送达', '每单', 1), rule('2', '2小时后送达', '每单', -3)],
    KATDL: [rule('1', '任何退单', '每单', -10)],
    KAJSHJ: [rule('1', '90%以上', '每单', 0)],
    KAGFCZ: [rule('1', '送达后10分钟内上传', '每单', 0), rule('2', '送达30分钟后上传', '每单', -2)],
  },
]
