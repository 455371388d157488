import { requests } from '@/common/requests/backend'
import { isOneOf, sameCode } from '@/common/values/codes'
import { dataOf } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'

/** -1 not applied, 0 under review, 1 approved, 2 refused, 3 to be applied for again. */
type ApplicationState = number | string | undefined

/** A shop's application as the backend has it; a shop without one has an empty record. */
export interface ApplicationRecord {
  warrantyAuthId?: number | string
  /** The contract's name. */
  warrantyAuthTypeName?: string
  /** Batteries a year. */
  yearSignCount?: number | string
  authAuditStatus?: number | string
  authAuditRemark?: string
  /** File ids joined by ",". */
  authProtocolImgId1?: string
  authProtocolImgId2?: string
}

/** What the opener of the form tells. */
export interface ApplicationQuery {
  userId?: string
  authAuditStatus?: string
  warrantyAuthId?: string
}

type Rule = (state: ApplicationState) => boolean

const isIn =
  (...states: number[]): Rule =>
  state =>
    isOneOf(state, ...states)
const isNotIn =
  (...states: number[]): Rule =>
  state =>
    !isOneOf(state, ...states)

/** In what the two applications differ. */
export interface ApplicationKind {
  name: string
  read(userId: string): Promise<ApplicationRecord | undefined>
  stateOf(record: ApplicationRecord, query: ApplicationQuery): ApplicationState
  contractOf(record: ApplicationRecord, state: ApplicationState): string
  /** The states in which the form begins with the count, and with the photos, of the stored application. */
  takesCount: Rule
  takesPhotos: Rule
  isLocked: Rule
  canSubmit: Rule
  remindsIn: Rule
  showsRemark: Rule
  leastCount: number
  /** The earlier application that a new one replaces. */
  replaces(record: ApplicationRecord, state: ApplicationState, query: ApplicationQuery): number | string | undefined
  /** Further fields of the submission. */
  fields?: object
}

/** Shops that honour every other shop's warranty cards. */
export const jointWarranty: ApplicationKind = {
  name: 'jointWarranty',
  read: async userId =>
    dataOf(await requests.recycling<ApplicationRecord>('/appUserService/queryUserWarrantyAuthInfo', { userId })),
  // A colleague may have filed one since the opener was read.
  stateOf: ({ authAuditStatus }, query) => (sameCode(authAuditStatus, 0) ? 0 : query.authAuditStatus),
  contractOf: ({ warrantyAuthTypeName }, state) =>
    (!sameCode(state, 2) && warrantyAuthTypeName) || `${new Date().getFullYear()}年联保认证店`,
  takesCount: isIn(0, 2, 3),
  takesPhotos: isIn(0, 2, 3),
  isLocked: isIn(0),
  canSubmit: isIn(-1, 2, 3),
  remindsIn: isIn(-1, 2, 3),
  showsRemark: isIn(2),
  leastCount: 120,
  replaces: ({ warrantyAuthId }, state) => (isOneOf(state, 2, 3) ? warrantyAuthId : ''),
}

/** Shops that sell lithium batteries for a provider. */
export const lithium: ApplicationKind = {
  name: 'lithium',
  read: async userId =>
    dataOf(
      await requests.recycling<ApplicationRecord>('multiAreaService/queryUserWarrantyAuthInfo', {
        userId,
        pUserId: neededUserId(),
      }),
    ),
  stateOf: ({ authAuditStatus }) => authAuditStatus,
  contractOf: () => '2024年锂电特约终端',
  takesCount: isIn(-1, 0, 1, 2),
  takesPhotos: () => true,
  isLocked: isIn(0, 1),
  canSubmit: isNotIn(0, 1),
  remindsIn: () => true,
  showsRemark: () => true,
  leastCount: 3,
  replaces: (_record, _state, { warrantyAuthId }) => warrantyAuthId,
  fields: { warrantyAuthType: 3 },
}
