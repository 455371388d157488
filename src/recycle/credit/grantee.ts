import type { Navigation } from '@/app/page'
import { defineHandOver } from '@/common/navigation/handOver'
import type { CreditLineRecord } from '../payment/calls'

/** A unit that the user can grant credit to. */
export interface Grantee {
  record_id?: string
  record_name?: string
  record_contact_name?: string
  record_contact_mobile?: string
  areaAddress?: string
  record_address?: string
}

/** The unit whose line the grant form sets. */
export const chosenGrantee = defineHandOver<Grantee>('authInfoZDS', { kept: true })

export const granteeOf = (line: CreditLineRecord): Grantee => ({
  record_id: line.credit_user_id,
  record_name: line.credit_user_name,
  record_contact_name: line.contact_name,
  record_contact_mobile: line.contact_tel,
  areaAddress: line.areaAddress,
})

export function openGrantForm({ openPage }: Navigation, grantee: Grantee) {
  chosenGrantee.set(grantee)
  openPage('/recycle/pages/JZZYDhsed/setLimit')
}
