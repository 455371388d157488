/*
 * Builds the sample attendance data of a practice world: users with areas and faces, daily
 * clock-ins, monthly exceptions, and the pictures that these refer to by number. The samples are
 * derived from the current day through the date helpers, so the missed days fall in last month
 * whenever they are made. Everything is kept in `world.attendance` under attendance ids, which
 * `attendanceIdOf` finds from an account, so the accounts must exist before the samples are added.
 */
import { idsOf, userByAccount } from '../users'
import { timeText, type World } from '../practice'
import { svgFile } from '../svgFile'

interface StoredUser {
  userId: string
  userName: string
  position: string
  companyName: string
  managerAreaStr: string
  /** Empty until a face is registered. */
  picId: string
}

interface StoredClockIn {
  userId: string
  date: string
  /**
   * The samples use '1' for an address inside the manager's area and '2' for one outside it.
   */
  type: '1' | '2'
  addr: string
}

interface StoredException {
  id: string
  userId: string
  exceptionMonth: string
  /**
   * Number of the picture of the signed explanation, such as '9152', or empty where there is none.
   */
  exceptionDesc: string
  missDays: string
  missSevenDays: string
}

declare module '../practice' {
  interface World {
    attendance: {
      users: Map<string, StoredUser>
      /** In the order in which they were made. */
      clockIns: StoredClockIn[]
      exceptions: StoredException[]
    }
  }
}

/** "2024-8-5" and "2024-08-05" are the same day. */
export const fullDate = (date = '') =>
  date
    .split('-')
    .map(part => part.padStart(2, '0'))
    .join('-')

export const today = () => timeText().slice(0, 10)

/**
 * Only Saturdays and Sundays count. With a time the text is read as local time, whereas a bare
 * date would be read as UTC and could land on the day before. The date has to be zero-padded, as
 * `fullDate` gives it.
 */
export const isHoliday = (date: string) => [0, 6].includes(new Date(`${date}T12:00:00`).getDay())

/** The days of this month and the last, up to yesterday. */
function recentDays() {
  const now = new Date()
  const days: string[] = []
  // In January, month -1 rolls back to December of the year before. Noon keeps a change of summer
  // time from moving a step onto another date. On 10 March of a leap year the list holds 29 + 9 =
  // 38 days; on the first of a month it still holds the whole month before.
  const day = new Date(now.getFullYear(), now.getMonth() - 1, 1, 12)
  for (; timeText(day.getTime()).slice(0, 10) < today(); day.setDate(day.getDate() + 1))
    days.push(timeText(day.getTime()).slice(0, 10))
  return days
}

export const lastMonth = () => recentDays()[0].slice(0, 7)

/** Where managers and reps have an id of their own. */
export const attendanceIdOf = (world: World, account: string) =>
  idsOf(userByAccount(world, account)!.record.userId).company

const colleagues = [
  '陈思远 蔡伟民 邓国强 方晓东 高志鹏 韩立新 贺铭 江雨辰 康建业 欧阳振华 潘学文 任家豪 沈佳怡 田园 魏子健 夏天宇',
  '武汉市,宜昌市 襄阳市,十堰市 广州市,佛山市,东莞市 石家庄市,保定市 长沙市,株洲市,湘潭市',
].map(line => line.split(' '))

const longArea =
  '湖北省武汉市,湖北省黄石市,湖北省十堰市,湖北省宜昌市,湖北省襄阳市,湖北省鄂州市,湖北省荆门市,湖北省孝感市,湖北省荆州市,湖北省黄冈市,湖北省咸宁市,湖北省随州市,湖北省恩施土家族苗族自治州,湖北省仙桃市,湖北省潜江市,湖北省天门市,湖北省神农架林区'

/** A manager without a face who missed two days last month, a rep away from its area, and their colleagues. */
export function addAttendanceSamples(world: World) {
  // A second call must not wipe out what was clocked in since the first.
  if (world.attendance) return
  const users = new Map<string, StoredUser>()
  const add = (userId: string, userName: string, managerAreaStr: string, more: Partial<StoredUser> = {}) =>
    users.set(userId, {
      userId,
      userName,
      managerAreaStr,
      position: '业务经理',
      companyName: '华中销售大区',
      picId: '9151',
      ...more,
    })
  const [manager, rep] = ['manager', 'rep'].map(account => attendanceIdOf(world, account))
  add(manager, '周文涛', '湖北省武汉市,湖北省宜昌市', { picId: '' })
  add(rep, '孙浩', '襄阳市,十堰市', { position: '业务员' })
  const [names, areas] = colleagues
  names.forEach((name, at) =>
    add(String(200801 + at), name, at === 1 ? longArea : areas[at % areas.length], {
      position: at === 1 ? '华中大区渠道发展与大客户业务高级经理' : '业务经理',
      companyName: at % 2 ? '华南销售大区' : '华中销售大区',
    }),
  )

  const workdays = recentDays().filter(date => !isHoliday(date))
  // The seventh and eighth workdays, which lie in last month since a month has at least twenty. If
  // it began on a Thursday, they are the 9th and the 12th.
  const missed = workdays.slice(6, 8)
  // Positions are counted once the missed days are gone: the fifth, the fourteenth and so on get
  // an address in another province.
  const clockIns = workdays
    .filter(date => !missed.includes(date))
    .flatMap((date, at): StoredClockIn[] => [
      at % 9 === 4
        ? { userId: manager, date, type: '2', addr: '河北省石家庄市长安区中山东路18号' }
        : { userId: manager, date, type: '1', addr: '湖北省武汉市江岸区中山大道55号' },
    ])
  world.attendance = {
    users,
    clockIns,
    exceptions: [
      {
        id: '990001',
        userId: manager,
        exceptionMonth: lastMonth(),
        exceptionDesc: '',
        missDays: missed.join('、'),
        missSevenDays: '无',
      },
      {
        id: '990002',
        userId: rep,
        exceptionMonth: lastMonth(),
        exceptionDesc: '9152',
        missDays: '无',
        missSevenDays: '累计8天',
      },
    ],
  }
}

const drawing = (shapes: string) =>
  svgFile(`<svg xmlns="http://www.w3.org/2000/svg" width="450" height="600">${shapes}</svg>`)

const sheet = (title: string, stamp: string) =>
  drawing(
    `<rect width="450" height="600" fill="#fff"/><text x="225" y="90" font-size="34" text-anchor="middle" font-family="sans-serif">${title}</text>` +
      '<path d="M60 150h330M60 200h330M60 250h330M60 300h330M60 350h200" stroke="#c3c7cc" stroke-width="8"/>' +
      `<circle cx="320" cy="470" r="62" fill="none" stroke="#d8342b" stroke-width="6"/><text x="320" y="480" font-size="26" fill="#d8342b" text-anchor="middle" font-family="sans-serif">${stamp}</text>`,
  )

/** Pictures that these records name, and the sample of an explanation. */
export const attendancePictures = {
  'order 9151': drawing(
    '<rect width="450" height="600" fill="#dfe6ec"/><circle cx="225" cy="240" r="110" fill="#f1d3b8"/><path d="M115 230c0-170 220-170 220 0-60-10-90-40-110-70-20 40-60 60-110 70z" fill="#3a3330"/>' +
      '<path d="M60 600c0-260 330-260 330 0z" fill="#44607a"/><path d="M190 285c20 20 50 20 70 0" fill="none" stroke="#9b5a3c" stroke-width="7" stroke-linecap="round"/>' +
      '<circle cx="185" cy="240" r="9" fill="#3a3330"/><circle cx="265" cy="240" r="9" fill="#3a3330"/>',
  ),
  'order 9152': sheet('考勤异常说明', '已签字'),
  'order 16745201': sheet('考勤异常说明（样例）', '签字'),
}
