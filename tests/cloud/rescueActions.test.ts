import { expect, test } from 'vitest'
import type { JobCaller } from '@/cloud/jobs/caller'
import { canChangeBattery, rescueActions, type RescueRow } from '@/cloud/rescues/rescueActions'
import { changePhotos } from '@/cloud/rescues/rescuePhotos'
import { reasonsFor } from '@/cloud/rescues/rescueRefusal'

const top: JobCaller = {
  userId: '7',
  dealerId: '70',
  dealerStatus: '1',
  isSubProvider: false,
  userType: 1,
  accountType: '1',
}
const under: JobCaller = { ...top, dealerStatus: '0', isSubProvider: true }
const staff: JobCaller = { ...top, userType: 2, accountType: '3' }
const stranger: JobCaller = { ...top, userId: '' }

const job = (dStatus: string, dTransferStatus = '', dDistributeUserId = '', more: Partial<RescueRow> = {}) =>
  ({ dId: '1', dStatus, dTransferStatus, dDistributeUserId, ...more }) as RescueRow

// The caller, the job, its buttons on a row of the list, and on its own page where those differ.
test.each<[string, JobCaller, RescueRow, string, string?]>([
  ['new', top, job('0'), 'refuse transfer assign'],
  ['new, a provider below another', under, job('0'), 'refuse assign'],
  ['handed to a provider below', under, job('5', '1'), 'refuse assign'],
  ['handed on, not taken yet', top, job('5', '1', '8'), 'callShop transferAnew'],
  ['assigned, mine', top, job('5', '2', '7'), 'refuse start'],
  ['assigned to staff', top, job('5', '2', '8'), 'callRescuer assignAnew'],
  ['accepted by a shop', top, job('50', '1', '8'), 'callShop transferAnew'],
  ['accepted by the shop’s staff', under, job('50', '1', '8'), 'refuse callRescuer assignAnew'],
  ['accepted, mine', top, job('20', '1', '7'), 'refuse start'],
  ['accepted by staff', top, job('50', '2', '8'), 'callRescuer assignAnew'],
  ['accepted, with nobody', top, job('50'), ''],
  ['on the way, mine', top, job('60', '2', '7'), 'cancel arrive'],
  ['on the way, staff', top, job('60', '2', '8'), 'callRescuer assignAnew'],
  ['on the way, a shop', top, job('60', '1', '8'), 'callShop'],
  ['on the way, the shop’s staff', under, job('60', '1', '8'), 'callRescuer'],
  ['arrived, mine', top, job('65', '2', '7'), 'work'],
  ['arrived, a shop', top, job('65', '1', '8'), 'callShop', 'work'],
  ['arrived, the shop’s staff', under, job('65', '1', '8'), 'callRescuer', 'work'],
  ['arrived, staff', top, job('65', '2', '8'), 'callRescuer', 'work'],
  ['staff, new, its state sent as a number', staff, job(0 as unknown as string, '2', '7'), 'refuse start'],
  ['staff, accepted', staff, job('50', '2', '7'), 'refuse start'],
  ['staff, on the way', staff, job('60', '2', '7'), 'cancel arrive', 'arrive cancel'],
  ['staff, arrived', staff, job('65', '2', '7'), 'work'],
  ['staff, arrived, another’s', staff, job('65', '2', '8'), '', 'work'],
  ['finished', top, job('80', '2', '7', { completeType: '1' }), 'open', ''],
  [
    'finished by a jump start lately',
    staff,
    job('80', '2', '7', { completeType: 2, isShow: true }),
    'changeBattery open',
    '',
  ],
  ['finished with a new battery', top, job('80', '2', '7', { completeType: '3', isShow: true }), 'open', ''],
  ['closed', top, job('70', '2', '7'), ''],
  ['suspended', top, job('60', '2', '7', { dProcessStatus: '2' }), ''],
  ['without an account no job is mine', stranger, job('60', '2', ''), 'callRescuer assignAnew'],
  ['without a record', staff, {} as RescueRow, ''],
])('offers a rescue its buttons: %s', (_case, caller, row, inList, onPage = inList) => {
  expect(rescueActions(row, caller, true).join(' ')).toBe(inList)
  expect(rescueActions(row, caller, false).join(' ')).toBe(onPage)
})

test('a battery can be changed for 31 days', () => {
  const ordered = new Date(2026, 4, 1, 12).getTime()
  const row = { dId: '1', orderAddTime: '2026-05-01 12:00:00' }
  expect(canChangeBattery(row, ordered + 2678400_000 - 1)).toBe(true)
  expect(canChangeBattery(row, ordered + 2678400_000)).toBe(false)
  expect(canChangeBattery({ dId: '1' })).toBe(false)
})

test('a single further photo may come as a number', () => {
  const ids = (imgOtherr: string | number | null) =>
    changePhotos({ imgOtherr, imgBattery: '1' }).map(({ src }) => src.split('id=')[1])
  expect(ids(9101)).toEqual(['1', '9101'])
  expect(ids('9101,,9102')).toEqual(['1', '9101', '9102'])
  expect(ids(null)).toEqual(['1'])
})

test('the reasons follow who asks and how far the job is', () => {
  const lists = Object.fromEntries(
    ['RESCUE_REFUSE_OPT1', 'RESCUE_REFUSE_OPT2', 'RESCUE_CANCLE_OPT2', 'RESCUE_CANCLE_OPT3', 'RESCUE_CANCLE_OPT4'].map(
      name => [name, [{ d_name: name.slice(7) }]],
    ),
  )
  const reasons = (state: string, userType: 1 | 2) => reasonsFor(lists, state, userType)[0]
  expect(['0', '5', '10', '50', '60', '65'].map(state => reasons(state, 1))).toEqual([
    'REFUSE_OPT1',
    'REFUSE_OPT1',
    'CANCLE_OPT2',
    'CANCLE_OPT2',
    'CANCLE_OPT3',
    'CANCLE_OPT4',
  ])
  expect(reasons('5', 2)).toBe('REFUSE_OPT2')
})
