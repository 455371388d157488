import type { Poster } from '@/components/content/PosterPicture.vue'
import type { RuleSection } from '@/components/content/RulesCard.vue'

export const coinRewards = [
  { title: '首次进货ZAV电池并生成质保卡', lines: ['奖励5个Karsto币'] },
  {
    title: '进货ZAV并生成质保卡',
    lines: ['累计第1-3只，每只奖励3Karsto币', '累计第4只及以上，每只奖励4Karsto币', '奖励仅针对每月前10只质保卡；'],
  },
]

export const coinRules: RuleSection[] = [
  { heading: '活动时间', lines: ['2024年01月01日--2024年5月31日'] },
  {
    heading: '活动规则',
    points: [
      '优选终端提交报名信息，厂家工作人员审核通过后即可参加活动。',
      '享受首次进货奖励后，每月第一张ZAV质保卡不再叠加销量增长奖励。',
      '首次进货奖励仅限参加活动前未生成过ZAV质保卡的优选终端，其他优选终端直接享受销量增长奖励。',
      '优选终端是指客户分类为“乘用车维修店”的终端商。',
    ],
  },
]

/** The campaign's pictures; one without an address is drawn from its words. */
export const coinPosters: Poster[] = [
  { title: 'ZAV专项活动', lines: ['2024年01月01日--2024年5月31日'] },
  { title: '谁能参加', lines: ['客户分类为“乘用车维修店”的优选终端'] },
  { title: '提交报名', lines: ['核对门店信息和门头照片，提交报名信息'] },
  { title: '等待审核', lines: ['厂家工作人员审核通过后即可参加'] },
  { title: '首次进货', lines: ['进货ZAV电池并生成质保卡，奖励5个Karsto币'] },
  { title: '第1-3只', lines: ['每只奖励3Karsto币'] },
  { title: '第4只及以上', lines: ['每只奖励4Karsto币'] },
  { title: '每月前10只', lines: ['每月前10只质保卡可获得奖励'] },
  { title: '生成质保卡', lines: ['进货后生成质保卡，才能获得奖励'] },
  { title: '我的Karsto币', lines: ['可用、已奖励、已使用，一目了然'] },
  { title: '兑换礼品', lines: ['Karsto币可在积分商城兑换礼品'] },
]

/** The rules of the series campaign; providers read of their own reward as well. */
export const seriesRules = (isProvider: boolean): RuleSection[] => [
  { heading: '活动时间', lines: ['2023年8月2日--2023年12月31日'] },
  {
    heading: '活动规则',
    points: [
      '活动型号：Karsto品牌两个系列和ZV品牌一个系列的电池。',
      '服务商将活动系列电池配送给终端商，终端商生成质保卡后，可获得5元奖励，通过微信发放。' +
        (isProvider ? '服务商按星级获得奖励。' : ''),
      '终端商需提交门头照片和营业执照，审核通过后才可参加活动。',
      '终端商需在“我的”中通过“绑定微信”绑定一个微信账号，奖励发放到该账号。',
      '员工生成质保卡的，奖励发放到终端商绑定的微信账号。',
      '符合规则但未收到奖励的，由厂家不定期补发。',
      '未收到奖励的常见原因：未绑定微信；微信对每个账号每天的收款次数和金额有限制。',
    ],
  },
]

export const starRewards: Poster = { title: '服务商星级奖励', lines: ['服务商按星级获得奖励'] }
