import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { callOrderServer, requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { readDictionary } from '@/common/requests/dictionary'
import { readMaster } from '@/common/trade/masterRecord'
import { photoCall } from '@/common/forms/photo'
import { anyDataOf, dataOf, listIn } from '@/common/requests/reply'
import type { BaseUserRecord } from '@/common/session/records'
import { neededUserId, sessionUser } from '@/common/session/current'
import { accountRecord, askParts } from '@/home/shopForm/calls'
import type { FileId } from '@/home/shopForm/records'

/** A shop's master record and what each platform knows of it, under any status; nothing when there is no such shop. */
export async function readProfile(userId: string | undefined) {
  const [parts, record] = await Promise.all([askParts(userId).then(anyDataOf), readMaster(userId)])
  const master = record ?? parts?.baseUserInfo
  return master && { master, parts: { ...parts, baseUserInfo: parts?.baseUserInfo || master } }
}

export interface PointsTotals {
  /** All that were ever earned. */
  ZJF?: number
  /** Those that can still be spent. */
  dWalletIntegral?: number
}

export const readPoints = async (userId: string | undefined): Promise<PointsTotals> =>
  dataOf(await requests.recycling<PointsTotals>('appUserService/queryDealerWorkerJFByWId', { uId: userId })) ?? {}

export interface PointsEntry {
  d_operate_info?: string
  d_operate_time?: string
  d_operate_value?: number | string
}

/** What earned and what cost a member's points. */
export async function readPointsLog(workerId: string) {
  type Wallet = { dealerWalletList?: PointsEntry[] }
  const wallet = dataOf(await callOrderServer<Wallet>('dealer.frame.dealer', 'queryDealerWalletData', { workerId }))
  return listIn(wallet?.dealerWalletList)
}

export const readFailTypes = async () => (await readDictionary('REVIEW_FAIL_TYPE')).map(({ dName }) => dName)

export interface Verdict {
  /** "1" passes, "2" refuses. */
  type: '1' | '2'
  failType?: string
  remark?: string
}

type Review = Pick<BaseUserRecord, 'userAuditStatus' | 'userAuditType' | 'userAuditRemark'>

/** A refusal with other words is somebody else's. */
const holds = ({ type, failType, remark }: Verdict, review: Review) =>
  type === '1'
    ? sameCode(review.userAuditStatus, 2)
    : sameCode(review.userAuditStatus, -2) && review.userAuditType === failType && review.userAuditRemark === remark

/** @param seen the shop as the reviewer saw it */
export function reviewShop(userId: string, verdict: Verdict, seen: Partial<BaseUserRecord>): Change {
  const { type, failType = '', remark = '' } = verdict
  return {
    record: changedRecord({
      name: `review of ${userId}`,
      entered: verdict,
      async read(): Promise<Review | undefined> {
        const shop = await readMaster(userId)
        if (!shop) return
        const { userAuditStatus, userAuditType, userAuditRemark } = shop
        return { userAuditStatus, userAuditType, userAuditRemark }
      },
      shown: { userAuditStatus: seen.userAuditStatus },
      isDone: now => holds(verdict, now),
    }),
    send: () =>
      requests.recycling('appUserService/review', {
        userId,
        type,
        failType,
        remark,
        operationUserId: neededUserId(),
      }),
  }
}

/** Overwrites a provider's own data. The fields are taken when the request goes out. */
export const saveOwnData = (fields: () => Fields, newDealer?: string): Change => ({
  record: accountRecord(sessionUser()?.userId, newDealer),
  send: () => requests.recycling('appUserService/updateFWSuser', fields()),
})

/** Stores a photo of the licence or the identity card. */
export const uploadPaper = (file: File) => requests.uploadToRecycling(file, photoCall)

export const savePapers = (licence: FileId | undefined, cardSides: FileId[]): Change => ({
  record: accountRecord(sessionUser()?.userId),
  send: () =>
    requests.recycling('appUserService/updateUserCardImg', {
      user_id: neededUserId(),
      user_license_img_id: licence,
      user_identity_card_img: cardSides,
    }),
})
