import { storedPosition } from '@/common/values/positions'
import type { Place } from '@/platform/places'
import type { TrainingRecord } from './records'

/** What the rescue service knows of a shop. */
export interface Filing {
  shopName: string
  contactName: string
  contactNumber: string
  addressText: string
  /** BD-09, as stored shops have it. */
  position: { latitude: number | string; longitude: number | string }
  /** "是", "否" or nothing yet. */
  isJxs: string
  isZsRzd: string
}

export const filingOf = (training: Partial<TrainingRecord>): Filing => ({
  shopName: training.record_name || training.user_record_name || '',
  contactName: training.contact_name || training.user_contact_name || '',
  contactNumber: training.contact_phone || training.user_contact_phone || '',
  addressText: training.address || training.adder || '',
  position: { latitude: training.user_lat ?? '', longitude: training.user_lng ?? '' },
  isJxs: training.is_jxs ?? '',
  isZsRzd: training.is_zs_rzd ?? '',
})

export const filedFields = ({ position, ...filing }: Filing) => ({
  recordName: filing.shopName,
  contactName: filing.contactName,
  contactPhone: filing.contactNumber,
  address: filing.addressText,
  lng: position.longitude,
  lat: position.latitude,
  isJxs: filing.isJxs,
  isZsRzd: filing.isZsRzd,
})

/** The map speaks GCJ-02. */
export const placeEdits = ({ name, address, latitude, longitude }: Place): Partial<Filing> => ({
  addressText: address || name,
  position: storedPosition({ longitude, latitude }),
})
