import { showRefusal, type Change } from '@/common/records/action'
import { changedRecord, unreadRecord } from '@/common/records/recordChange'
import { requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { askQuietly } from '@/common/requests/quietly'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { BatteryAccount } from '@/common/session/records'
import { actingUserId } from '@/common/session/roles'
import { NetworkError } from '@/platform/http'
import { companyId, ownCompanyId, recyclingPlatform, recyclingUserId } from '@/common/session/recyclingAccount'
import { addedRow } from '@/common/records/addedRow'
import { removedRow } from '@/common/records/removedRow'
import { digestOf } from '../login/accountForm'
import type { RecycleLoginForm } from '../login/records'
import { readDrivers, type TransportDriver } from '../transferForm/calls'
import { callTransfers, ownActorId } from '../transfers/calls'
import { readNearbyUnits } from '../units/units'
import type { DriverForm } from './drivers'
import type { EnterpriseRecord, NearbyRecord, RecyclingMessage } from './records'

/** A side read: tells a refusal, and gives nothing unless the number came. */
export async function countTerminals() {
  const path = 'couponService/queryDealerBatterySupplierList'
  const reply = await askQuietly(requests.sale<unknown[]>(path, { batteryUserId: recyclingUserId() }), showRefusal)
  return reply && (pageOf(reply).total || 0)
}

export const changePhoto = (userImgId: string | number): Change => ({
  send: () => requests.recycling('baseWeb/updateUseruserImgId', { userImgId }),
})

export async function readMessages(page: number, limit: number) {
  const fields = { userId: recyclingUserId(), platform: recyclingPlatform(), page, limit }
  return pageOf(await requests.recycling<RecyclingMessage[]>('log/messageList', fields))
}

export const readNearby = (sysPlatformStrList: 'HSGC' | 'SCZX'): Promise<NearbyRecord[]> =>
  readNearbyUnits({ recordId: companyId(), operationType: '1', sysPlatformStrList, nearRecordInfo: '' })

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
  const change = {
    send: () => requests.recycling<SavedRecord>('loginService/register', { ...fields(), isDraft }),
    maybeDone: isDraft === 2 ? maybeSubmitted : '网络异常，草稿可能已保存，请重新登录查看',
  }
  if (fields().recordId) return change
  // Its id comes with the answer, so nothing shows whether a first try has arrived: a repeat is asked for.
  return { ...change, record: unreadRecord('new company') }
}

/** @param fields are made as the request goes out */
export const updateEnterprise = (fields: () => Fields): Change => ({
  send: () => requests.recycling('BaseRecordInfoService/updateBaseRecordList', fields()),
  maybeDone: maybeSubmitted,
})

export const readDriver = async (carId: string) =>
  rowsOf(await callTransfers<TransportDriver[]>('getDriverList', { page: 0, carId })).at(0)

const companyOf = (driver: TransportDriver) => driver.carRecordId || ownCompanyId()

/**
 * Adds a driver, or changes a stored one.
 *
 * @param form is read as the request goes out
 */
export function saveDriver(form: DriverForm, driver: TransportDriver): Change {
  const { carId } = driver
  const send = () =>
    callTransfers('addDriver', {
      ...(carId ? { type: 2, carId } : { type: 1 }),
      carRecordId: companyOf(driver),
      ...form,
    })
  // A correction only sets values.
  if (carId) return { send }

  const marks = ['carDriverName', 'carDriverMobile', 'carDept', 'carNo'] as const
  const isThisOne = (row: TransportDriver) => marks.every(name => sameCode(row[name], form[name]))
  const record = addedRow({
    name: 'new driver',
    listedOn: '/recycle/pages/myCenter/ransportDriver',
    readRows: readDrivers,
    idOf: row => row.carId,
    isThisOne,
  })
  return { record, send }
}

export const deleteDriver = (driver: TransportDriver): Change => ({
  record: removedRow(`driver ${driver.carId}`, readDrivers, ({ carId }) => sameCode(carId, driver.carId)),
  send: () =>
    requests.recycling('baseRecordWebController/deleteTransportUser', {
      recordId: companyOf(driver),
      driverUserId: driver.carUserId,
      carId: driver.carId,
    }),
})

/** Despite its path this only checks the password. */
export const proveIdentity = (password: string): Change => ({
  send: () => requests.recycling('loginService/updateMobile', { type: 1, oldPassword: digestOf(password) }),
})

export function changeMobile(newMobile: string, mobileVerifyCode: string): Change {
  const userId = actingUserId()
  const change = {
    send: () =>
      requests.recycling('appUserService/updateMobile', {
        userId: ownActorId(),
        type: 1,
        newMobile,
        mobileVerifyCode,
      }),
    maybeDone: '网络异常，手机号可能已修改，请用新号码尝试登录',
  }
  // A recycling account alone has no master record to look into.
  if (!sessionUser()) return change
  return {
    ...change,
    record: changedRecord({
      name: `mobile of ${userId}`,
      entered: 'nothing',
      async read() {
        const master = await readMaster(userId)
        return master && { mobile: master.userContactPhone }
      },
      isDone: ({ mobile }) => sameCode(mobile, newMobile),
    }),
  }
}

export const changePassword = (oldPassword: string, newPassword: string): Change => ({
  send: () =>
    requests.recycling('loginService/updatePassword', {
      oldPassword: digestOf(oldPassword),
      newPassword: digestOf(newPassword),
    }),
  maybeDone: '网络异常，密码可能已修改，请用新密码尝试登录',
})

/** For the test page: later requests carry this account's token, but no session begins. */
export async function borrowToken(username: string, password: string) {
  const path = 'loginService/login'
  const form: RecycleLoginForm = { username, password: digestOf(password), landingType: '2' }
  const token = dataOf(await requests.recycling<BatteryAccount>(path, form))?.token
  if (!token) throw new NetworkError(path)
  requests.setToken(token)
}
