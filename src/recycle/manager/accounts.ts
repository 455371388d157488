import type { Navigation } from '@/app/page'
import { showToast } from '@/app/ui'
import { isSet, sameCode } from '@/common/values/codes'
import { defineHandOver } from '@/common/navigation/handOver'
import type { Figure } from '../orders/records'

/** Providers, or terminal shops. */
export type AccountKind = 'FWS' | 'ZDS'

export interface ManagerAccountRow {
  user_id: string
  user_record_name?: string
  user_record_simple_name?: string
  user_contact_name?: string
  user_contact_phone?: string
  user_address?: string
  /** 1 active; any other is locked. */
  user_status?: Figure
  /** -1: no provider collects this shop's old batteries. */
  p_is_recovery?: Figure
}

export const isActive = (account: ManagerAccountRow) => sameCode(account.user_status, 1)

export const lacksProvider = (account: ManagerAccountRow) => sameCode(account.p_is_recovery, -1)

/** The account that was chosen on the way to a waste-lead report. */
export const chosenAccount = defineHandOver<ManagerAccountRow>('FWSInfo')

export const noShopText = '未获取到网点账号，无法指定服务商'

/** Opens the provider picker for a shop or an outlet. */
export function openProviderChoice({ openPage }: Navigation, vlmUserId: string | undefined) {
  if (isSet(vlmUserId)) openPage('/recycle/pages/YWJLpage/fwslist', { vlmUserId })
  else showToast(noShopText)
}
