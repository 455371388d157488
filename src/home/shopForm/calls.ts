import type { Change } from '@/common/records/action'
import { changedRecord, setsOnly, unreadRecord } from '@/common/records/recordChange'
import { patient, requests, type Fields } from '@/common/requests/backend'
import { accepted, dataOf, Refusal, rowsOf } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import type { CloudDealer, FoundProvider, ManagedCity, UserRecordParts } from './records'

export const askParts = (userId: string | undefined) =>
  requests.recycling<UserRecordParts>('appUserService/queryUserInfoById', { userId })

/** What each platform knows of an account. */
export const readParts = async (userId: string | undefined) => dataOf(await askParts(userId))

/** The provider to whom a phone number belongs. */
export async function readProvider(phone: string) {
  const provider = dataOf(await requests.recycling<FoundProvider>('appUserService/queryPFWS', { phone }))
  return provider?.user_id ? provider : undefined
}

/** Whether those who register under a provider must prove their phone number. */
export const readNeedsCode = async (userId: string) =>
  dataOf(await requests.recycling<boolean>('appUserService/queryIsNeedVerifyCode', { userId }))

/** The dealer of the order cloud whose contact has this phone number. */
export const readCloudDealer = async (phone: string) =>
  dataOf(await requests.recycling<CloudDealer>('appUserService/queryWDdealer', { phone }))

/** The providers of the order cloud with this phone number. */
export const readCloudSuperiors = async (supDealerInfo: string) =>
  rowsOf(
    await requests.recycling<{ dId?: string; dCompanyName?: string }[]>('appUserService/querySupDealerList', {
      supDealerInfo,
    }),
  )

/** The dealers with this code in the maker's order system. */
export const readDealers = async (dealerNcNo: string) =>
  rowsOf(
    await requests.recycling<{ dealer_name?: string }[]>(
      'baseRecordWebController/queryDealerListByYwjl',
      { dealerNcNo },
      patient,
    ),
  )

export const readManagedCities = async (managerInfo: string | undefined) =>
  rowsOf(
    await requests.recycling<ManagedCity[]>(
      'baseRecordWebController/queryCustomerCityList',
      {
        page: 1,
        limit: 30,
        managerInfo,
      },
      patient,
    ),
  )

/** Throws unless the number is free for this account. The backend's own words are not shown. */
export async function checkUserPhone(userId: string | undefined, userPhone: string) {
  const reply = await requests.recycling('appUserService/checkUserPhone', { userId, userPhone })
  if (!accepted(reply)) throw new Refusal(reply, '手机号已存在')
}

/**
 * What a save of a stored account alters.
 *
 * @param newDealer the company, where the save also makes the account a dealer of the order cloud: sent twice, it might
 *   make two
 */
export const accountRecord = (userId: string | undefined, newDealer?: string) =>
  newDealer === undefined
    ? setsOnly(`account ${userId}`, 'forms')
    : changedRecord({
        name: `dealer of ${userId}`,
        entered: 'forms',
        async read() {
          const dealer = (await readParts(userId))?.qorda || undefined
          return { company: dealer?.d_company_name ?? '' }
        },
        isDone: ({ company }) => company === newDealer,
      })

/** Makes an account, or with a `userId` overwrites one. The fields are taken when the request goes out. */
export const saveAccount = (userId: string | undefined, fields: () => Fields, newDealer?: string): Change => ({
  // A new one has no id to look for, a taken number may be anybody's, and a corrected one is free.
  record: userId ? accountRecord(userId, newDealer) : unreadRecord('new account'),
  send: () => requests.recycling('appUserService/save', fields()),
})

/** Puts the user's own shop under another provider. */
export const changeSuperior = (superiorId: () => string | undefined): Change => ({
  record: accountRecord(sessionUser()?.userId),
  send: () => requests.recycling('appUserService/updatepUserId', { userId: neededUserId(), pUserId: superiorId() }),
})
