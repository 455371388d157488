import type { Poster } from '@/components/content/PosterPicture.vue'
import type { RuleSection } from '@/components/content/RulesCard.vue'

export const coinPoster: Poster = {
  lines: ['卖乘用车电池，赢Karsto币', '兑专属礼品，抽100元油卡'],
}

export const coinRules: RuleSection[] = [
  { heading: '活动时间', lines: ['2024年10月1日 -- 2024年11月30日'] },
  {
    heading: '会员活动',
    lines: [
      '活动期间，营业执照审核通过的终端会员，在Velmora系统内每销售1只乘用车电池（普通乘用车电池、ZAV电池、FEB电池）并生成质保卡，奖励1个Karsto币，不再奖励积分。',
    ],
  },
  {
    heading: '超值兑换',
    points: ['普通档：工作灯、手机支架、机油', '升级档：空气炸锅、大闸蟹礼盒', '豪华档：洗地机、电动按摩椅'],
  },
  { heading: '幸运抽奖', lines: ['抽超值奖品！超高中奖率！'], points: ['10个Karsto币', '100元加油卡'] },
]
