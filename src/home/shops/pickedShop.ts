import { defineHandOver } from '@/common/navigation/handOver'
import type { ShopRow } from './records'

export type PickedShop = Partial<
  Pick<ShopRow, 'user_id' | 'sfa_user_id' | 'user_record_name' | 'user_address' | 'user_contact_phone'>
>

/** The shop of a repair order. The form reads it each time it shows, so it stays until the repair pages clear it. */
export const pickedShop = defineHandOver<PickedShop>('zdsInfo', { kept: true })
