import { isSet, sameCode } from '@/common/values/codes'
import { isKnown } from '@/common/values/figures'

/** What the list and the record tell of a shop. */
export interface TrainedShop {
  user_record_name?: string
  user_contact_name?: string
  user_contact_phone?: string
  /** "1": the shop has its signing gift pack. */
  is_gift?: number | string
  /** Deliveries of this year. */
  psNum?: number | string
}

export interface TrainingRow extends TrainedShop {
  user_id: string
  address?: string
}

/** The training of one certified shop. */
export interface TrainingRecord extends TrainedShop {
  id: number | string
  adder?: string
  /** The superior provider. */
  p_user_record_name?: string
  /** What the rescue filing says in place of the registered values. */
  record_name?: string
  contact_name?: string
  contact_phone?: string
  address?: string
  /** BD-09. */
  user_lat?: number | string
  user_lng?: number | string
  rzStatus?: number | string
  /** When the engineer signed in. */
  add_time?: string
  /** 0 once the shop has refused; nothing while it has not answered. */
  is_refuse?: number | string | null
  /** When the shop agreed. */
  opinion_time?: string
  is_jxs?: string
  is_zs_rzd?: string
}

/** Not trained, under way, trained. */
export type TrainingStatus = 1 | 2 | 3

export const trainingStates: { code: TrainingStatus; text: string }[] = [
  { code: 1, text: '未培训' },
  { code: 2, text: '培训中' },
  { code: 3, text: '已培训' },
]

export const isNew = ({ rzStatus }: TrainingRecord) => sameCode(rzStatus, 1)
export const isUnderWay = ({ rzStatus }: Pick<TrainingRecord, 'rzStatus'>) => sameCode(rzStatus, 2)
export const isTrained = ({ rzStatus }: Pick<TrainingRecord, 'rzStatus'>) => sameCode(rzStatus, 3)

/** How the shop's answer stands; nothing where there is nothing to ask. */
export function consentOf(training: TrainingRecord): 'agreed' | 'refused' | 'awaited' | undefined {
  if (isTrained(training)) return 'agreed'
  const { is_refuse: answer } = training
  if (sameCode(answer, 0)) return 'refused'
  return !isKnown(answer) && (isNew(training) || isUnderWay(training)) ? 'awaited' : undefined
}

export const hasPosition = ({ user_lat, user_lng }: TrainingRecord) =>
  isSet(Number(user_lat)) && isSet(Number(user_lng))

/** What the shop scans with its own log-in. */
export const qrContent = (userId: string, { id, user_record_name = '' }: TrainingRecord) =>
  `rzd&${userId}&${id}&${user_record_name}`
