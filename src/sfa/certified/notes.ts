import { settings } from '@/app/settings'

export interface NoteCard {
  title: string
  /** What each figure counts. */
  notes: [name: string, text: string][]
}

const states = '“活跃-新开”、“活跃-激活”、“活跃-健康”'
const classes = '电工电器店和商用车维修店'

const electricians: NoteCard = {
  title: '电工店字段说明',
  notes: [
    ['新注册终端', '昨日新增的终端商数量，按审核通过时间统计。'],
    ['新开电工终端', `用户分类为${classes}，且状态为“活跃-新开”的终端商数量。`],
    ['电工终端商用车质保卡数', '电工终端生成的质保卡中，产品使用领域为普通商用车或驻车空调的数量。'],
    ['当月活跃电工渠道', `当月状态为${states}的电工渠道数量。`],
    ['当月电工活跃率', '活跃电工渠道数÷电工终端数×100%。'],
    ['新开客户数', `当月新注册或当月新归入${classes}两类，并且有交易订单的终端商数量。`],
    ['月活率', `每月的活跃比例。电工终端指${classes}，月活跃指状态为${states}。`],
  ],
}

const certified: NoteCard = {
  title: '认证店字段说明',
  notes: [
    ['签约量', '申请认证店时填写的签约量。本月签约量只统计当月10日之前审核通过的认证店。'],
    [
      '签约产品',
      '2023年签约的认证店：Brenlo品牌的普通商用车、驻车空调、农机轻卡产品。2024年签约的认证店：Karsto、ZV、Orvel、Brenlo' +
        '品牌的普通商用车、驻车空调产品，以及Brenlo品牌的农机轻卡产品。2023年签约的认证店从2024年3月起按2024年的规则统计。',
    ],
  ],
}

const { lithiumProducts } = settings
const signed = '锂电签约产品' + (lithiumProducts && `（${lithiumProducts.split(',').join('、')}）`)

const lithium: NoteCard = {
  title: '锂电认证终端字段说明',
  notes: [
    ['签约量', '申请认证时填写的签约量。'],
    ['配送量', `锂电认证审核通过后，${signed}已配送的订单数量。`],
    ['质保卡量', `锂电认证审核通过后，${signed}生成的质保卡数量。`],
  ],
}

export const allNotes = [electricians, certified, lithium]
/** Those that a shop's own figures need. */
export const shopNotes = [certified, lithium]
