import type { ContestStage } from './rules'

interface StageRules {
  /** What stands before each period, and the period's place among the contest's dates. */
  periods: [label: string, at: number][]
  paragraphs: { head?: string; text: string }[]
}

const honour = {
  head: '2、荣誉奖：',
  text: '比赛期间，普通时段（10:00-17:00）的订单有90%及以上在40分钟内完成，且高峰时段（其余时间）的订单有90%及以上在90分钟内完成的服务商获奖。',
}

export const stageRules: Record<ContestStage, StageRules> = {
  1: {
    periods: [['公示时间：', 0]],
    paragraphs: [
      { text: '服务商和城市按历史网单的月均单量划分量级：' },
      { head: '第一量级', text: '月均200单及以上' },
      { head: '第二量级', text: '月均50单及以上，不足200单' },
      { head: '第三量级', text: '月均10单及以上，不足50单' },
      { text: '月均不足10单的不进入量级。公示期间，服务商可向上一量级发起一次挑战。' },
    ],
  },
  2: {
    periods: [
      ['第一轮：', 1],
      ['第二轮：', 2],
      ['第三轮：', 3],
    ],
    paragraphs: [
      { text: '周赛共三轮，每轮7天，按平均时效排名：一周订单总时长÷一周订单总数。' },
      { text: '每周各量级前3名的服务商获得积分奖励。' },
      { text: '每周各量级前3名城市的所有服务商，可在下周一12:00参加银Veyl馆答题。' },
    ],
  },
  3: {
    periods: [['比赛时间：', 4]],
    paragraphs: [
      { head: '1、中级时效王：', text: '各量级前3名服务商获奖，各量级前15名晋级总决赛。' },
      honour,
      { text: '已出圈则不参与荣誉奖争夺' },
    ],
  },
  4: {
    periods: [['比赛时间：', 5]],
    paragraphs: [
      { text: '总决赛增加好评门槛：随机抽取比赛期间的20个订单，好评不少于15个。' },
      { head: '1、无敌时效王：', text: '各量级前3名服务商获奖！' },
      honour,
      { text: '无敌时效王获奖则不参与荣誉奖争夺' },
    ],
  },
}

export const prizeRules = [
  { head: '周赛奖励：', lines: ['每周各量级前3名分别获得5000、4000、3000 Velmora积分。'] },
  {
    head: '出圈赛奖励：',
    lines: ['各量级前15名获得总决赛入场资格，前3名分别获得1000元、800元、500元油卡。'],
  },
  {
    head: '总决赛奖励：',
    lines: [
      '第一量级前3名：五菱mini、笔记本电脑、电动车',
      '第二量级前3名：笔记本电脑、电动车、1000元油卡',
      '第三量级前3名：电动车、1000元油卡、800元油卡',
    ],
  },
  { head: '积分发放时间规则：', lines: ['比赛期间订单全部为预约单的服务商，不参与排名。'] },
]
