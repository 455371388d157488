import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { needed } from '@/common/requests/failure'
import { rowsOf } from '@/common/requests/reply'

export interface EmployeeRow {
  user_id: string
  user_name?: string
  user_phone?: string
  /** "1" may log in, "-1" is locked. */
  user_status?: string | number
  /** "1": the points of its warranty cards go to the employee. */
  user_label?: string | number
}

export interface Employee {
  userName: string
  userPhone: string
  /** "1" may log in, "-1" is locked. */
  userStatus: string
}

/** An employee as its employer's own list saves it. */
export interface OwnEmployee extends Employee {
  /** Empty for a new one. */
  userId: string
  userLabel: 1 | -1
}

export const getsPoints = (row?: EmployeeRow) => sameCode(row?.user_label, 1)

export const readStaff = async (userId: string | undefined, dataKey = '') =>
  rowsOf(
    await requests.doPostRecycle<EmployeeRow[]>('appUserService/queryUserYG', { userId, dataKey, page: 1, limit: 999 }),
  )

const send = (employer: string | undefined, employee: Employee, deleteStatus: 1 | -1) =>
  requests.doPostRecycle('appUserService/saveYG', {
    vlmUserId: needed(employer, '未找到员工所属的账号'),
    ...employee,
    deleteStatus,
  })

/** For another's shop, whose list of employees nobody here can read. */
export const saveYG = (employer: string | undefined, employee: Employee): Change => ({
  send: () => send(employer, employee, 1),
  maybeDone: '网络异常，员工可能已添加，请先让其尝试登录',
})

/** @param seen the rows that stood there before the change */
export function saveEmployee(employer: string | undefined, employee: OwnEmployee, seen: EmployeeRow[]): Change {
  const { userId, userName, userPhone, userStatus, userLabel } = employee
  const isSaved = (row: EmployeeRow) =>
    (!userId || sameCode(row.user_id, userId)) &&
    row.user_name === userName &&
    sameCode(row.user_phone, userPhone) &&
    sameCode(row.user_status, userStatus) &&
    getsPoints(row) === (userLabel === 1)
  return {
    key: ['saveYG', employer, employee],
    send: () => send(employer, employee, 1),
    isDone: async () => (await readStaff(employer)).some(isSaved),
    heldBefore: seen.some(isSaved),
  }
}

export const deleteEmployee = (employer: string | undefined, employee: OwnEmployee): Change => ({
  key: ['deleteYG', employee.userId],
  send: () => send(employer, employee, -1),
  isDone: async () => !(await readStaff(employer)).some(row => sameCode(row.user_id, employee.userId)),
})
