import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { isSet } from '@/common/values/codes'
import { quietly } from '@/common/requests/quietly'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { chooseUser } from '@/common/session/calls'
import { neededUserId, sessionUser, updateLoginReply } from '@/common/session/current'
import { signatureRecord } from '@/common/trade/agreement'
import { isManager } from '@/youdian/programme/calls'
import type {
  CertifiedShopOwnFigures,
  CertifiedShopRow,
  ElectricianShopFigures,
  LithiumRewardItem,
  LithiumShopFigures,
  LithiumShopRow,
  ManagerProviderRow,
} from './records'

/** Whose figures are asked for: a provider's whom a manager has picked, or one's own. */
function asking(provider = '') {
  const own = sessionUser()?.userId
  return !provider && isManager() ? { ywjlId: own } : { userId: provider || own }
}

/** @param nowMonth empty for the present one */
export const readProviderFigures = async (provider: string | undefined, nowMonth: string) =>
  dataOf(
    await requests.recycling<ElectricianShopFigures>(
      'zbkController/queryDGDdata',
      { ...asking(provider), nowMonth },
      patient,
    ),
  )

export const readLithiumFigures = async (provider: string | undefined, nowMonth: string) =>
  dataOf(
    await requests.recycling<LithiumShopFigures>(
      'zbkController/queryLDdata',
      { ...asking(provider), nowMonth },
      patient,
    ),
  )

export const readOwnFigures = async () =>
  dataOf(
    await requests.recycling<CertifiedShopOwnFigures>(
      'zbkController/queryZDSRZdata',
      { userId: sessionUser()?.userId },
      patient,
    ),
  )

/** The rewarded batteries of a shop in a month, the latest sale first. */
export async function readRewards(userId: string | number | undefined, monthTime: string) {
  const items = rowsOf(
    await requests.recycling<LithiumRewardItem[]>('zbkController/queryZDSLDlist', { userId, monthTime }, patient),
  )
  return [...items].sort((one, other) => Number(other.px) - Number(one.px))
}

interface CertifiedShopQuestion {
  nowMonth: string
  recordInfo: string
  isGift: string
  warrantyAuthType: string
  isDb: string
}

export const readCertifiedShops = async (provider: string | undefined, question: CertifiedShopQuestion) =>
  rowsOf(
    await requests.recycling<CertifiedShopRow[]>(
      'zbkController/queryFWSRZdata',
      {
        userId: provider || sessionUser()?.userId,
        ...question,
      },
      patient,
    ),
  )

export const readLithiumShops = async (
  provider: string | undefined,
  question: Pick<CertifiedShopQuestion, 'nowMonth' | 'recordInfo'>,
) =>
  rowsOf(
    await requests.recycling<LithiumShopRow[]>(
      'zbkController/queryLDZDSListdata',
      {
        ...asking(provider),
        ...question,
      },
      patient,
    ),
  )

export const readProviders = async (managerId: string | number, nowMonth: string) =>
  rowsOf(
    await requests.recycling<ManagerProviderRow[]>(
      'zbkController/queryYWJLRZdata',
      { ywjlId: managerId, nowMonth },
      patient,
    ),
  )

const readNotice = async () => (await chooseUser(sessionUser()?.userId ?? '')).lbxq

/** Whether the shop has yet to sign its agreement, as the notice on its home has it. */
export const isAgreementDue = () => isSet(globalData.loginReply?.lbxq)

/** A shop signs with its provider how many batteries it will sell in a year. */
export const signAgreement = (yearSignCount: number, pUserId: string): Change => ({
  record: signatureRecord({
    name: `certified shop agreement of ${sessionUser()?.userId}`,
    entered: { yearSignCount },
    isDue: isAgreementDue(),
    read: async () => ({ isDue: isSet(await readNotice()) }),
  }),
  send: () =>
    requests.recycling('appUserService/saveVlmUserWarrantyAuth', {
      operationUserId: neededUserId(),
      userId: neededUserId(),
      pUserId,
      yearSignCount,
    }),
})

/** Ends the notice on the shop's home once the backend no longer asks for the agreement. */
export async function refreshNotice() {
  const found = await quietly(readNotice().then(lbxq => ({ lbxq })))
  if (found) updateLoginReply(reply => ({ ...reply, ...found }))
}
