import type { Change } from '@/common/records/action'
import { changedRecord, hasFields, unreadRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { needed } from '@/common/requests/failure'
import { rowsOf } from '@/common/requests/reply'
import { addedRow } from '@/common/records/addedRow'
import { removedRow } from '@/common/records/removedRow'

export interface EmployeeRow {
  user_id: string
  user_name?: string
  user_phone?: string
  /** "1" may log in, "-1" is locked. */
  user_status?: string | number
  /** "1": the points of its warranty cards go to the employee. */
  user_label?: string | number
}

interface Employee {
  userName: string
  userPhone: string
  /** "1" may log in, "-1" is locked. */
  userStatus: string
}

/** An employee as its employer's own list saves it. */
export interface OwnEmployee extends Employee {
  userLabel: 1 | -1
}

export const getsPoints = (row?: EmployeeRow) => sameCode(row?.user_label, 1)

/** What is entered of an employee; a new one may log in. */
export const employeeOf = (row?: EmployeeRow): OwnEmployee => ({
  userName: row?.user_name ?? '',
  userPhone: String(row?.user_phone ?? ''),
  userStatus: row ? String(row.user_status ?? '') : '1',
  userLabel: getsPoints(row) ? 1 : -1,
})

export const readStaff = async (userId: string | undefined, dataKey = '') =>
  rowsOf(
    await requests.recycling<EmployeeRow[]>('appUserService/queryUserYG', { userId, dataKey, page: 1, limit: 999 }),
  )

const save = (employer: string | undefined, employee: Employee & { userId?: string }, deleteStatus: 1 | -1 = 1) =>
  requests.recycling('appUserService/saveYG', {
    vlmUserId: needed(employer, '未找到员工所属的账号'),
    ...employee,
    deleteStatus,
  })

/** For another's shop, whose list of employees nobody here can read. */
export const addShopEmployee = (employer: string | undefined, employee: Employee): Change => ({
  record: unreadRecord(`new employee of ${employer}`),
  send: () => save(employer, employee),
  maybeDone: '网络异常，员工可能已添加，请先让其尝试登录',
})

export const addEmployee = (employer: string | undefined, employee: OwnEmployee): Change => ({
  record: addedRow({
    name: `new employee of ${employer}`,
    listedOn: '/sfa/pages/myCenter/staffList',
    entered: employee,
    readRows: () => readStaff(employer),
    idOf: row => row.user_id,
    isThisOne: row => sameCode(row.user_phone, employee.userPhone),
  }),
  send: () => save(employer, { userId: '', ...employee }),
})

type EmployeeState = OwnEmployee & { isListed: boolean }

export const changeEmployee = (
  employer: string | undefined,
  row: EmployeeRow,
  edits: Partial<OwnEmployee>,
): Change => ({
  record: changedRecord({
    name: `employee ${row.user_id}`,
    entered: edits,
    async read(): Promise<EmployeeState> {
      const now = (await readStaff(employer)).find(other => sameCode(other.user_id, row.user_id))
      return { isListed: Boolean(now), ...employeeOf(now) }
    },
    shown: { isListed: true },
    isDone: now => now.isListed && hasFields(now, edits),
  }),
  send(now: Partial<EmployeeState> = {}) {
    const { isListed: _, ...present } = now
    return save(employer, { userId: row.user_id, ...employeeOf(row), ...present, ...edits })
  },
})

export const deleteEmployee = (employer: string | undefined, row: EmployeeRow, employee: OwnEmployee): Change => ({
  record: removedRow(
    `employee ${row.user_id}`,
    () => readStaff(employer),
    other => sameCode(other.user_id, row.user_id),
  ),
  send: () => save(employer, { userId: row.user_id, ...employee }, -1),
})
