import { dateText, serverTime } from '@/common/values/dates'
import { sameCode } from '@/common/values/codes'
import type { PictureName } from '@/common/pictures/pictures'

type Code = string | number

/** A gift pack that the member programme grants. */
export interface GiftPackRecord {
  id?: Code
  gift_type?: Code
  /** 0: can be claimed, 1: claimed, -1: expired. Empty while it is not earned. */
  is_get?: Code | null
  add_time?: string | null
  last_time?: string | null
  /** Until when it can be claimed. */
  past_time?: string | null
  /** The stars for which it was granted. */
  star_level_show?: Code | null
  /** How many driver packs the record stands for. */
  card_num?: Code | null
}

interface PackType {
  name: string
  picture: PictureName
  /** The title of its page, where that is not its name. */
  title?: string
}

const packTypes: Record<string, PackType> = {
  1: { name: '签约礼包', picture: 'points/pack-sign' },
  2: { name: '拜访礼包', picture: 'points/pack-visit' },
  3: { name: '升级礼包', picture: 'points/pack-upgrade' },
  4: { name: '认证店签约礼包', picture: 'points/pack-sign' },
  5: { name: '认证店司机礼包', picture: 'points/pack-driver' },
  6: { name: '认证店奖励礼包', picture: 'points/pack-reward' },
  7: { name: '认证店授权牌礼包', picture: 'points/pack-plaque', title: '' },
  8: { name: '认证店物资奖励礼包', picture: 'points/pack-goods', title: '' },
  11: { name: '品牌街道拜访礼包', picture: 'points/pack-visit' },
  12: { name: '认证店物资礼包', picture: 'points/pack-goods' },
}

export const packType = (type: Code) => packTypes[type]
export const titleOf = (type: Code) => packTypes[type]?.title ?? packTypes[type]?.name ?? ''

export const isDriverPack = (type: Code | undefined) => sameCode(type, 5)

const isText = (value: unknown) => value != null && value !== ''

export const isEarned = ({ is_get }: GiftPackRecord) => isText(is_get)

export const canClaim = ({ is_get }: GiftPackRecord) => sameCode(is_get, 0)

/** Without a date a pack never lapses. */
const lapseTime = ({ past_time }: GiftPackRecord) => serverTime(past_time) || Infinity

/**
 * The user's pack of a type, in the list and on its own page. Of several the one counts that can be claimed and lapses
 * first, and when none can be claimed, the last.
 */
export function packOf(packs: GiftPackRecord[], type: Code) {
  const found = packs.filter(({ gift_type }) => sameCode(gift_type, type))
  const [first] = found.filter(canClaim).sort((one, other) => lapseTime(one) - lapseTime(other))
  return first ?? found.at(-1)
}

/** The packs that have a card: always those of the user's group, the last two only once they are earned. */
export function cardsFor(isProvider: boolean, packs: GiftPackRecord[]): GiftPackRecord[] {
  const cardOf = (type: number) => packOf(packs, type) ?? { gift_type: type }
  return [...(isProvider ? [1, 2, 11, 3] : [4, 5, 6, 7]).map(cardOf), ...[8, 12].map(cardOf).filter(isEarned)]
}

const stampTexts: Record<string, string> = { '1': '已领取', '-1': '已过期' }

/** What is over with a pack: that it was claimed, or has expired. */
export const stampOf = ({ is_get }: GiftPackRecord) => stampTexts[String(is_get)] ?? ''

/** Names the goods of a pack; they can depend on the stars. */
export function goodsCodeOf({ gift_type, star_level_show: stars }: GiftPackRecord) {
  const code = `GIFT_BAG${gift_type}`
  return isText(stars) && !Number.isNaN(Number(stars)) ? `${stars}_${code}` : code
}

/** Whole days until a pack expires; nothing without a date. */
export function daysLeft({ past_time }: GiftPackRecord, now = Date.now()) {
  const days = Math.trunc((serverTime(past_time) - now) / 86_400_000)
  return Number.isNaN(days) ? undefined : days
}

/** "23.07.15-23.08.14"; no text unless both dates are there. */
export function periodOf({ add_time, last_time }: GiftPackRecord) {
  const days = [add_time, last_time].map(time => dateText(time, 'YY.MM.DD'))
  return days.every(Boolean) ? days.join('-') : ''
}
