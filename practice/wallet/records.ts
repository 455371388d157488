import { sum } from '@/common/values/numbers'
import { ageOf, makeJob, type Sample } from '../cloud/samples'
import type { Job } from '../cloud/jobs'
import type { Goods } from '../cloud/goods'
import { hoursAgo, lately, monthsAgo, timeText, type World } from '../practice'
import { makeRecord } from '../samples'
import { idsOf, makeAccounts, makeEmployee, userByAccount, type PracticeUser } from '../users'

/** What the order cloud owes for one job, and the goods that are to come back for it. */
export interface Settlement {
  dId: string
  /** Who is paid. */
  dealerId: string
  /** 1 a delivery, 2 a return, whose amount is taken off. */
  dType: 1 | 2
  amount: number
  shipPrice: number
  /** The bill that it stands on, once there is one. */
  dedId?: string
  /** Whether the new batteries of the finished job have been given back: 1 and 2 still to come, 3 returned. */
  hhStatus: '1' | '2' | '3'
  /** Rewards and penalties by their number, with a word to each. */
  rewards: Partial<Record<number, [amount: number, note: string]>>
}

export interface Bill {
  dedId: string
  dtId: string
  dealerId: string
  /** "2026年11月". */
  dedTime: string
  /** 1 new, 2 waits for the dealer, 3 confirmed, 4 paid, 5 void. */
  dtStatus: '1' | '2' | '3' | '4' | '5'
  payType: '' | '1' | '2'
  creatDate: string
}

declare module '../practice' {
  interface World {
    /** By the job. */
    settlements: Map<string, Settlement>
    bills: Map<string, Bill>
  }
}

export const topDealerId = '100132'
const topDealer = idsOf(topDealerId)
const provider = idsOf('100101')

/** A dealer at the head of its own network, with staff, two of one name, and sub-providers. */
export function walletPeople(world: World): PracticeUser[] {
  const record = makeRecord(
    topDealerId,
    'FWS',
    {
      name: '龚立新',
      firm: '襄阳汉江蓄电池销售服务有限公司',
      phone: '13800000151',
      district: 420606,
      address: '樊城区长虹路 229 号汉江汽配城 2 栋',
    },
    { userSaleType: 'PF', userClass: '经销商', userDealerNcNo: 'NC420606' },
  )
  const dealer: PracticeUser = {
    account: 'topdealer',
    note: '电商网单一级经销商',
    record,
    accounts: makeAccounts(record, 'SCZX', {
      d_level: '13',
      d_pid: '0',
      dl_top_dealer_status: '1',
      user_true_name: record.userContactName,
    }),
    menu: 'provider',
    reply: { isJxs: 1, ...userByAccount(world, 'provider')!.reply },
  }
  const below = (userId: string, name: string, firm: string, phone: string, address: string): PracticeUser => {
    const person = makeRecord(
      userId,
      'FWS',
      { name, firm, phone, district: 420607, address },
      { userPid: record.userId, userSaleType: 'PF', userClass: '二批商' },
    )
    return {
      record: person,
      accounts: makeAccounts(person, 'SCZX', { d_level: '15', d_pid: topDealer.dealer }),
      menu: 'provider',
    }
  }
  return [
    dealer,
    makeEmployee(dealer, '100133', '李伟', '13800000152'),
    makeEmployee(dealer, '100134', '李伟', '13800000153'),
    makeEmployee(dealer, '100135', '阿不都热依木·买买提', '13800000154'),
    makeEmployee(dealer, '100136', '周强', '13800000155', -1),
    below('100137', '曾凡', '襄州区双沟镇便民电瓶服务部', '13800000156', '襄州区双沟镇人民路 18 号'),
    below('100138', '邓小琴', '襄阳高新区电瓶救援与回收综合服务中心（团山店）', '13800000157', '高新区团山大道 66 号'),
  ]
}

const amounts = [85, 92.5, 110.25, 78.8, 132, 0, 96.1]
const kinds: Goods[] = ['agm60', 'efb', 'agm80', 'set']

/** What the order cloud has promised for the n-th job. */
function priceOf(at: number): Sample['info'] {
  const amount = amounts[at % amounts.length]
  const shipPrice = at % 3 || !amount ? 0 : 15
  return {
    soSettlementPrice: sum(amount, -shipPrice).toString(),
    dShipPrice: String(shipPrice),
    dExt1: shipPrice ? '2' : '',
    distributeSettlementTotalprice: String(amount),
  }
}

/** The finished jobs of each month, the present one first. So a month's bill is the same on every day. */
const jobsInMonths = [4, 12, 9, 8, 6, 5]

/** Finished jobs over half a year, the newest first; some were sent back afterwards. */
function addJobs(world: World) {
  const worker = idsOf('100133').dealerUser
  const add = (dId: string, sample: Sample) => {
    const job = makeJob(world, dId, { dealerId: topDealer.dealer, ...sample })
    world.jobs.set(dId, job)
    return job
  }
  // One that waits, and one under way.
  add('710001', { state: 0, age: ageOf(lately(0.02)), goods: [['agm80', 2]] })
  add('710002', { state: 60, age: ageOf(lately(0.04)), worker })
  const orderTimes = jobsInMonths.flatMap((count, months) =>
    Array.from({ length: count }, (_, at) => (months ? monthsAgo(months, 27 - 2 * at) : lately(0.2 + 2.5 * at))),
  )
  for (const [at, ordered] of orderTimes.entries())
    add(String(710101 + at), {
      state: 80,
      age: ageOf(ordered),
      worker,
      info: priceOf(at),
      goods: [[kinds[at % kinds.length], 1 + (at % 3)]],
      order: at % 5 === 2 ? { storeChannel: 'KA', orderPlatform: 'OTHER' } : { payType: at % 4 ? '2' : '1' },
    })
  for (let at = 0; at < 4; at++)
    add(String(711001 + at), {
      kind: 'return',
      state: at ? 80 : 50,
      age: ageOf(at ? monthsAgo(at, 15) : hoursAgo(10)),
      worker,
      info: priceOf(at),
    })
}

const isFinished = ({ jobs }: World, { dId }: Settlement) => jobs.get(dId)?.detail.tradeDistributeInfo.dStatus === '80'

function settled({ dId, dealerId, kind, detail }: Job, at: number): Settlement {
  const { distributeSettlementTotalprice: price, dShipPrice, dStatus } = detail.tradeDistributeInfo
  const rewards: Settlement['rewards'] =
    at % 4 === 1
      ? { 1: [12.5, '单程 38 公里'], 6: [-20, '超过约定时间 2 小时'], 8: [-50, '未上传安装照片'] }
      : at % 4 === 3
        ? { 5: [30, '22:00 后上门'] }
        : {}
  return {
    dId,
    dealerId,
    dType: kind === 'return' ? 2 : 1,
    amount: Number(price) * (kind === 'return' ? -1 : 1),
    shipPrice: Number(dShipPrice),
    hhStatus: dStatus === '80' ? (['1', '3', '2', '3'] as const)[at % 4] : '1',
    rewards: dStatus === '80' ? rewards : {},
  }
}

/** 0 while the job is not finished. */
export const returnState = (world: World, row: Settlement) => (isFinished(world, row) ? row.hhStatus : '0')

export const monthOfJob = ({ jobs }: World, dId: string) =>
  (jobs.get(dId)?.detail.orderInfo.orderStartTime ?? '').slice(0, 7)

const periodText = (month: string) => `${month.slice(0, 4)}年${month.slice(5)}月`

/** The bills of a dealer: the present month has none yet where there is another, the one before waits for the dealer. */
function addBills(world: World, dealerId: string) {
  const states = ['2', '4', '5', '1', '3'] as const
  const rows = [...world.settlements.values()].filter(row => row.dealerId === dealerId && isFinished(world, row))
  const worked = [...new Set(rows.map(row => monthOfJob(world, row.dId)))].sort().reverse()
  const past = worked.filter(month => month < timeText().slice(0, 7))
  const months = past.length ? past : worked
  for (const [at, month] of months.entries()) {
    const dedId = `${dealerId}${month.replace('-', '')}`
    const dtStatus = states[at % states.length]
    world.bills.set(dedId, {
      dedId,
      dtId: `9${dedId}`,
      dealerId,
      dedTime: periodText(month),
      dtStatus,
      payType: dtStatus === '3' || dtStatus === '4' ? '1' : '',
      creatDate: [`${months[at - 1] ?? timeText().slice(0, 7)}-03 02:00:00`, timeText()].sort()[0],
    })
    for (const row of rows) if (monthOfJob(world, row.dId) === month && dtStatus !== '5') row.dedId = dedId
  }
}

/** Settlements for the finished jobs of both dealers. */
export function addWalletSamples(world: World) {
  if (world.settlements) return
  world.settlements = new Map()
  world.bills = new Map()
  addJobs(world)
  const kept = [...world.jobs.values()].filter(
    ({ kind, dealerId }) => kind !== 'rescue' && [topDealer.dealer, provider.dealer].includes(dealerId),
  )
  for (const [at, job] of kept.entries()) world.settlements.set(job.dId, settled(job, at))
  for (const dealer of [topDealer, provider]) addBills(world, dealer.dealer)
}

/** 2 the job is not finished, 3 finished and not settled, 4 settled. */
export function settlementState(world: World, row: Settlement): '2' | '3' | '4' {
  if (!isFinished(world, row)) return '2'
  return world.bills.get(row.dedId ?? '')?.dtStatus === '4' ? '4' : '3'
}

export const settlementsOf = ({ settlements }: World, dealerId: unknown) =>
  [...settlements.values()].filter(row => row.dealerId === String(dealerId))
