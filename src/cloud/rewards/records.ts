import type { Amount } from '@/common/values/numbers'
import type { Maybe } from '@/common/requests/reply'
import type { NumberedOrder } from '@/cloud/returnGoods/records'

/** What an order earned and lost beside its price. */
export interface RewardPenaltyRow extends NumberedOrder {
  hh_id?: Maybe<number | string>
  /** The total. */
  jfHj?: Amount
  /** `price1` to `price9`, and `price_sm1` to `price_sm9` with a word to each. */
  [kind: `price${number}` | `price_sm${number}`]: Maybe<number | string>
}

const kinds = [
  '路程补贴',
  '空驶补贴',
  '旧件安时补贴',
  '无旧补贴',
  '夜间补贴',
  '时效奖罚',
  '退单率奖罚',
  '操作规范罚款',
  '其他',
]

interface RewardPenaltyKind {
  title: string
  amount: Amount
  note?: Maybe<number | string>
}

/** The kinds that an order has. */
export const kindsOf = (row: RewardPenaltyRow): RewardPenaltyKind[] =>
  kinds
    .map((title, at) => ({ title, amount: row[`price${at + 1}`], note: row[`price_sm${at + 1}`] }))
    .filter(({ amount }) => amount)
