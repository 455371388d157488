import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { sameCode } from '@/common/values/codes'
import { defineHandOver } from '@/common/navigation/handOver'
import type { LoadOptions } from '@/common/records/loading'
import { roleOf, sessionUser } from '@/common/session/current'
import type { BrandStreet } from './records'

const streetId = defineHandOver<string>('streetId', { kept: true })
/** In kilometres. */
const streetRadius = defineHandOver<string>('streetType', { kept: true })
const isOwnStreet = defineHandOver<boolean>('isSelf', { kept: true })

/** Whether the street belongs to the session's user. */
const belongsToUser = (street: BrandStreet) => sameCode(street.user_id, sessionUser()?.userId)

/**
 * Sets the street that every further page of the programme is about, or none when the record is empty. Gives whether it
 * is the user's own.
 */
export function chooseStreet(street: BrandStreet) {
  streetId.set(String(street.id ?? ''))
  streetRadius.set(String(street.street_km ?? ''))
  isOwnStreet.set(belongsToUser(street))
  return belongsToUser(street)
}

/** The street that a page is about. Without one, as when it was opened by its address, the list takes its place. */
export function useChosenStreet() {
  const { replacePage } = usePage()
  const id = streetId.get() ?? ''
  if (!id) {
    const isManager = roleOf(globalData.loginReply) === 'YWJL'
    replacePage(isManager ? '/activity/shalong/ywjl' : '/activity/shalong/selectStreet')
  }
  const isOwn = isOwnStreet.get() === true
  return {
    id,
    km: streetRadius.get() ?? '',
    isOwn,
    /** Only the street's own provider moves it on. */
    canChange: isOwn && sessionUser()?.userType === 'FWS',
    /** For the page's records and lists: on each show, but nothing is asked without a street. */
    loads: { reloadOnShow: true, lazy: !id } satisfies LoadOptions,
  }
}
