import { defineHandOver } from '@/common/navigation/handOver'
import { storage } from '@/platform/storage'
import type { PartnerAccount } from './records'

/**
 * The member account as a reload finds it again: that of the log-in, until the member programme finds a newer one.
 * It stands in `globalData.memberAccount` while the app runs.
 */
export const keptMember = defineHandOver<PartnerAccount>('member', { kept: true })

/** The number that a log-in has proved. The member whom the phone remembers is forgotten with the number before it. */
export function keepMobile(mobile: string) {
  if (storage.getText('mobile') !== mobile) storage.remove('openId', 'dealerType')
  storage.set('mobile', mobile)
}
