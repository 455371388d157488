/*
 * Builds the rule sections of the voucher campaigns from shared phrases. The campaign's type, and
 * for type 2 also the day, decides what is said about issuing; voucherSections then frames that
 * with time, region, validity, transfer and lookup. The caller passes the day in, so nothing here
 * reads the clock. The battery-selling campaign goes through the same frame with fixed values when
 * the module loads.
 */
import type { RuleSection } from '@/components/content/RulesCard.vue'

const perBattery = '每售出1只并生成质保卡'
const crossCity = '跨地市生成质保卡不发放Karsto券'
const certified = '全国联保认证店'

/** A certified shop's vouchers rise with the batteries that it has sold in the campaign. */
const rising = (series: string, [first, second, third]: number[]) =>
  `Karsto品牌${series}系列驻车电池，${perBattery}：累计第1-40只每只奖励${first}元，第41-80只每只奖励${second}元，第81只起每只奖励${third}元`
const otherBrands = (yuan: number) => `Brenlo、ZV、Orvel品牌K、T系列驻车电池，${perBattery}，奖励${yuan}元`

/**
 * Needs exactly three amounts in the order of the steps; the type number[] does not check that.
 * With [45, 55, 60] a shop that sells 50 batteries gets 40 × 45 + 10 × 55 = 2350 yuan.
 */
const forCertified = (amounts: number[], others: number) => [
  `活动对象：${certified}`,
  rising('K、S', amounts),
  otherBrands(others),
  crossCity,
]

const campaignTwo = [rising('K', [15, 25, 30]), `Karsto品牌S系列驻车电池，${perBattery}，奖励30元`, otherBrands(30)]
/**
 * One array serves type 3 and, from December, type 2, so whoever receives it must not change it.
 */
const campaignTwoAlone: RuleSection[] = [{ points: [`活动对象：${certified}`, ...campaignTwo, crossCity] }]

function bothCampaigns(hasBegun: boolean): RuleSection[] {
  const batteries = `终端商销售K、S、T系列驻车电池，${perBattery}`
  return [
    {
      part: '活动一：针对所有终端',
      points: hasBegun ? [`${batteries}，奖励15元`] : [`${batteries}，奖励20元`, `${certified}每只奖励25元`],
    },
    { part: '活动二：针对全国联保认证店', points: campaignTwo },
    { lines: ['两个活动叠加奖励，跨地市生成质保卡不发放Karsto券'] },
  ]
}

/** Months count from 0. */
const november = { start: new Date(2024, 10, 1), end: new Date(2024, 11, 1) }

/**
 * Numeric keys are strings at run time, so a type such as '2' finds its entry. The values are
 * functions so that the day is looked at on each call, not when the module loads.
 */
const issueRules: Partial<Record<string, (today: Date) => RuleSection[]>> = {
  1: () => [{ points: [`${certified}销售驻车空调电池，${perBattery}，奖励30元`, crossCity] }],
  // Both bounds are local midnights and the end is exclusive: on 31 October the first campaign
  // pays 20 or 25 yuan, from 1 to 30 November 15, and from 1 December campaign two stands alone.
  2: today => (today < november.end ? bothCampaigns(today >= november.start) : campaignTwoAlone),
  3: () => campaignTwoAlone,
  4: () => [{ points: forCertified([45, 55, 60], 60) }],
  5: () => [{ points: forCertified([30, 35, 40], 45) }],
}

/** Whoever opens the campaign without a known type learns all but what is issued. */
function voucherSections(time: string, region: string, issued?: RuleSection[]): RuleSection[] {
  // Without a time the heading stays, with no lines below it. Without issued sections the validity
  // goes as well as the issuing.
  return [
    { heading: '活动时间', lines: time ? [time] : [] },
    { heading: '活动区域', lines: [region] },
    ...(issued
      ? [{ heading: 'Karsto券发放' }, ...issued, { heading: 'Karsto券有效期', lines: ['自首次发放之日起90天内有效'] }]
      : []),
    {
      heading: 'Karsto券流转',
      lines: ['Karsto券可在二级批发商或经销商处购买新电池时抵扣现金，并可通过微信分享、领取进行流转'],
    },
    { heading: 'Karsto券查看', lines: ['在Velmora小程序“我的”-“其他服务”-“Karsto券”中查看'] },
  ]
}

export interface VoucherCampaign {
  type?: string
  prov?: string
  time?: string
}

export const voucherRules = ({ type = '', prov = '', time = '' }: VoucherCampaign, today: Date) =>
  voucherSections(time, `活动区域：${prov}`, issueRules[type]?.(today))

/** The campaign for the batteries of cars, farm machines and light trucks. */
export const sellBatteriesRules = voucherSections(
  '2024.10.10-2024.12.31',
  '活动区域：红河地区、玉溪地区、楚雄地区、丽江地区;',
  [
    {
      points: [
        `终端商销售乘用车、农机、轻卡型号电池，${perBattery}，奖励5元`,
        `终端商销售其他系统或150MF及以上型号电池，${perBattery}，奖励10元`,
        '驻车空调电池不参与本活动',
        crossCity,
      ],
    },
  ],
)
