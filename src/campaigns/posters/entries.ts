/*
 * Holds the fixed content of the campaign pages as one table, from a campaign's name to its
 * pictures, rules, footnote and tap action. The table is plain data, built once when the module
 * loads, and entries may share texts or whole rule lists. The satisfies check compares each entry
 * with PosterEntry but keeps the exact keys, and PosterName is derived from those keys.
 */
import type { Poster } from '@/components/content/PosterPicture.vue'
import type { RuleSection } from '@/components/content/RulesCard.vue'
import { campaignFoot } from '../texts'
import { sellBatteriesRules } from './voucherRules'

/**
 * Every field is optional because campaigns differ in what they show: zhejiangWarranty has rules
 * alone, r318 pictures alone, sellBatteries both. Indexing the table with a PosterName gives a
 * union of the literal entry types, so code that reads a field some entries lack has to treat the
 * entry as a PosterEntry first.
 */
export interface PosterEntry {
  posters?: Poster[]
  rules?: RuleSection[]
  rulesTitle?: string
  /**
   * Three entries set it: zavPoints with the shared campaignFoot, vouchers and sellBatteries with
   * voucherFoot.
   */
  foot?: string
  /** What a tap opens: the campaign's questionnaire, or its event in the maker's video channel. */
  action?: 'questionnaire' | 'videoEvent'
}

/**
 * Serves both as the value of a fact and, in videoEvent, as a line of its own, so it has to read
 * well in either place.
 */
const askManager = '请咨询业务人员'
const voucherFoot = '活动最终解释权归Karsto集团贸易有限公司所有'

/** A campaign's pictures come with their addresses; a poster without one is drawn from its words. */
export const posterEntries = {
  contestWarmUp: {
    posters: [
      { lines: ['比时效，赢大奖！'] },
      { title: '参赛对象', lines: ['服务网单的服务商，和他们所在的城市'] },
      { title: '比什么', lines: ['完成一单平均用时越短，排名越靠前'] },
      {
        title: '量级公示',
        facts: { 第一量级: '月均200单以上', 第二量级: '月均50单-200单', 第三量级: '月均10单-50单' },
      },
      { title: '量级挑战', lines: ['公示期内可向更高一级量级发起一次挑战'] },
      { title: '周赛', lines: ['三轮，每轮7天', '各量级前三名每周获得5000、4000、3000积分'] },
      { title: '出圈赛', lines: ['各量级前15名晋级总决赛', '前三名获得1000元、800元、500元油卡'] },
      {
        title: '总决赛',
        facts: {
          第一量级: '五菱mini、笔记本电脑、电动车',
          第二量级: '笔记本电脑、电动车、1000元油卡',
          第三量级: '电动车、1000元油卡、800元油卡',
        },
      },
      { title: '荣誉奖', lines: ['普通时段40分钟、高峰时段90分钟内完成的订单都达到90%'] },
      { title: 'PK联动答题', lines: ['银Veyl馆最高可获200积分', '金Veyl馆最高可获300积分'] },
    ],
  },
  shopChallenge: { posters: [{ menu: true, facts: { 挑战对象: '终端商', 活动详情: askManager } }] },
  providerChallenge: { posters: [{ menu: true, facts: { 挑战对象: '服务商', 活动详情: askManager } }] },
  newEnergy: { posters: [{ menu: true, lines: ['新能源辅助电池活动'], facts: { 活动详情: askManager } }] },
  karstoShop: {
    posters: [
      { menu: true, lines: ['诚邀您的门店加入'] },
      { menu: true, title: '我要加入', lines: ['请联系业务人员'] },
    ],
  },
  r318: { posters: [{ facts: { 活动型号: 'Dravikr318', 活动详情: askManager } }] },
  parkingAirConditioner: {
    posters: [
      {
        facts: {
          终端商: '每售出1只活动电池并生成质保卡，奖励15元',
          服务商: '每扫码配送1只活动电池给终端商，奖励5元',
          活动型号: '6-QWD-180MF、6-QWD-200MF、6-QWD-220MF、N200、N220',
          奖励发放: '发放到您在“我的”中绑定的微信账户',
        },
      },
    ],
  },
  videoEvent: {
    posters: [
      { menu: true, tappable: true, lines: ['微信视频号活动'] },
      { menu: true, title: '参与方式', lines: ['在微信视频号中参加活动'], button: '立即参与' },
      { menu: true, title: '活动奖励', lines: ['千元好礼'] },
      { menu: true, title: '活动详情', lines: [askManager] },
    ],
    action: 'videoEvent',
  },
  prizes: {
    posters: [{ lines: ['填写活动问卷，赢取豪华大奖'], button: '立即参与' }],
    action: 'questionnaire',
  },
  zhejiangWarranty: {
    rules: [
      { heading: '活动范围', lines: ['浙江省全省'] },
      { heading: '活动时间', lines: ['2024年3月1日-2024年12月31日'] },
      {
        heading: '活动规则',
        points: [
          '终端商通过小程序下单向服务商采购乘用车电池，销售给车主并生成质保卡，每只奖励现金5元。',
          '各终端商的质保卡奖励由分公司于每月30日汇总，以冲抵货款的方式发放到上级经销商账户，再由上级经销商发放给终端商。',
        ],
      },
    ],
  },
  zavPoints: {
    rules: [
      { heading: '活动时间', lines: ['2024年6月1日—2024年8月31日'] },
      {
        heading: '活动规则',
        points: [
          '活动对象为Velmora终端商，每售出1只ZAV电池并生成质保卡，奖励300积分，可在积分商城使用。',
          '积分发放需符合Velmora系统的积分发放要求。',
          '每个终端商每月最多计算15张质保卡。',
        ],
      },
    ],
    foot: campaignFoot,
  },
  vouchers: {
    posters: [{ title: '卖电池 赢Karsto券', lines: ['售出电池并生成质保卡，即可获得Karsto券'] }],
    rulesTitle: '活动规则',
    foot: voucherFoot,
  },
  sellBatteries: {
    posters: [
      {
        title: '卖电池 赢Karsto券',
        lines: ['乘用车、农机、轻卡电池每只奖励5元，其他系统或150MF及以上型号每只奖励10元'],
      },
    ],
    rules: sellBatteriesRules,
    rulesTitle: '活动规则',
    foot: voucherFoot,
  },
} satisfies Record<string, PosterEntry>

/**
 * Follows the table: a new entry extends it, and a removed one makes its users fail to compile.
 * Annotating the table as a Record instead of using satisfies would widen this to string and lose
 * that check.
 */
export type PosterName = keyof typeof posterEntries
