import { globalData } from '@/app/globalData'
import { storage, tabStorage } from '@/platform/storage'

/** What the tab keeps for one user over a reload, until the log-out. */
interface Stored {
  owner: string
  values: Record<string, unknown>
}

const storedKey = 'userStorage'
const visitorKey = 'visitorStorage'
/** Before a log-in nothing is written over what the last user has left: the same one may log in again. */
const keyOf = (owner: string) => (owner ? storedKey : visitorKey)

/** An employee stays itself while its employer stands as the session's user. Empty before any log-in. */
function currentOwner() {
  const session = globalData.loginReply
  return String((session?.YGuser ?? session?.user ?? globalData.recyclingAccount)?.userId ?? '')
}

export const forgetUserStorage = () => tabStorage.remove(storedKey, visitorKey)

/** A session has begun: what somebody else left in this tab goes. */
export function forgetOtherUser() {
  tabStorage.remove(visitorKey)
  if (tabStorage.getRecord<Stored>(storedKey)?.owner !== currentOwner()) forgetUserStorage()
}

/** One value of the present user. Once another has taken the tab over, it is gone and can't be written. */
export function userValue<Value>(name: string) {
  const owner = currentOwner()
  function values() {
    const stored = tabStorage.getRecord<Stored>(keyOf(owner))
    return stored?.owner === owner ? stored.values : {}
  }
  function set(value: Value | undefined) {
    if (owner === currentOwner()) tabStorage.set(keyOf(owner), { owner, values: { ...values(), [name]: value } })
  }
  return { get: () => values()[name] as Value | undefined, set, remove: () => set(undefined) }
}

interface Unanswered {
  at: number
  value: unknown
}

const unansweredKey = 'unanswered'
/** Later on too much else has happened to the records for them to tell. */
const aDay = 24 * 60 * 60 * 1000

/**
 * What is known of a change that the present user has sent without an answer. It outlives the log-out and the end of the
 * app, which many try on a bad network: the change must not go out twice for that. Nobody else finds it.
 */
export function unansweredValue<Value>(name: string) {
  const key = `${currentOwner()} ${name}`
  function values() {
    const stored = Object.entries(storage.getRecord<Record<string, Unanswered>>(unansweredKey) ?? {})
    return Object.fromEntries(stored.filter(([, { at }]) => Date.now() - at < aDay))
  }
  function set(value: Value | undefined) {
    storage.set(unansweredKey, { ...values(), [key]: value === undefined ? undefined : { at: Date.now(), value } })
  }
  return { get: () => values()[key]?.value as Value | undefined, set, remove: () => set(undefined) }
}
