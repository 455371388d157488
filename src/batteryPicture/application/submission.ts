import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { isOneOf, isSet, sameCode, splitCodes } from '@/common/values/codes'
import { neededUserId } from '@/common/session/current'
import type { ApplicationKind, ApplicationRecord } from './kinds'

type PhotoIds = (number | string)[]

export interface ApplicationEntries {
  yearSignCount: string
  /** The signed agreement's two photos, each a list of at most one. */
  imgUpload1: PhotoIds
  imgUpload2: PhotoIds
}

export const photosOf = (ids: unknown): PhotoIds => splitCodes(ids).filter(isSet)

/** Digits only, and no zeros before them. */
export const countIn = (typed: string) => typed.replace(/\D/g, '').replace(/^0+/, '')

interface Target {
  kind: ApplicationKind
  userId: string
  /** The application as the form shows it; empty for a shop without one. */
  record: ApplicationRecord
  /** The id of the application that this one replaces. */
  warrantyAuthId: number | string | undefined
}

const stateOf = ({ authAuditStatus, yearSignCount, authProtocolImgId1, authProtocolImgId2 }: ApplicationRecord) => ({
  authAuditStatus: authAuditStatus ?? '',
  yearSignCount: yearSignCount ?? '',
  authProtocolImgId1: authProtocolImgId1 ?? '',
  authProtocolImgId2: authProtocolImgId2 ?? '',
})

export function submitApplication({ kind, userId, record, warrantyAuthId }: Target, form: ApplicationEntries): Change {
  const { yearSignCount } = form
  const [protocolImgId1, protocolImgId2] = [form.imgUpload1, form.imgUpload2].map(ids => ids.join())
  return {
    record: changedRecord({
      name: `${kind.name} application of ${userId}`,
      entered: 'nothing',
      read: async () => stateOf((await kind.read(userId)) ?? {}),
      shown: stateOf(record),
      isDone: now =>
        !isOneOf(now.authAuditStatus, -1, 2, 3) &&
        sameCode(now.yearSignCount, yearSignCount) &&
        sameCode(now.authProtocolImgId1, protocolImgId1) &&
        sameCode(now.authProtocolImgId2, protocolImgId2),
    }),
    send: () =>
      requests.recycling('/appUserService/saveVlmUserWarrantyAuth', {
        operationUserId: neededUserId(),
        userId,
        yearSignCount,
        warrantyAuthId,
        protocolImgId1,
        protocolImgId2,
        ...kind.fields,
      }),
  }
}
