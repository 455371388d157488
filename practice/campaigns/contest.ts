/*
 * Supplies the sample data of a contest: the texts of its periods, a block of figures, ranking
 * lists for dealers and cities, and the quiz questions. Every date is counted from the present
 * moment through mondayOf, so the calendar moves along with the real date. That is why the period
 * texts and statistics are functions, while the figures and questions are plain constants.
 */
import { timeText } from '../practice'

/**
 * Both are sets, so asking or answering a second time leaves a single entry.
 */
interface ContestState {
  /** Providers, by dealer id, that have asked for the next tier up. */
  challenged: Set<string>
  /** Points accounts that have answered in a hall. */
  answered: Set<string>
}

declare module '../practice' {
  interface World {
    cityContest: ContestState
  }
}

const day = 86_400_000
const dayText = (time: number) => timeText(time).slice(0, 10)
const shortDay = (time: number) => `${new Date(time).getMonth() + 1}月${new Date(time).getDate()}日`

/** Today always lies in the contest's third week. */
export const currentWeek = 3
/**
 * Steps back to this week's Monday, then by whole weeks. Adding 6 modulo 7 makes Monday 0 and
 * Sunday 6: on a Wednesday, (3 + 6) % 7 goes back 2 days, and week 2 goes back 7 more. The time of
 * day stays that of now, so only the date part of the result is of use.
 */
const mondayOf = (week: number) => Date.now() - ((new Date().getDay() + 6) % 7) * day + (week - currentWeek) * 7 * day

/** The notice, the three heats, the knock-out stage and the final: first week and number of weeks. */
const periods = [
  [1, 1],
  [2, 1],
  [3, 1],
  [4, 1],
  [2, 4],
  [6, 4],
]

/**
 * A period ends on the day before the Monday that follows its last week, so [6, 4] runs from the
 * Monday of week 6 to the Sunday of week 9.
 */
export const periodTexts = () =>
  periods.map(([week, weeks]) => `${shortDay(mondayOf(week))}-${shortDay(mondayOf(week + weeks) - day)}`).join(';')

export const figures = {
  effect_rank: 2,
  order_count: 26,
  order_effect_ave: '38.5',
  peak_order_ninety: 11,
  peak_order_ninety_ratio: 0.57,
  common_order_forty: '14',
  common_order_forty_ratio: '0.925',
  effect_differ: 1.5,
  is_js: 1,
  is_ry: 0,
}

export const statistics = () => {
  const firstHeat = `${dayText(mondayOf(2))} - ${dayText(mondayOf(3) - day)}`
  const days = [...Array(7).keys()].map(at => dayText(mondayOf(2) + at * day))
  // Ranks and averages are matched to the days by position, so both lists need seven entries.
  // Without a prize the weekly row has no jl key at all, whereas the daily rows carry 0.
  const rows = (ranks: number[], averages: (number | string)[], won?: string) => [
    ...days.map((add_day, at) => ({
      nameType: '每日',
      add_day,
      order_effect_ave: averages[at],
      effect_rank: ranks[at],
      jl: 0,
    })),
    { nameType: '第一轮周赛', add_day: firstHeat, order_effect_ave: 41.256, effect_rank: 2, ...(won && { jl: won }) },
  ]
  // The dealer's days include a rank of 0 with an empty average, an average of 0 and one of 1020,
  // so a page meets the unusual values too.
  return {
    dealerPMList: rows([5, 3, 0, 2, 2, 1, 2], [45.456, 39, '', 0, 1020, 36.2, 38.5], '4000积分'),
    dealerBDList: [
      {
        mybd: { effect_rank: 2 },
        otherbd: [
          { shop_name: '武汉鑫动力汽车电瓶销售服务有限公司江汉分公司' },
          { shop_name: '武汉恒电服务商' },
          { shop_name: '宜昌速达电瓶' },
          { shop_name: '襄阳汽配城总店' },
        ],
      },
    ],
    cityPMList: rows([4, 4, 3, 3, 2, 2, 2], [52, 49.5, 47, 46.25, 44, 43, 42.1]),
    cityBDList: [
      {
        mybd: { city_name: '武汉市', effect_rank: 2 },
        otherbd: [{ city_name: '成都市' }, { city_name: '武汉市' }, { city_name: '恩施土家族苗族自治州' }],
      },
    ],
  }
}

/**
 * Letters come from the position, so '6V', '12V', '36V' become "A:6V;B:12V;C:36V". There are
 * letters for four options only, and a semicolon inside an option would look like a separator.
 */
const question = (q_data: string, q_answer: string, ...options: string[]) => ({
  q_data,
  q_select: options.map((text, at) => `${'ABCD'[at]}:${text}`).join(';'),
  q_answer,
})

/**
 * The answer is a letter, not a text: reordering the options of a question means changing its
 * letter as well.
 */
export const questions = [
  question('网单时效PK中，普通时段是指？', 'B', '8:00-12:00', '10:00-17:00', '17:00-22:00'),
  question('普通时段的订单，多少分钟内完成计入荣誉奖？', 'A', '40分钟', '60分钟', '90分钟'),
  question('高峰时段的订单，多少分钟内完成计入荣誉奖？', 'C', '40分钟', '60分钟', '90分钟'),
  question('第一量级的月均网单量是？', 'D', '10单以上', '50单以上', '100单以上', '200单及以上'),
  question('周赛一共有几轮？', 'B', '两轮', '三轮', '四轮'),
  question('拆卸汽车蓄电池时，应先断开哪一极？', 'B', '正极', '负极', '同时断开'),
  question('安装汽车蓄电池时，应先连接哪一极？', 'A', '正极', '负极', '都可以'),
  question('装有自动启停系统的车辆应选用哪种蓄电池？', 'C', '普通富液电池', '干荷电池', 'AGM或EFB电池'),
  question('汽车蓄电池的额定电压通常是？', 'B', '6V', '12V', '36V'),
  question('蓄电池标签上的CCA表示什么？', 'A', '冷启动电流', '充电次数', '额定重量'),
  question('更换电池前接上备用电源，是为了？', 'C', '给旧电池充电', '让发动机启动', '保存车辆的设置'),
  question('蓄电池接线柱出现白色粉末，应该？', 'B', '不用处理', '清洁后涂抹保护剂', '直接加水'),
  question('废旧铅蓄电池应如何处理？', 'A', '交给有资质的回收单位', '当普通垃圾丢弃', '自行拆解'),
  question('车辆长期停放时，如何保护蓄电池？', 'C', '打开车灯', '每天鸣笛', '断开负极或定期启动'),
  question('电解液溅到皮肤上，第一步应该？', 'A', '用大量清水冲洗', '用纸擦干', '涂抹药膏'),
  question('铅蓄电池充电时会产生哪种易燃气体？', 'B', '氮气', '氢气', '二氧化碳'),
  question('寒冷天气下，蓄电池的容量会？', 'B', '上升', '下降', '不变'),
  question('上门换电池时，到达后首先应该？', 'A', '与客户确认车型和电池型号', '直接拆下旧电池', '先收款'),
  question('安装完成后，应检查什么？', 'C', '轮胎气压', '机油液位', '启动电压和充电电压'),
  question('电子质保卡应在什么时候录入？', 'A', '安装完成后立即录入', '一个月后', '客户报修时'),
]
