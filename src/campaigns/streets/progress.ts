import { sameCode } from '@/common/values/codes'
import { dateText, serverTime } from '@/common/values/dates'
import { streetStates, streetTargets, shopTypes, type StreetCounts } from './records'

/** The last day for the provider's signature, a week after the street was assigned. */
export function signingDeadline(assigned: string | undefined, today = new Date()) {
  const last = new Date(serverTime(assigned))
  if (isNaN(last.getTime())) return undefined
  last.setDate(last.getDate() + 7)
  return { text: dateText(last, 'YYYY年MM月DD日'), isOver: dateText(today) > dateText(last) }
}

/** The radii for which shops of each type are asked for. */
const isKnown = (km: unknown) => sameCode(km, 3) || sameCode(km, 5)

/** How many targets of each type a salon needs; no text for a radius without such a rule. */
export function salonRule(km: string) {
  const { byType } = streetTargets(km)
  const shops = shopTypes.map(({ name }, at) => `${byType[at]}家${name}`)
  return isKnown(km) ? `1、${km}公里范围街道，至少激活${shops.join('，')}；` : ''
}

/** Only the total counts; the backend decides which targets are active. */
export const canApplyForSalon = (km: string, counts: StreetCounts | undefined) =>
  isKnown(km) && Number(counts?.jhNum) >= streetTargets(km).shops

/** What the home of a street lists below the open step, each from a state on. */
export const streetRows = [
  { label: '电子协议', from: streetStates.salon, page: '/activity/shalong/fwsAgreement' },
  { label: '沙龙活动申请', from: streetStates.targets, page: '/activity/shalong/step2-3' },
  { label: '目标终端', from: streetStates.salon, page: '/activity/shalong/mbZds' },
  { label: '活动视频', from: streetStates.done, page: '/activity/shalong/step4-1' },
  { label: '数据统计', from: streetStates.salon, page: '/activity/shalong/statistics' },
] as const
