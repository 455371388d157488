/*
 * Keeps the clock-ins, face pictures and monthly exceptions of attendance users, all in the shared
 * `world.attendance`. A face has to be registered before a clock-in is accepted, and both steps
 * require a picture that is already in `world.files`. The month view is computed from the stored
 * clock-ins on each request, so a new clock-in shows up there at once. Exceptions are looked up by
 * user and closed by storing the id of an explanation picture.
 */
import { cutPage, no, ok, type Area, type Handler, type World } from '../../practice'
import { isFound } from '../../sales/answer'
import {
  addAttendanceSamples,
  attendanceIdOf,
  attendancePictures,
  fullDate,
  isHoliday,
  lastMonth,
  today,
} from '../../visits/attendance'

/**
 * Serves two uses: a userId returns that one user, or an empty list, without paging or a total; a
 * search word matches user or company name and is paged.
 */
const list: Handler = ({ fields }, { attendance }) => {
  const { userId, userNameOrCompanyName: word } = fields
  const users = [...attendance.users.values()]
  if (userId) return ok(users.filter(user => user.userId === userId))
  const found = users.filter(({ userName, companyName }) => isFound(word, [userName, companyName]))
  // The total counts all matches before the page is cut, so the client can tell whether more pages
  // follow.
  return ok(cutPage(found, fields), { total: found.length })
}

/**
 * Expects month as YYYY-MM, because it serves both as the prefix of the stored dates and as the
 * source of year and month number.
 */
const month: Handler = ({ fields: { userId, month } }, { attendance }) => {
  const clockIns = attendance.clockIns.filter(each => each.userId === userId && each.date.startsWith(month))
  const [year, number] = month.split('-').map(Number)
  // Day 0 of a month is the last day of the month before, and Date counts months from zero. For
  // 2024-02 this is new Date(2024, 2, 0), 29 February, so 29 days are listed. The padding makes
  // the days match the stored dates.
  const days = Array.from(
    { length: new Date(year, number, 0).getDate() },
    (_, at) => `${month}-${String(at + 1).padStart(2, '0')}`,
  )
  const dateList = days.map(date => {
    // A day can hold several clock-ins. With types 1 and 2 on the same day, all three flags are 1,
    // and the day adds one to each of the three counts.
    const types = clockIns.filter(each => each.date === date).map(({ type }) => type)
    return {
      clock_in_date: date,
      sfdk: Number(types.length > 0),
      sfyxdk: Number(types.includes('1')),
      sfwqdk: Number(types.includes('2')),
      sfjjr: Number(isHoliday(date)),
    }
  })
  const count = (flag: 'sfdk' | 'sfyxdk' | 'sfwqdk') => dateList.filter(day => day[flag]).length
  return ok({ dateList, dydkts: count('sfdk'), yxdkts: count('sfyxdk'), wqdkts: count('sfwqdk') })
}

/**
 * The checks run from user to registered face to picture, so the first unmet condition decides the
 * message. Nothing is stored unless all pass.
 */
const clockIn: Handler = ({ fields }, { attendance, files }) => {
  const { userId, picId, provinceName, cityName, addr } = fields
  const user = attendance.users.get(userId)
  if (!user) return no('未找到考勤人员')
  if (!user.picId) return no('未录入人脸照片，请先录入人脸')
  if (!files.has(`order ${picId}`)) return no('人脸识别失败，请重新拍照')
  // An empty or missing name has to be skipped first, because `includes` is true for an empty
  // string and would count every place as inside. One matching name, province or city, is enough.
  const isInside = [provinceName, cityName].some(name => name && user.managerAreaStr.includes(name))
  const type = isInside ? '1' : '2'
  attendance.clockIns.push({ userId, date: today(), type, addr })
  return ok({ type })
}

/**
 * Registering again replaces the earlier picture. The stored picId is what clockIn checks for.
 */
const registerFace: Handler = ({ fields: { userId, picId } }, { attendance, files }) => {
  const user = attendance.users.get(userId)
  if (!user) return no('未找到考勤人员')
  if (!files.has(`order ${picId}`)) return no('未检测到人脸，请重新拍照')
  user.picId = picId
  return ok()
}

/** The month that was asked for, or the newest one that still needs an explanation. */
const exceptionOf = ({ attendance }: World, userId: string, month?: string) =>
  attendance.exceptions.find(
    each => each.userId === userId && (month ? each.exceptionMonth === month : !each.exceptionDesc),
  ) ?? null

/**
 * An exception can be explained once. Storing descId also takes it out of the lookup without a
 * month, which then finds the next unexplained one.
 */
const explain: Handler = ({ fields: { recordId, descId } }, { attendance }) => {
  const exception = attendance.exceptions.find(({ id }) => id === recordId)
  if (!exception) return no('考勤异常不存在')
  if (exception.exceptionDesc) return no('该月考勤异常已说明')
  if (!descId) return no('请上传考勤异常说明照片')
  exception.exceptionDesc = descId
  return ok()
}

const pages = '/partner/pages/punchClock'

export default {
  title: '拜访与考勤',
  // Pictures already stored under a sample's name are kept; only absent ones are added.
  start(world) {
    addAttendanceSamples(world)
    for (const [name, picture] of Object.entries(attendancePictures))
      if (!world.files.has(name)) world.files.set(name, picture)
  },
  endpoints: {
    'battery attendanceService/queryAttenUserList': list,
    'battery attendanceService/selectClockInDate': ({ fields: { userId, date } }, { attendance }) =>
      ok(
        attendance.clockIns
          .filter(each => each.userId === userId && each.date === fullDate(date))
          .map(({ type, addr }) => ({ type, addr })),
      ),
    'battery attendanceService/selectClockInMonth': month,
    'battery attendanceService/clockIn': clockIn,
    'battery attendanceService/uploadFaceBody': registerFace,
    'battery attendanceService/getExistsAttenExceptionDetail': ({ fields }, world) =>
      ok(exceptionOf(world, fields.userId)),
    'battery attendanceService/getStasticsMonthExistsAttenExceptionDetail': ({ fields }, world) =>
      ok(exceptionOf(world, fields.userId, fields.stasticsMonthInfo)),
    'battery attendanceService/saveExceptionDesc': explain,
  },
  links: world => {
    const [manager, rep] = ['manager', 'rep'].map(account => attendanceIdOf(world, account))
    return [
      { text: '考勤打卡（未录入人脸，有考勤异常）', as: 'manager', page: `${pages}/index` },
      { text: '考勤打卡（在管辖区域外）', as: 'rep', page: `${pages}/index` },
      { text: '人脸设置', as: 'rep', page: `${pages}/uploading` },
      { text: '打卡记录', as: 'manager', page: `${pages}/cardRecord` },
      { text: '考勤异常说明', as: 'manager', page: `${pages}/errorRecord?month=${lastMonth()}` },
      { text: '考勤异常说明（已说明）', as: 'rep', page: `${pages}/errorRecord?month=${lastMonth()}` },
      { text: '考勤记录', as: 'attendance', page: `${pages}/ywjlList` },
      { text: '业务经理的打卡记录', as: 'attendance', page: `${pages}/cardRecord?userId=${manager}` },
      {
        text: '业务员的考勤异常',
        as: 'attendance',
        page: `${pages}/errorRecord?month=${lastMonth()}&userId=${rep}`,
      },
    ]
  },
} satisfies Area
