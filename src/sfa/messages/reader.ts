import { globalData } from '@/app/globalData'
import { dateText } from '@/common/values/dates'
import { unlessRefused } from '@/common/requests/quietly'
import { sessionUser } from '@/common/session/current'
import { readUserStatus } from '@/common/session/userStatus'

/** The last year up to now. From 29 February it goes back to 1 March. */
export function lastYear(now = new Date()) {
  const start = new Date(now.getFullYear() - 1, now.getMonth(), now.getDate())
  return { startTime: `${dateText(start)} 00:00:00`, endTime: dateText(now, 'YYYY-MM-DD HH:mm:ss') }
}

/** After a reload the page can stand before the master record, without which nobody could be named. */
const ownRecord = async () => globalData.masterRecord ?? (await readUserStatus(sessionUser()?.userId))

const isManager = () => sessionUser()?.userType === 'YWJL'

const byRecord = (record: Awaited<ReturnType<typeof ownRecord>>) => ({
  userType: sessionUser()?.userType,
  userRecordNo: record?.userRecordNo,
  mobile: record?.userContactPhone,
})

/** Who asks for categories and notices. Throws when the master record was refused or lost. */
export async function reader() {
  if (!isManager()) return byRecord(await ownRecord())
  const { userType, userId, userPhone } = sessionUser()!
  return { userType, userRecordNo: userId, mobile: userPhone }
}

/** Who asks for the messages of a category: a manager too goes by its master record, if it has one. */
export async function messageReader() {
  const record = isManager() && (await unlessRefused(ownRecord()))
  return record ? byRecord(record) : reader()
}
