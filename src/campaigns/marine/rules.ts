/*
 * Builds the campaign's poster and rule texts, for shops that order and for providers that read
 * their figures; only the dates come from the backend.
 */
import type { Poster } from '@/components/content/PosterPicture.vue'
import type { RuleSection } from '@/components/content/RulesCard.vue'
import { periodText } from '../texts'
import type { MarineGoodsRow, MarineProviderFigures } from './calls'

const models = 'Karsto、ZV品牌200MF及以上型号船用电池'
/**
 * The 8 and 20 repeat the `batteries` of the prizes by hand, as the poster does: a new price must
 * be changed in all three places.
 */
const rewards = '每8只电池可兑换专业下水裤1条，每20只电池可兑换船舶专用机油1桶，两种奖品任选。'

export const orderPoster: Poster = {
  title: '船用电工铺货买赠活动',
  lines: ['8只电池兑1条专业下水裤', '20只电池兑1桶船舶专用机油'],
  button: '活动规则',
}

/** Every goods carries the days of the campaign. */
export const orderRules = ({ start_time, end_time }: MarineGoodsRow): RuleSection[] => [
  {
    points: [
      `活动时间：${periodText(start_time, end_time)}`,
      `活动型号：${models}`,
      '参与方式：零售终端在Velmora车服小程序自主下单即可参与',
      `活动奖励：${rewards}`,
    ],
  },
]

export const statisticsRules = ({ startTime, endTime }: MarineProviderFigures): RuleSection[] => [
  { heading: '1、活动兑奖时间', lines: [periodText(startTime, endTime, ' - ')] },
  { heading: '2、活动产品', lines: [models] },
  { heading: '3、活动奖励', lines: [rewards] },
]
