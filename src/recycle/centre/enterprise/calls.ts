import type { Change } from '@/common/records/action'
import { unreadRecord, setsOnly } from '@/common/records/recordChange'
import { requests, type Fields } from '@/common/requests/backend'
import { dataOf, type Maybe } from '@/common/requests/reply'

type Id = Maybe<string | number>

/** A party's company as the recycling backend reviews it. */
export interface EnterpriseRecord {
  recordId?: Id
  recordName?: Maybe<string>
  recordLicenseNo?: Maybe<string>
  recordLicenseImgId?: Id
  /** The kind of its qualification certificate, and that certificate's picture. */
  recordSignType?: Maybe<string>
  recordSignPhoto?: Id
  recordCompanyLegalPerson?: Maybe<string>
  recordIdentityCard?: Maybe<string>
  recordAreaId?: Id
  recordAddress?: Maybe<string>
  /** Why the reviewer rejected it. */
  recordRemark?: Maybe<string>
  provinceName?: Maybe<string>
  cityName?: Maybe<string>
  districtName?: Maybe<string>
}

export const readEnterprise = async (recordId: string) =>
  dataOf(await requests.recycling<EnterpriseRecord>('BaseRecordInfoService/queryBaseRecordList', { recordId }))

/** The record does not tell whether it is under review; only a log-in does. */
const maybeSubmitted = '网络异常，资料可能已提交，请重新登录查看审核状态'

type SavedRecord = Pick<EnterpriseRecord, 'recordId'>

/**
 * Saves the record of a party that is not admitted yet.
 *
 * @param fields are made as the request goes out
 * @param isDraft 1 keeps it as a draft, 2 submits it for review
 */
export function registerEnterprise(fields: () => Fields, isDraft: 1 | 2): Change<SavedRecord> {
  const entered = fields()
  return {
    // Without an id nothing shows whether a first try has arrived: it comes with the answer.
    record: entered.recordId ? setsOnly('own company', { ...entered, isDraft }) : unreadRecord('new company'),
    send: () => requests.recycling<SavedRecord>('loginService/register', { ...fields(), isDraft }),
    maybeDone: isDraft === 2 ? maybeSubmitted : '网络异常，草稿可能已保存，请重新登录查看',
  }
}

/** @param fields are made as the request goes out */
export const updateEnterprise = (fields: () => Fields): Change => ({
  record: setsOnly('own company', 'forms'),
  send: () => requests.recycling('BaseRecordInfoService/updateBaseRecordList', fields()),
  maybeDone: maybeSubmitted,
})
