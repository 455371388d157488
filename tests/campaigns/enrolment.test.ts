/*
 * Checks two decisions as plain functions: which state a campaign shows for an enrolment at a
 * given moment, and what keeps a shop out of the series campaign. Both take numbers and texts
 * alike, and must keep a missing status apart from 0.
 */
import { expect, test } from 'vitest'
import { campaignState, timeToBegin } from '@/campaigns/enrolment/enrolment'
import { obstacleOf, type Obstacle } from '@/campaigns/enrolment/series'

/**
 * Takes the month from 1, as people write it, and gives local time.
 */
const at = (...[year, month, day, hour, minute, second]: number[]) =>
  new Date(year, month - 1, day, hour, minute, second).getTime()

// Without an audit state the date decides: open from one second after the new year until the end
// of May. An audit state goes before the date, so an enrolment still waits in June and is approved
// even in 2023.
test.each([
  [undefined, at(2024, 1, 1, 0, 0, 0), 'early'],
  [undefined, at(2024, 1, 1, 0, 0, 1), 'open'],
  [undefined, at(2024, 5, 31, 23, 59, 59), 'open'],
  [undefined, at(2024, 6, 1, 0, 0, 0), 'ended'],
  // A missing audit state is not "under audit".
  [{ remark: '' }, at(2024, 3, 1, 0, 0, 0), 'open'],
  [{ audit_status: '' }, at(2024, 6, 1, 0, 0, 0), 'ended'],
  [{ audit_status: 0 }, at(2024, 6, 1, 0, 0, 0), 'waiting'],
  [{ audit_status: '0' }, at(2024, 6, 1, 0, 0, 0), 'waiting'],
  [{ audit_status: '1' }, at(2023, 6, 1, 0, 0, 0), 'approved'],
  [{ audit_status: 2 }, at(2024, 6, 1, 0, 0, 0), 'rejected'],
  [{ audit_status: 4 }, at(2024, 6, 1, 0, 0, 0), 'unknown'],
])('enrolment %o at %i: %s', (enrolment, now, state) => expect(campaignState(enrolment, now)).toBe(state))

test('the time until the campaign, in whole days and hours', () => {
  // From the 29th at 20:30 to the new year it is 2 days and 3.5 hours, and the half hour is
  // dropped.
  expect(timeToBegin(at(2023, 12, 29, 20, 30, 0))).toBe('还有2天3小时开始')
  expect(timeToBegin(at(2024, 1, 1, 0, 0, 0))).toBe('还有0天0小时开始')
})

/**
 * Both photos are present here, so the two audit states alone make the difference.
 */
const shop = (licence?: number | string, door?: number | string) => ({
  userType: 'ZDS' as const,
  userLicenseImgId: '9002',
  userDoorImgId: 9001,
  userLicenseAuditStatus: licence,
  userDoorAuditStatus: door,
})
// A status of 2 or a missing photo, with an id of "" or "0", asks for an upload, and 0 means under
// audit. An empty status tells nothing, so the obstacle from before stays, while two approvals
// clear it.
test.each<[Parameters<typeof obstacleOf>[0], Obstacle | undefined, Obstacle | undefined]>([
  [shop(1, '1'), 'upload', undefined],
  [shop(1, 2), undefined, 'upload'],
  [shop(2, '0'), undefined, 'audit'],
  [shop(1), undefined, undefined],
  [shop(1, ''), 'audit', 'audit'],
  [{ ...shop(1, 1), userDoorImgId: '' }, undefined, 'upload'],
  [{ ...shop(1, 1), userLicenseImgId: '0' }, undefined, 'upload'],
  // A provider has nothing to do about it here.
  [{ ...shop(0, 0), userType: 'FWS' }, undefined, undefined],
])('%o, before: %s, now: %s', (record, before, now) => expect(obstacleOf(record, before)).toBe(now))
