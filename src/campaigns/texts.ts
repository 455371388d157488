import { dateText, type Moment } from '@/common/values/dates'

/** The days of a campaign, "2024/05/01-2024/08/31"; no text while they are not known. */
export function periodText(start: Moment, end: Moment, joint = '-') {
  const days = [start, end].map(time => dateText(time, 'YYYY/MM/DD'))
  return days[0] && days.join(joint)
}

/** The maker's closing line under the rules of a campaign. */
export const campaignFoot = '在法律允许的情况下，Karsto股份将保留活动最终解释权'
