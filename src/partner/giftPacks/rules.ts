/**
 * Holds the texts that explain a gift pack: who may have it, on which conditions and within which
 * limits. `rulesOf` picks them by the pack's type; sentences that several types share stand once
 * as constants.
 */
export interface PackRules {
  title: string
  who: string
  conditions: string[]
  limits: string[]
}

/**
 * Each type below begins its limits with this sentence, so a new wording reaches them all.
 */
const lapsesAfter60Days = '达到条件的礼包须在60天内领取，逾期自动失效。'
const oncePerShop = '每家门店仅限领取1次。'
/**
 * A whole list, unlike the two texts above: types 4 and 7 hold this same array as their
 * conditions.
 */
const soldSignedProducts = ['签约产品全年累计配送10单，或累计录入质保卡10张。']

/**
 * Types 11 and 12 have a name and picture in `packs.ts` but no entry here, so `rulesOf('11')`
 * gives undefined.
 */
const rules: Record<string, PackRules> = {
  1: {
    title: '签约礼包规则',
    who: '新签约的服务商',
    conditions: ['注册终端店满10家；', '有1单终端订单并生成电子质保卡。'],
    limits: [lapsesAfter60Days, '每个服务商账号仅限领取1个签约礼包。'],
  },
  2: {
    title: '拜访礼包规则',
    who: '2星及以上服务商',
    conditions: ['当月星级评定达到2星。'],
    limits: [lapsesAfter60Days, '每月统计1次，统计时间为每月1日。'],
  },
  3: {
    title: '升级礼包规则',
    who: '3星及以上服务商',
    conditions: ['连续3个月达到3星及以上；', '获得礼包后，从次月起重新计算，再连续3个月达到3星及以上。'],
    limits: [lapsesAfter60Days, '每个服务商每年最多领取2个升级礼包。'],
  },
  4: {
    title: '认证店签约礼包规则',
    who: '全国联保认证店',
    conditions: soldSignedProducts,
    limits: [lapsesAfter60Days, oncePerShop],
  },
  5: {
    title: '认证店司机礼包规则',
    who: '认证店',
    conditions: ['上月签约产品每录入6张质保卡，可领取1个司机礼包。'],
    limits: [lapsesAfter60Days, '每月1日发放上月的司机礼包。'],
  },
  6: {
    title: '认证店奖励礼包规则',
    who: '全国联保认证店',
    conditions: ['2023年7月和8月，签约产品累计录入质保卡24张。'],
    limits: [lapsesAfter60Days, oncePerShop],
  },
  7: {
    title: '认证店授权牌礼包规则',
    who: '全国联保认证店',
    conditions: soldSignedProducts,
    limits: [lapsesAfter60Days, oncePerShop],
  },
  8: {
    title: '认证店物资奖励礼包规则',
    who: '全国联保认证店',
    conditions: ['22年合同期内，累计销售签约产品并录入质保卡50张，奖励放电叉1把。'],
    limits: [lapsesAfter60Days, oncePerShop],
  },
}

/** Nothing for the types that have none. */
export const rulesOf = (type: string): PackRules | undefined => rules[type]
