import { figure, pair, rate } from '@/common/values/figures'
import type { PlanFigures } from './calls'

export type PlanName = 'seedling' | 'thriving'

interface PlanTab {
  title: string
  /** The ranking that is asked for. */
  type: number
  /** Heads the ranked figure. */
  head: string
  /** Stands before the provider's own. */
  own: string
  rules: string[]
}

export interface Plan {
  type: number
  figures(found: PlanFigures): [title: string, value: string][]
  note: string
  tabs: PlanTab[]
}

const signing = (type: number, awarded: string): PlanTab => ({
  title: '月度签约之星',
  type,
  head: '月签约认证店数',
  own: '月签约数',
  rules: [
    '当月签约认证店数最多的服务商获奖，仅统计审核通过的认证店，当月签约少于5家的服务商不参与评选；',
    awarded,
    '奖励1000元。',
  ],
})
const quarterly = '每季度评选一次；'

/** Two reward plans for providers, alike but for what they count. */
export const plans: Record<PlanName, Plan> = {
  seedling: {
    type: 1,
    figures: ({ zbk_num1, zbk_num2, s1, s2, jl1, jl2 }) => [
      ['Brenlo签约产品月累/年累质保卡', pair(zbk_num1, zbk_num2)],
      ['季度/年度达标认证店', pair(s1, s2)],
      ['奖励金额季度/年度', pair(jl1, jl2)],
    ],
    note: '认证店当季Brenlo签约产品质保卡达到9张即为达标，每家达标认证店奖励经销商50元。',
    tabs: [
      {
        title: '季度达标之星',
        type: 7,
        head: '季度达标认证店数',
        own: '达标认证店数',
        rules: [
          '统计季度内达标认证店数最多的服务商获奖，达标认证店少于5家的服务商不参与评选；',
          quarterly,
          '奖励1000元。',
        ],
      },
      signing(8, quarterly),
    ],
  },
  thriving: {
    type: 2,
    figures: ({ zbk_num1, zbk_num2, s1, s2, jl1, jl2 }) => [
      ['本月达成率', `${rate(figure(zbk_num1), figure(s1))}%`],
      ['奖励金额月度/年度', pair(jl1, jl2)],
      ['月Brenlo签约产品质保卡/月目标', pair(zbk_num1, s1)],
      ['年Brenlo签约产品质保卡/年目标', pair(zbk_num2, s2)],
    ],
    note: '当月奖励金额=当月达成率×月度奖励标准，达成率低于50%的按50%发放。',
    tabs: [
      {
        title: '月度销售之星',
        type: 9,
        head: 'Brenlo签约质保卡',
        own: 'Brenlo签约质保卡',
        rules: [
          '服务商作为经销商所辖的认证店，当月Brenlo签约产品质保卡合计最多的获奖，且服务商须完成当月目标；',
          quarterly,
          '奖励1000元。',
        ],
      },
      signing(10, '每月评选一次；'),
    ],
  },
}
