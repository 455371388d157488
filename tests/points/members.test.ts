import { beforeEach, describe, expect, test } from 'vitest'
import { globalData } from '@/app/globalData'
import { nextStep, type MemberAccount, type MemberKind, type NextStep } from '@/partner/memberProgramme/accounts'
import { keepInvitation, keptInvitation } from '@/partner/memberProgramme/invitation'
import { captainOf, invitationOf, workerOf } from '@/partner/memberProgramme/inviter'
import { memberHomeRules } from '@/partner/memberProgramme/rules'
import { maskedCaptain, noticeLines } from '@/partner/memberProgramme/team'
import { hasPartner, wholesaleId } from '@/common/session/roles'
import { storage } from '@/platform/storage'

describe('where the look-up of a member leads', () => {
  const inForce = { d_delete_status: '1', w_delete_status: 1 }
  const wholesaler = (d_status: number): MemberAccount => ({ dealerType: 'EP', d_delete_status: 1, d_status })

  test.each<[MemberKind, MemberAccount | undefined, isRemembered: boolean, NextStep]>([
    ['JS', undefined, true, 'signUp'],
    ['JS', { dealerType: 'JXS', ...inForce }, true, { tells: '此活动仅针对终端商' }],
    ['JS', { dealerType: 'JXS', d_delete_status: '-1' }, false, 'signUp'],
    ['JS', { dealerType: 'JS', w_delete_status: -1 }, true, 'forget'],
    ['JS', { dealerType: 'JS', w_delete_status: '1' }, false, 'home'],
    ['EP', { dealerType: 'JS', ...inForce }, true, { tells: '您已注册为技师' }],
    ['EP', { dealerType: 'JXS', ...inForce }, true, { tells: '您已注册为经销商' }],
    ['EP', wholesaler(1), true, 'home'],
    ['EP', wholesaler(2), true, 'correct'],
    ['EP', wholesaler(3), true, { tells: '审核中，请耐心等待' }],
    ['EP', wholesaler(-1), true, { tells: '已锁定请联系管理员' }],
    ['EP', { dealerType: 'EP', d_status: 1 }, true, undefined],
    ['JXS', { dealerType: 'EP', ...inForce }, false, { tells: '您已注册为二批商' }],
    ['JXS', { dealerType: 'JXS', ...inForce }, false, 'home'],
  ])('%s, %o, remembered: %s', (kind, account, isRemembered, step) =>
    expect(nextStep(kind, account, isRemembered)).toEqual(step),
  )
})

describe('who invited', () => {
  beforeEach(() => keepInvitation({ wholesaleId: '1', wId: '2', tId: '3' }))

  test.each([
    [{ q: 'D_56_78' }, { wholesaleId: '56', wId: '', tId: '78' }],
    [{ q: encodeURIComponent('https://order.example.com/vlm?c=W_12_34') }, { wholesaleId: '', wId: '12', tId: '34' }],
    // A captain without a team has a blank in its code.
    [{ q: 'D_56_ ' }, { wholesaleId: '56', wId: '', tId: ' ' }],
    [{ q: 'X_12_34' }, { wholesaleId: '1', wId: '2', tId: '3' }],
    [{ q: '100%' }, { wholesaleId: '1', wId: '2', tId: '3' }],
    [{ wId: '9' }, { wholesaleId: '', wId: '9', tId: '' }],
    [{}, { wholesaleId: '', wId: '', tId: '' }],
  ])('%o', (query, invitation) => {
    keepInvitation(query)
    expect(keptInvitation()).toEqual(invitation)
  })
})

test('where old batteries are collected, members earn points by the tonne', () => {
  expect(memberHomeRules().lines[1]).toContain('生成质保卡送*100*积分')
  globalData.isInHubei = true
  expect(memberHomeRules().lines[1]).toContain('可获得*300*积分')
})

test('an invitation names the captain by its kind, and a missing team by a blank', () => {
  const ids = { wholesale_id: '1', d_id: '2', w_id: '3' }
  const codeAs = (kind: string) => {
    storage.set('dealerType', kind)
    const captain = captainOf({ ...ids, t_id: '9' })
    return captain && invitationOf(captain).code
  }
  expect(['EP', 'JXS', 'JS', ''].map(codeAs)).toEqual(['D_1_9', 'D_2_9', undefined, undefined])
  expect(invitationOf(workerOf(ids))).toEqual({ code: 'W_3_ ', path: '/partner/pages/index/index?tId=%20&wId=3' })
})

describe('the notice of other captains', () => {
  test.each([
    ['王', '王'],
    ['王五', '*五'],
    ['欧阳小明', '**明'],
    ['13812345678', '**8'],
    [null, ''],
  ])('%s: %s', (name, hidden) => expect(maskedCaptain(name)).toBe(hidden))

  const sizes = (...names: string[]) => names.map(t_title => ({ t_title, t_members: 1 }))
  const bonuses = (...names: string[]) => names.map(t_title => ({ t_title, amount: 2 }))
  test.each([
    [sizes('a', 'b'), bonuses('1', '2', '3'), 'a1b2a3'],
    [sizes('a', 'b', 'c'), bonuses('1', '2'), 'a1b2c1'],
    [sizes('a', 'b', 'c'), [], 'abc'],
    [[], bonuses('1', '2'), '12'],
    [[], [], ''],
  ])('%#', (teams, packets, order) =>
    expect(
      noticeLines(teams, packets)
        .map(line => line.charAt(2))
        .join(''),
    ).toBe(order),
  )
})

test.each([
  [{ wholesaleId: '7' }, '7'],
  [{ wholesale_id: '7' }, '7'],
  [{ dOpenid: '' }, ''],
])('a member is known by the id of its account: %o', (account, id) => {
  globalData.memberAccount = account
  expect([wholesaleId(), hasPartner()]).toEqual([id, Boolean(id)])
  delete globalData.memberAccount
})
