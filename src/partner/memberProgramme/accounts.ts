import { globalData } from '@/app/globalData'
import { isOneOf, sameCode } from '@/common/values/codes'
import type { Maybe } from '@/common/requests/reply'
import { keptMember } from '@/common/session/member'
import type { PartnerAccount } from '@/common/session/records'
import { storage } from '@/platform/storage'

/** Repair shops join as members. Second-tier wholesalers and dealers are captains: each leads a team of repair shops. */
export type MemberKind = 'JS' | 'EP' | 'JXS'

type Code = Maybe<string | number>

/** The fields that the member programme reads. Those in `d_` are a captain's, those in `w_` a repair shop's. */
export interface MemberAccount extends PartnerAccount {
  dealerType?: string
  /** 1 in force, -1 deleted. */
  d_delete_status?: Code
  w_delete_status?: Code
  /** A wholesaler's application: 1 approved, 2 rejected, 3 under review, -1 locked. */
  d_status?: Code
  /** Why it was rejected, and what was sent. */
  d_why?: string
  d_company_name?: string
  d_contact_name?: string
  d_contact_mobile?: string
  d_area_id?: Code
  d_address?: string
  d_lon?: Code
  d_lat?: Code
  d_brand?: string
  d_business_license_img_id?: Code
}

declare module '@/app/globalData' {
  interface GlobalData {
    /** The WeChat open id that the programme's requests carry. */
    openId?: string
  }
}

/** Where a look-up leads. Nothing: the page stays as it is. */
export type NextStep = 'home' | 'signUp' | 'correct' | 'forget' | { tells: string } | undefined

const inForce = 1
const deleted = -1

/** Who is a member of another kind already can't join as this one. */
function otherMembership(kind: MemberKind, { dealerType, d_delete_status, w_delete_status }: MemberAccount) {
  const isCaptain = (type: MemberKind) => dealerType === type && sameCode(d_delete_status, inForce)
  if (kind === 'JS') return isCaptain('EP') || isCaptain('JXS') ? '此活动仅针对终端商' : ''
  if (dealerType === 'JS' && sameCode(w_delete_status, inForce)) return '您已注册为技师'
  if (kind === 'EP') return isCaptain('JXS') ? '您已注册为经销商' : ''
  return isCaptain('EP') ? '您已注册为二批商' : ''
}

/** How far somebody's application as a wholesaler is (`d_status`); an empty text where none is in force. */
export const applicationState = (account: MemberAccount | undefined) =>
  account && !otherMembership('EP', account) && sameCode(account.d_delete_status, inForce)
    ? String(account.d_status ?? '')
    : ''

const applicationSteps: Record<string, NextStep> = {
  '1': 'home',
  '2': 'correct',
  '3': { tells: '审核中，请耐心等待' },
  '-1': { tells: '已锁定请联系管理员' },
}

/**
 * Where the look-up of an account leads.
 *
 * @param account nothing when there is none of that kind
 * @param isRemembered the phone remembers a member, which a deleted account ends
 */
export function nextStep(kind: MemberKind, account: MemberAccount | undefined, isRemembered: boolean): NextStep {
  if (!account) return 'signUp'
  const tells = otherMembership(kind, account)
  if (tells) return { tells }
  if (sameCode(account.w_delete_status, deleted) || sameCode(account.d_delete_status, deleted))
    return isRemembered ? 'forget' : 'signUp'
  return kind === 'EP' ? applicationSteps[applicationState(account)] : 'home'
}

/** The member that the phone remembers is looked up whenever the programme opens. */
export const rememberMember = (kind: MemberKind) => {
  storage.set('openId', globalData.openId ?? '')
  storage.set('dealerType', kind)
}

export const forgetMember = () => {
  storage.set('openId', '')
  storage.set('dealerType', '')
}

export function rememberedKind(): MemberKind {
  const kind = storage.getText('dealerType')
  return isOneOf(kind, 'EP', 'JXS') ? (kind as MemberKind) : 'JS'
}

/** From now on this is the session's member account. */
export function takeMember(account: MemberAccount) {
  globalData.memberAccount = account
  keptMember.set(account)
}
