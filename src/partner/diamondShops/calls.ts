import type { Change } from '@/common/records/action'
import { patient, requests } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import { sessionUser, updateLoginReply } from '@/common/session/current'
import { sentFields, type Entries } from './entries'
import type { DiamondApplication, JuniorTerminal } from './records'

const service = 'appUserInfoDiamondService'

export interface ApplicationQuestion {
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

export const readJuniorTerminals = async (keyword: string) =>
  rowsOf(
    await requests.recycling<JuniorTerminal[]>(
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

/** The shop names its application: filed again, it takes the place of the former one. */
export function saveApplication({ userId, userRecordNo }: Partial<DiamondApplication>, entries: Entries): Change {
  const sent = Object.fromEntries(sentFields.map(field => [field, entries[field].trim()]))
  const isHeld = (found: DiamondApplication) =>
    sentFields.every(field => {
      const [value, wanted] = [String(found[field] ?? ''), sent[field]]
      return value === wanted || Number(value) === Number(wanted)
    })
  return {
    key: ['diamond application', userId, sent],
    send: () => requests.recycling(`${service}/saveDiamondDetail`, { ...sent, userId }, patient),
    async isDone() {
      const found = userRecordNo ? await readApplication(userRecordNo) : undefined
      return Boolean(found && isOneOf(found.userAuditStatus, 0, 1, 3) && isHeld(found))
    },
  }
}

/** The shop's own word on the application that was filed for it. */
export function confirmApplication(
  { id, userRecordNo }: DiamondApplication,
  userAuditStatus: 1 | 2,
  checkRemark: string,
): Change {
  return {
    key: ['diamond answer', id, userAuditStatus, checkRemark],
    send: () => requests.recycling(`${service}/confirmDiamondInfo`, { checkRemark, userAuditStatus, id }, patient),
    async isDone() {
      const found = await readApplication(userRecordNo)
      if (userAuditStatus === 1) return isOneOf(found?.userAuditStatus, 1, 3)
      return sameCode(found?.userAuditStatus, 2) && found?.checkRemark === checkRemark
    },
  }
}

/** Ends the notice on the shop's home. */
export const endNotice = () => updateLoginReply(reply => ({ ...reply, baseUserInfoDiamond: '' }))
