/*
 * Drives the practice order server through the app's own callOrderServer and follows jobs through
 * their whole life: deliveries and rescues from the first call to the finish, refusals, transfers
 * to a shop or sub-provider, lists and inspections. The helper ask sends a code with its fields,
 * read and list fetch the resulting state, and walk takes a job through a row of steps while
 * checking that none can be skipped. The tests name sample jobs by id and rely on the state these
 * have at the start.
 */
import { beforeEach, expect, it } from 'vitest'
import type { ListedJob, FullJob } from '@/cloud/jobs/records'
import { callOrderServer } from '@/common/requests/backend'
import { http } from '@/platform/http'
import { startPractice } from '../../practice/index'

const provider = { userId: '600101', dealerId: '500101', userType: 1 }
/**
 * Shares its dealerId with the provider: two users acting for one dealer. The shop has a dealer of
 * its own.
 */
const employee = { userId: '600102', dealerId: '500101', userType: 2 }
const shop = { userId: '600201', dealerId: '500201', userType: 1 }
const subProvider = '500104'

beforeEach(() => {
  // A new practice for each test, as the tests move the same sample jobs on; 700101, for one, is
  // used by two of them.
  http.send = startPractice().send
})

/**
 * Returns the inner reply with returnCode and rmk, so that a test can read a refusal as a normal
 * answer. Most codes belong to the default service; others need their sid named.
 */
async function ask<Data = Record<string, unknown>>(
  optCode: string,
  fields: object = {},
  sid = 'distribute.frame.service',
) {
  const { biz } = await callOrderServer<Data>(sid, optCode, { ...fields })
  // The tests know the sample records, so they take `data` as present.
  return { ...biz, data: biz.data as Data }
}
const read = async (dId: string) => (await ask<FullJob>('queryDistributeOrderDetailMini', { dId })).data
const stateOf = async (dId: string) => (await read(dId)).tradeDistributeInfo?.dStatus

/**
 * The codes for delivery and return differ only in the ending Mini, so they are easily mixed up.
 */
const lists = {
  delivery: 'queryTradeDistributeListByKeyWordsForNewVersionMini',
  rescue: 'queryTradeDistributeListForCPICMini',
  return: 'queryTradeDistributeListByKeyWordsForNewVersion',
}
async function list(kind: keyof typeof lists, caller: object, more: object = {}) {
  // The additions come last and so can replace the tab, the search or the page. The page size of
  // 100 is meant to bring a whole list at once.
  const fields = { ...caller, type: 4, keyWords: '', pageNo: 1, pageSize: 100, ...more }
  return (await ask<{ dataKey: ListedJob[] }>(lists[kind], fields)).data.dataKey
}
const ids = (rows: ListedJob[]) => rows.map(({ dId }) => dId)

type Step = [optCode: string, fields: object, state: string, stamped: string]

/** Takes each step in turn; none is done before its turn, and none but the first two a second time. */
async function walk(dId: string, steps: Step[]) {
  // Some codes read dId and others dIds, so both are sent. The step's own fields come last and may
  // replace the employee's, as the userType of a delivery's start does.
  const call = (fields: object) => ({ dId, dIds: dId, ...employee, ...fields })
  for (const [at, [optCode, fields, state, stamped]] of steps.entries()) {
    // Tries the steps whose turn has not come. At the first step the loop begins with the third,
    // because the second, the assignment, may be done without the first. From the second step on
    // it begins with the one that follows: at index 3 it tries index 4 and later.
    for (const [later, more] of steps.slice(Math.max(at + 1, 2)))
      expect(await ask(later, call(more)), `${later} before ${optCode}`).toMatchObject({
        returnCode: '-1',
        rmk: '订单状态已变化，请刷新后重试',
      })
    expect(await ask(optCode, call(fields)), optCode).toMatchObject({ returnCode: '1' })
    const { orderInfo, tradeDistributeInfo } = await read(dId)
    expect(tradeDistributeInfo!.dStatus, optCode).toBe(state)
    // The time stamp may lie in either of the two records, so they are merged before looking; a
    // text that starts with a four-digit year will do.
    expect({ ...tradeDistributeInfo, ...orderInfo }, optCode).toHaveProperty(stamped, expect.stringMatching(/^\d{4}-/))
  }
  // Once the job is finished, a repeat of any step but the first has to be refused.
  for (const [optCode, fields] of steps.slice(1))
    expect(await ask(optCode, call(fields)), `${optCode} again`).toMatchObject({ returnCode: '-1' })
}

it('carries a delivery from the first call to the installed batteries', async () => {
  const dId = '700101'
  // The employee sees the job only after it has been assigned, as the check after the walk shows.
  expect(ids(await list('delivery', employee))).not.toContain(dId)
  const count = async () => Number((await ask('queryDistributeTotalNumByCategory', provider)).data.c_peisong)
  const open = await count()
  const codes = {
    dId,
    goodsArray: JSON.stringify([{ goodsSku: 'KS', barCodes: 'KS2611080001', bzDate: '2026-11-08' }]),
  }
  // Battery codes are refused as long as the job is not finished; the same call succeeds after the
  // walk.
  expect((await ask('psBarcodeSC', codes)).returnCode).toBe('-1')

  await walk(dId, [
    ['callReceiver', {}, '0', 'contactTime'],
    ['dealerDistributeOrder', { distributeUserId: employee.userId }, '50', 'dAcceptTime'],
    ['deliverStartDistributeOrder', { userType: '3' }, '60', 'dDistributeTime'],
    ['beginInstallMini', {}, '65', 'dArriveTime'],
    ['deliverFinishDistributeOrder', { installPhoto: ['10001', '10002'] }, '80', 'dInstallFinishTime'],
  ])
  expect((await read(dId)).tradeOrderDistribution?.installPhoto).toEqual(['10001', '10002'])
  // The codes may be sent again when the first answer was lost.
  for (const attempt of [1, 2]) expect(await ask('psBarcodeSC', codes), `${attempt}`).toMatchObject({ returnCode: '1' })
  expect(ids(await list('delivery', employee))).toContain(dId)
  // The finished job is no longer counted as open. Comparing with the earlier count keeps the test
  // independent of the number of samples.
  expect(await count()).toBe(open - 1)
})

it('carries a rescue from its time to the later battery change', async () => {
  const dId = '800101'
  const done = { imgBill: '10001', imgOther: '10002,10003' }
  // The first step only sets a time and leaves the state at 0; the assignment then moves the job
  // to 50, just as with a delivery.
  await walk(dId, [
    ['updateServiceTime', { serviceTime: '2026-05-06 12:30:00' }, '0', 'dServiceTime'],
    ['dealerDistributeOrder', { distributeUserId: employee.userId }, '50', 'dAcceptTime'],
    ['deliverStartRescueOrder', { vehicleNo: '鄂A·12345' }, '60', 'dDistributeTime'],
    ['beginInstallMini', {}, '65', 'dArriveTime'],
    ['confirmRescueCompleteConnect', { ...done, completeType: 1 }, '80', 'dInstallFinishTime'],
  ])
  expect((await read(dId)).orderRescue).toMatchObject({
    ...done,
    completeType: '1',
    rescueName: '赵磊',
    rescueVehicleNo: '鄂A·12345',
  })

  // The later battery change uses the same code as the finish above, told apart by its
  // completeType.
  const change = {
    dIds: dId,
    completeType: 3,
    changeBatteryStartTime: new Date(2026, 4, 7, 8).getTime(),
    imgBattery: '10004',
    imgOther: '10005',
  }
  expect(await ask('confirmRescueCompleteConnect', change)).toMatchObject({ returnCode: '1' })
  // The change sent as type 3 is kept as type 5. Its imgOther is stored under imgOtherr, so the
  // pictures from the first finish remain in imgOther. The start was given in milliseconds of
  // local time, where month 4 is May, and is read back as text.
  expect((await read(dId)).orderRescue).toMatchObject({
    ...done,
    completeType: '5',
    changeBatteryStartTime: '2026-05-07 08:00:00',
    imgBattery: '10004',
    imgOtherr: '10005',
  })
  // A job takes the battery change once; the same call again is refused.
  expect((await ask('confirmRescueCompleteConnect', change)).returnCode).toBe('-1')
})

it('lets staff give a delivery back, and closes what else is refused', async () => {
  // Refusals name the job by dIds, while cancelInstallMini below takes dId.
  const refuse = (dIds: string, optCode: string, caller: object) =>
    ask(optCode, { dIds, ...caller, refuseReason: '人手不足', refuseRmark: '' })

  await refuse('700151', 'deliverRefusedOrder', employee)
  // The job is open again and belongs to nobody, but the list of refusals still knows who gave it
  // back.
  expect((await read('700151')).tradeDistributeInfo).toMatchObject({ dStatus: '0', dDistributeUserId: '' })
  expect((await ask('dealerRefusedOrderList', { dId: '700151' })).data).toEqual([
    { toDistributeUserId: employee.userId },
  ])

  await refuse('700161', 'deliverRefusedOrder', employee)
  await refuse('700150', 'dealerRefusedOrder', provider)
  await refuse('800151', 'deliverRefusedOrder', employee)
  await ask('cancelInstallMini', { dId: '700165', ...provider })
  // Four ways to the closed state 70: the same employee's refusal that reopened 700151 closes
  // 700161 and the rescue 800151, the dealer refuses 700150, and 700165 is cancelled.
  expect(await Promise.all(['700161', '700150', '800151', '700165'].map(stateOf))).toEqual(['70', '70', '70', '70'])
  const closed = (await list('rescue', provider)).find(({ dId }) => dId === '800151')
  expect(closed?.cancleReson).toBe('人手不足')
  expect(await refuse('700180', 'dealerRefusedOrder', provider)).toMatchObject({ returnCode: '-1' })
  // A job on hold is turned down with a message of its own, not with the one about a changed
  // state.
  expect(await refuse('700162', 'dealerRefusedOrder', provider)).toMatchObject({ rmk: '订单已挂起，暂时不能操作' })
})

it('hands a job to a shop, which works it, and takes it back', async () => {
  const dId = '700101'
  const { orderInfo } = await read(dId)
  await ask('dealerTransferOrder', { dIds: dId, ...provider, transferDealerId: shop.dealerId })
  // After the transfer the job waits in state 5 for the shop to assign it. It shows in the shop's
  // list and stays in the provider's.
  const handed = {
    dStatus: '5',
    dTransferStatus: '1',
    dSubDealerId: shop.dealerId,
    subDealerContactMobile: '13800000002',
  }
  expect((await list('delivery', shop)).find(row => row.dId === dId)).toMatchObject(handed)
  expect(ids(await list('delivery', provider))).toContain(dId)

  await ask('dealerDistributeOrder', { dIds: dId, ...shop, distributeUserId: shop.userId })
  // The shop's assignment leads to the usual state 50, and the job remains marked with the shop's
  // dealer.
  expect((await read(dId)).tradeDistributeInfo).toMatchObject({ dStatus: '50', dSubDealerId: shop.dealerId })

  // A sub-provider of level 13 gets the order anew.
  const { data } = await ask(
    'queryTradeOrderByOrderIdForDistribute',
    { orderId: orderInfo!.orderId },
    'order.base.service',
  )
  expect(data).toMatchObject({
    orderdto: { orderNo: orderInfo!.orderNo },
    delivery: { receiverName: expect.any(String) },
  })
  // Works on the order and not on the job, yet it is the same dId that leaves the shop's list and
  // turns up in the sub-provider's.
  await ask('doTradeDistribute', { orderId: orderInfo!.orderId, dealerId: subProvider }, 'order.base.service')
  expect(ids(await list('delivery', shop))).not.toContain(dId)
  expect(ids(await list('delivery', { ...shop, dealerId: subProvider }))).toContain(dId)

  // By assigning the job to one of its own users, the provider takes it back, and it leaves the
  // sub-provider's list.
  await ask('dealerDistributeOrder', { dIds: dId, ...provider, distributeUserId: provider.userId })
  expect(ids(await list('delivery', { ...shop, dealerId: subProvider }))).not.toContain(dId)
})

it('lists jobs by tab, search and page', async () => {
  // Gives the distinct states in a tab, sorted and joined, so 50, 10, 50, 30, 20 would read
  // "10,20,30,50".
  const states = async (kind: keyof typeof lists, type: number | string) =>
    [...new Set((await list(kind, provider, { type })).map(({ dStatus }) => dStatus))].sort().join()
  expect(await Promise.all(['1', '2', '5', '3'].map(type => states('rescue', type)))).toEqual([
    '0,5',
    '10,20,30,50',
    '60,65',
    '80',
  ])
  expect([await states('return', 1), await states('return', 2)]).toEqual(['50', '80'])

  const all = ids(await list('delivery', provider))
  // Pages count from 1: page 2 with 10 rows must equal the rows at index 10 to 19 of the whole
  // list.
  expect(ids(await list('delivery', provider, { pageNo: 2, pageSize: 10 }))).toEqual(all.slice(10, 20))
  expect(ids(await list('delivery', provider, { keyWords: '700104' }))).toEqual(['700104'])
  // The search looks beyond the job's id, since 800102 does not contain this text.
  expect(ids(await list('rescue', provider, { keyWords: 'D19306' }))).toContain('800102')
})

it('knows staff, sub-providers and labelled batteries', async () => {
  const staff = await ask(
    'getNetWorkUserListByPidNoPage',
    { uPid: provider.dealerId, userName: '' },
    'dealer.frame.dealer',
  )
  expect(staff.data).toEqual(
    expect.arrayContaining([expect.objectContaining({ userId: employee.userId, statusStr: '配送中' })]),
  )
  const below = { dPid: provider.dealerId, searchValue: '宏顺', type: 1 }
  expect((await ask('queryDealerListBydPid', below, 'dealer.frame.dealer')).data).toMatchObject([
    { dId: shop.dealerId },
  ])
  const battery = async (qrCode: string) =>
    (await ask<{ Data: unknown }>('queryBarcodeSku', { qrCode, flag: '-1' }, 'electronicWarranty.service')).data.Data
  expect(await battery('KS2611080001')).toMatchObject({ QrCode: 'KS2611080001', NcfProCode: 'KS-AGM60-L2' })
  // For an unknown code, Data is a text in place of the battery's record, so a caller has to check
  // its type.
  expect(await battery('KS0')).toEqual(expect.any(String))
})

it('takes an inspection to its result', async () => {
  // This qualityId has the same digits as the provider's userId but names an inspection.
  const inspect = (optCode: string, fields: object = {}) =>
    ask(optCode, { qualityId: '600101', dealerId: provider.dealerId, ...fields }, 'order.base.service')
  const result = { photos: '1,2,3', result: '属于质量问题', needChange: '1', remark: '' }
  const open = async () =>
    Number((await inspect('queryTradeQualityList', { qualityNo: '', qualityStatus: 2 })).data.length)
  const before = await open()
  expect((await inspect('savaQualityStartTime')).returnCode).toBe('1')
  expect((await inspect('finishTradeQuality', result)).returnCode).toBe('1')
  // The photos are sent as photos and read back as qualityImgs.
  expect((await inspect('queryTradeQualityDetail')).data).toMatchObject({ qualityStatus: '3', qualityImgs: '1,2,3' })
  expect(await open()).toBe(before - 1)
  // After its result the inspection can't be refused any more.
  expect(await inspect('refuseTradeQuality', { reason: '其他' })).toMatchObject({ returnCode: '-1' })
})
