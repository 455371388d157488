import type { Change } from '@/common/records/action'
import { Changed, changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { isOneOf, isSet, sameCode } from '@/common/values/codes'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import { sessionUser, updateLoginReply } from '@/common/session/current'
import { entriesOf, sentFields, type Entries } from './entries'
import type { DiamondApplication, CandidateShop } from './records'

const service = 'appUserInfoDiamondService'

interface ApplicationQuestion {
  keyword: string
  userAuditStatusApp: number
}

export const readApplications = async (question: ApplicationQuestion, page: number, limit: number) =>
  pageOf(
    await requests.recycling<DiamondApplication[]>(
      `${service}/diamondStoreManageList`,
      {
        page,
        limit,
        ...question,
        userPid: sessionUser()?.userId,
      },
      patient,
    ),
  )

export const readCandidateShops = async ({ keyword }: { keyword: string }) =>
  rowsOf(
    await requests.recycling<CandidateShop[]>(
      `${service}/findJuniorLevelTerminalInfo`,
      {
        userId: sessionUser()?.userId,
        keyword,
        userAuditStatusApp: 3,
      },
      patient,
    ),
  )

/** @param dealerNo the shop's record number */
export const readApplication = async (dealerNo: string) =>
  dataOf(
    await requests.recycling<DiamondApplication>(
      `${service}/findDiamondDetail`,
      { dealerNo },
      { verb: 'GET', ...patient },
    ),
  )

/** How far an application has come, and what it holds. Without an id there is none: the state is the shop's own. */
const stateOf = (application: Partial<DiamondApplication> = {}) => ({
  userAuditStatus: isSet(application.id) ? String(application.userAuditStatus ?? '') : '',
  checkRemark: application.checkRemark ?? '',
  ...entriesOf(application),
})
type ApplicationState = ReturnType<typeof stateOf>

const recordOf = (userRecordNo: string) => ({
  name: `diamond application of ${userRecordNo}`,
  read: async () => stateOf(await readApplication(userRecordNo)),
})

/** The shop names its application: filed again, it takes the place of the returned one. */
export function saveApplication(
  application: Partial<DiamondApplication> & { userRecordNo: string },
  entries: Entries,
): Change {
  const { userId, userRecordNo } = application
  const { userAuditStatus, checkRemark } = stateOf(application)
  const sent = Object.fromEntries(sentFields.map(field => [field, entries[field].trim()]))
  const isSame = (one: string, other: string) => one === other || Number(one) === Number(other)
  const isFiled = (now?: ApplicationState) => isOneOf(now?.userAuditStatus, 0, 1, 3)
  return {
    record: changedRecord({
      ...recordOf(userRecordNo),
      entered: 'nothing',
      // Whoever corrects an application that came back has read why.
      ...(userAuditStatus && { shown: { userAuditStatus, checkRemark } }),
      isDone: now => isFiled(now) && sentFields.every(field => isSame(now[field], sent[field])),
    }),
    // A colleague may have filed the shop since it was picked.
    async before(now) {
      if (isFiled(now as ApplicationState | undefined)) throw new Changed()
    },
    send: () => requests.recycling(`${service}/saveDiamondDetail`, { ...sent, userId }, patient),
  }
}

/** The shop's own word on the application that was filed for it, as it has seen it. */
export function confirmApplication(
  application: DiamondApplication,
  userAuditStatus: 1 | 2,
  checkRemark: string,
): Change {
  return {
    record: changedRecord({
      ...recordOf(application.userRecordNo),
      entered: 'nothing',
      shown: stateOf(application),
      isDone: now =>
        userAuditStatus === 1
          ? isOneOf(now.userAuditStatus, 1, 3)
          : sameCode(now.userAuditStatus, 2) && now.checkRemark === checkRemark,
    }),
    send: () =>
      requests.recycling(
        `${service}/confirmDiamondInfo`,
        { checkRemark, userAuditStatus, id: application.id },
        patient,
      ),
  }
}

/** Ends the notice on the shop's home. */
export const endNotice = () => updateLoginReply(reply => ({ ...reply, baseUserInfoDiamond: '' }))
