import { globalData } from '@/app/globalData'

/** The programme's rules: what stands between two "*" is red. */
export interface MemberRules {
  lines: string[]
  /** Who sold batteries that he did not sell loses his account. */
  penalty: string
}

const penalty = (found: string) => `该奖励仅针对Karsto蓄电池销售行为，若${found}舞弊现象，均处以封号处理。`
const captainBonus = '*队长奖励：*修理店每卖一支蓄电池，队长获得*2*元微信现金奖励。'
const leads = '*“Karsto小分队”*，邀请修理店加入小分队，成为队长。'
const captainRules = (first: string): MemberRules => ({
  lines: [first + leads, captainBonus],
  penalty: penalty('发生'),
})

export const memberRules = {
  shop: {
    lines: ['加入Velmora会员，领取任务。', '每邀请一个好友可获得*20*积分，每卖出一只电池即可获得*50*积分。'],
    penalty: penalty('发现'),
  },
  captain: { lines: ['', captainBonus], penalty: penalty('发现') },
  wholesaler: captainRules('二批加入Karsto拍档，领取任务，即可带领一支'),
  dealer: captainRules('经销商加入Karsto拍档，领取任务，即可带领一支'),
  captainHome: captainRules('即日起，加入Karsto拍档，领取任务，即可带领一支'),
} satisfies Record<string, MemberRules>

/** The ways to earn points, as the member home lists them. Where old batteries are collected, those count. */
export const earningLines = () => [
  globalData.isInHubei
    ? '终端商每卖1吨汽车型旧电，可获得*300*积分，上不封顶'
    : '终端商从服务商采购电池，并将电池销售给客户生成质保卡送*100*积分，上不封顶',
  '邀请一个好友获得*20*积分，60积分封顶',
  '积分可兑换商品或者抽奖',
]

export function memberHomeRules(): MemberRules {
  const earning = globalData.isInHubei
    ? '终端商每卖*1*吨汽车类型旧电，可获得*300*积分！'
    : '终端商从服务商采购电池，并将电池销售给客户生成质保卡送*100*积分！'
  return {
    lines: [
      '即日起，注册Velmora会员，即可获得*20*积分。',
      `每邀请一位好友成功注册可额外获得*20*积分（*60积分封顶*）；${earning}积分可用于积分抽奖和礼品兑换。`,
    ],
    penalty: penalty('发现'),
  }
}
