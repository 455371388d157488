import { isOneOf, sameCode } from '@/common/values/codes'
import { quantity } from '@/common/values/figures'
import { exact, sum, type Amount } from '@/common/values/numbers'
import type { FullJob } from '@/cloud/jobs/records'

interface FeeLine {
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
function returnGoodsFees({ hhdOrder, tradeDistributeInfo }: FullJob): FeeLine[] {
  const settled = tradeDistributeInfo?.soSettlementPrice
  const lines = hhdOrder
    ? returnFees.map(([field, name]) => ({ name, price: hhdOrder[field] })).filter(({ price }) => isDue(price))
    : [{ name: '结算金额', price: settled }]
  const total = hhdOrder ? sum(...lines.map(({ price }) => price)) : settled
  return lines.length ? [...lines, { name: '合计', price: total, total: true }] : []
}

/** The batteries that a job brings back, each product once. */
export function returnedGoods({ hhdOrder, hhdGoods = [], tradeDistributeInfo }: FullJob) {
  const facts: [label: string, value?: string][] = []
  if (!tradeDistributeInfo?.dHhJxsId) return facts
  if (hhdOrder) {
    facts.push(['还货数量：', quantity(hhdOrder.goods_num, '只')])
    facts.push(['还货状态：', String(hhdOrder.hh_status_name ?? '')])
  }
  const batteries = hhdGoods
    .filter((one, at) => hhdGoods.findIndex(other => other.fgk_goods_sku === one.fgk_goods_sku) === at)
    .map(({ fgk_goods_name = '', fgk_goods_sku = '' }) => fgk_goods_name + fgk_goods_sku)
  if (batteries.length) facts.push(['还货商品：', batteries.join(',')])
  return facts
}

const shipping = (type: Amount) => (isOneOf(type, 2) ? '远程配送费' : isOneOf(type, 4) ? '空驶配送费' : '')

/** The amounts settled with a provider for a job, as the job's page lists them. */
export function jobFees(job: FullJob, dealerId: string): FeeLine[] {
  const holder = job.tradeDistributeInfo ?? {}
  if (holder.dHhJxsId) return returnGoodsFees(job)
  const order = job.settlementOrder
  const handedToMe = sameCode(dealerId, holder.dSubDealerId)
  const lines: FeeLine[] = [
    { name: '结算价', price: handedToMe ? holder.terminalSettlementPrice : holder.soSettlementPrice },
  ]
  const add = (name: string, price: Amount) => name && lines.push({ name, price })
  if (isDue(job.totalOldPrice)) add('旧电池金额', job.totalOldPrice)
  if (order) {
    add(shipping(order.soShipType), order.soShipPrice)
    if (order.sxbtPrice) add('时效补贴', order.sxbtPrice)
  } else if (isDue(holder.dShipPrice)) add(shipping(holder.dExt1), holder.dShipPrice)
  if (isDue(holder.adjustSettlementPrice)) add('调整金额', holder.adjustSettlementPrice)
  const total = holder.distributeSettlementTotalprice
  const own = total && exact(total).minus(exact(holder.soSettlementPrice)).plus(exact(holder.terminalSettlementPrice))
  lines.push({ name: '合计', price: handedToMe ? own : total, total: true })
  return lines
}
