import type { Check } from '@/common/forms/checks'
import type { CurrentPlace } from '@/common/forms/place'
import { isInside, isOutside, type ClockRecord } from './records'

/** The province or the city is enough; a name that the map service does not know counts for neither. */
export const isInArea = ({ province, city }: Pick<CurrentPlace, 'province' | 'city'>, area = '') =>
  [province, city].some(name => name && area.includes(name))

/** A day has one clock-in inside the area, and one outside it before that. */
export const dayChecks = (clockIns: ClockRecord[], inside: boolean): Check[] => [
  [clockIns.some(isInside), '今日已打卡，请勿重复打卡'],
  [!inside && clockIns.some(isOutside), '今天已进行一次范围外打卡，请勿重复打卡'],
]
