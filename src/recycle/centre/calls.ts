import { globalData } from '@/app/globalData'
import { showRefusal, type Change } from '@/common/records/action'
import { requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { askQuietly } from '@/common/requests/quietly'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import type { BatteryAccount } from '@/common/session/records'
import { actingUserId } from '@/common/session/roles'
import { NetworkError } from '@/platform/http'
import { companyId, ownCompanyId, recyclingPlatform, recyclingUserId } from '../account'
import { digestOf } from '../login/accountForm'
import type { RecycleLoginForm } from '../login/records'
import type { TransportDriver } from '../transferForm/calls'
import { callTransfers, ownActorId } from '../transfers/calls'
import { readNearbyUnits } from '../units/units'
import type { DriverForm } from './drivers'
import type { EnterpriseRecord, NearbyRecord, RecyclingMessage } from './records'

/** A side read: tells a refusal, and gives nothing unless the number came. */
export async function countTerminals() {
  const path = 'couponService/queryDealerBatterySupplierList'
  const reply = await askQuietly(
    requests.doPostSale<unknown[]>(path, { batteryUserId: recyclingUserId() }),
    showRefusal,
  )
  return reply && (pageOf(reply).total || 0)
}

export const changePhoto = (userImgId: string | number): Change => ({
  send: () => requests.doPostRecycle('baseWeb/updateUseruserImgId', { userImgId }),
})

export async function readMessages(page: number, limit: number) {
  const fields = { userId: recyclingUserId(), platform: recyclingPlatform(), page, limit }
  return pageOf(await requests.doPostRecycle<RecyclingMessage[]>('log/messageList', fields))
}

export const readNearby = (sysPlatformStrList: 'HSGC' | 'SCZX'): Promise<NearbyRecord[]> =>
  readNearbyUnits({ recordId: companyId(), operationType: '1', sysPlatformStrList, nearRecordInfo: '' })

export const readEnterprise = async (recordId: string) =>
  dataOf(await requests.doPostRecycle<EnterpriseRecord>('BaseRecordInfoService/queryBaseRecordList', { recordId }))

/** The record does not tell whether it is under review; only a log-in does. */
const maybeSubmitted = '网络异常，资料可能已提交，请重新登录查看审核状态'

/** @param isDraft 1 keeps it as a draft, 2 submits it for review */
export const registerEnterprise = (fields: Fields, isDraft: 1 | 2): Change<Pick<EnterpriseRecord, 'recordId'>> => ({
  send: () => requests.doPostRecycle('loginService/register', { ...fields, isDraft }),
  maybeDone: isDraft === 2 ? maybeSubmitted : fields.recordId ? undefined : '网络异常，草稿可能已保存，请重新登录查看',
})

export const updateEnterprise = (fields: Fields): Change => ({
  send: () => requests.doPostRecycle('BaseRecordInfoService/updateBaseRecordList', fields),
  maybeDone: maybeSubmitted,
})

export const readDriver = async (carId: string) =>
  rowsOf(await callTransfers<TransportDriver[]>('getDriverList', { page: 0, carId })).at(0)

const companyOf = (driver?: TransportDriver) => driver?.carRecordId || ownCompanyId()

/** Changes `driver`, or without one adds a new one. */
export const saveDriver = (form: DriverForm, driver?: TransportDriver): Change => ({
  send: () =>
    callTransfers('addDriver', {
      ...(driver ? { type: 2, carId: driver.carId } : { type: 1 }),
      carRecordId: companyOf(driver),
      ...form,
      carImgId: driver?.carImgId || '',
    }),
  maybeDone: driver ? undefined : '网络异常，司机可能已添加，请返回司机列表查看',
})

export const deleteDriver = (driver: TransportDriver): Change => ({
  key: ['delete driver', driver.carId],
  send: () =>
    requests.doPostRecycle('baseRecordWebController/deleteTransportUser', {
      recordId: companyOf(driver),
      driverUserId: driver.carUserId,
      carId: driver.carId,
    }),
  async isDone() {
    // Only a list can show that the driver is gone; a reply without one shows nothing.
    const left = dataOf(await callTransfers<TransportDriver[]>('getDriverList', { page: 0 }))
    return Array.isArray(left) && !left.some(({ carId }) => sameCode(carId, driver.carId))
  },
})

/** Despite its path this only checks the password. */
export const proveIdentity = (password: string): Change => ({
  send: () => requests.doPostRecycle('loginService/updateMobile', { type: 1, oldPassword: digestOf(password) }),
})

export function changeMobile(newMobile: string, mobileVerifyCode: string): Change {
  const userId = actingUserId()
  const change = {
    send: () =>
      requests.doPostRecycle('appUserService/updateMobile', {
        userId: ownActorId(),
        type: 1,
        newMobile,
        mobileVerifyCode,
      }),
    maybeDone: '网络异常，手机号可能已修改，请用新号码尝试登录',
  }
  const session = globalData.loginUserSysPlatform
  // A recycling account alone has no master record to look into.
  if (!session) return change
  return {
    ...change,
    key: ['mobile', userId, newMobile],
    heldBefore: (session.YGuser ?? session.user).userPhone === newMobile,
    isDone: async () => sameCode((await readMaster(userId))?.userContactPhone, newMobile),
  }
}

export const changePassword = (oldPassword: string, newPassword: string): Change => ({
  send: () =>
    requests.doPostRecycle('loginService/updatePassword', {
      oldPassword: digestOf(oldPassword),
      newPassword: digestOf(newPassword),
    }),
  maybeDone: '网络异常，密码可能已修改，请用新密码尝试登录',
})

/** For the test page: later requests carry this account's token, but no session begins. */
export async function borrowToken(username: string, password: string) {
  const path = 'loginService/login'
  const form: RecycleLoginForm = { username, password: digestOf(password), landingType: '2' }
  const token = dataOf(await requests.doPostRecycle<BatteryAccount>(path, form))?.token
  if (!token) throw new NetworkError(path)
  requests.setToken(token)
}
