import { isOneOf, sameCode } from '@/common/values/codes'
import { exact, rounded, sum, type Amount } from '@/common/values/numbers'
import type { DistributeOrderDetail } from '@/cloud/jobs/records'

export interface FeeLine {
  name: string
  price: Amount
  total?: boolean
}

const returnFees: [field: string, name: string][] = [
  ['fw_amount', '商品服务费'],
  ['price1', '路程补贴'],
  ['price2', '空驶补贴'],
  ['price3', '旧件安时补贴'],
  ['price4', '无旧补贴'],
  ['price5', '夜间补贴'],
  ['price6', '时效奖罚'],
  ['price7', '退单率奖罚'],
  ['price8', '操作规范罚款'],
  ['price9', '其他'],
]

const isDue = (amount: Amount) => !exact(amount).eq(0)

/** What is settled for a job that brings batteries back. */
function returnGoodsFees({ hhdOrder, hhdGoods = [], tradeDistributeInfo }: DistributeOrderDetail) {
  const lines: FeeLine[] = []
  const add = (name: string, price: Amount, total?: boolean) => lines.push({ name, price, total })
  if (hhdOrder) {
    for (const [field, name] of returnFees) if (isDue(hhdOrder[field])) add(name, hhdOrder[field])
    if (lines.length) add('合计', rounded(sum(...lines.map(line => line.price))), true)
    add('还货数量', hhdOrder.goods_num)
    add('还货状态', hhdOrder.hh_status_name)
  }
  const batteries = hhdGoods
    .filter((one, at) => hhdGoods.findIndex(other => other.fgk_goods_sku === one.fgk_goods_sku) === at)
    .map(({ fgk_goods_name = '', fgk_goods_sku = '' }) => fgk_goods_name + fgk_goods_sku)
  if (batteries.length) add('还货商品', batteries.join(','))
  if (!hhdOrder) {
    add('结算金额', tradeDistributeInfo?.soSettlementPrice)
    add('合计', tradeDistributeInfo?.soSettlementPrice, true)
  }
  return lines
}

const shipping = (type: Amount) => (isOneOf(type, 2) ? '远程配送费' : isOneOf(type, 4) ? '空驶配送费' : '')

/** The amounts settled with a provider for a job, as the job's page lists them. */
export function jobFees(job: DistributeOrderDetail, dealerId: string): FeeLine[] {
  const info = job.tradeDistributeInfo ?? {}
  if (info.dHhJxsId) return returnGoodsFees(job)
  const order = job.settlementOrder
  const handedToMe = sameCode(dealerId, info.dSubDealerId)
  const lines: FeeLine[] = [
    { name: '结算价', price: handedToMe ? info.terminalSettlementPrice : info.soSettlementPrice },
  ]
  const add = (name: string, price: Amount) => name && lines.push({ name, price })
  if (isDue(job.totalOldPrice)) add('旧电池金额', job.totalOldPrice)
  if (order) {
    add(shipping(order.soShipType), order.soShipPrice)
    if (order.sxbtPrice) add('时效补贴', order.sxbtPrice)
  } else if (isDue(info.dShipPrice)) add(shipping(info.dExt1), info.dShipPrice)
  if (isDue(info.adjustSettlementPrice)) add('调整金额', info.adjustSettlementPrice)
  const total = exact(info.distributeSettlementTotalprice)
  const own = total.minus(exact(info.soSettlementPrice)).plus(exact(info.terminalSettlementPrice))
  lines.push({ name: '合计', price: rounded(handedToMe ? own : total), total: true })
  return lines
}
