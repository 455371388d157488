/*
 * States the campaign's rewards and terms for providers as fixed rule sections, with the quarterly
 * rewards kept apart from the terms that hold for the campaign as a whole.
 */
import type { RuleSection } from '@/components/content/RulesCard.vue'

/**
 * Closes the sections of both quarters as the same object, so an edit here changes both.
 */
const toProvider: RuleSection = { lines: ['注：以上现金奖励均归服务商所有。'] }

/** What a provider earns with newly opened shops, the newest quarter first. */
export const quarterRewards: { title: string; sections: RuleSection[] }[] = [
  {
    title: '第四季度新开终端返利奖励',
    sections: [
      {
        points: ['新开终端生成首张ZAV质保卡，奖励20元/家；', '新开终端累计生成质保卡6张及以上，奖励30元/家。'],
      },
      toProvider,
    ],
  },
  {
    title: '第三季度新开终端返利奖励',
    sections: [
      {
        heading: '新开ZAV优选终端',
        points: ['当月生成ZAV质保卡1-3张，奖励20元/家；', '当月生成ZAV质保卡4张及以上，奖励50元/家。'],
      },
      {
        heading: '连续3个月进货',
        points: [
          '月均ZAV质保卡1-3张，再奖励20元/家；',
          '月均ZAV质保卡4-15张，再奖励100元/家；',
          '月均ZAV质保卡16张及以上，再奖励150元/家。',
        ],
      },
      toProvider,
    ],
  },
]

export const campaignRules: RuleSection[] = [
  {
    points: [
      '服务商的现金奖励于次月以冲账形式计入服务商账户。',
      '一经发现服务商使用非优选终端参加活动，立即取消其全部活动现金奖励，并视情况追加处罚。',
    ],
  },
]
