/*
 * Serves the shop boards and the two monthly plans with made-up figures on top of the world's
 * shops and providers. Boards take shops from world.youdians and score them by position alone: 58,
 * 51.5, 45 and so on. Plan figures depend on the month and type asked for, and the ranking takes
 * providers in the order the users map holds them.
 */
import { monthOf } from '@/common/values/dates'
import { ok, type Area, type Handler, type Link, type World } from '../../practice'
import type { Fields } from '../../sales/answer'

/** The shops in or behind their acceptance, of one provider or of all. */
const shopsOf = ({ youdians }: World, { fwsUserId }: Fields) =>
  [...youdians.values()].filter(
    ({ generation, yd_status, ownerId }) =>
      generation === 1 && Number(yd_status) >= 7 && (!fwsUserId || ownerId === fwsUserId),
  )

/** The first shops of a board. */
const board =
  (count: number): Handler =>
  ({ fields }, world) =>
    ok(
      shopsOf(world, fields)
        .slice(0, count)
        .map(({ yd_name }, at) => ({
          ydUserName: yd_name,
          monthStr: monthOf(Date.now(), -1).replace('-', '年') + '月',
          salesStart: at % 2 ? '0' : '1',
          score: 58 - at * 6.5,
        })),
    )

/** A month counts more the later it is; last month had no target. */
const planFigures: Handler = ({ fields: { month, userId, type } }) => {
  // '2024-08' gives 8, and most figures below are multiples of it.
  const at = Number(month.slice(5))
  // August's target is 28; for the previous month it is undefined. Only types other than '1' send
  // it, as s1.
  const target = month === monthOf(Date.now(), -1) ? undefined : 20 + at
  return ok(
    type === '1'
      ? { zbk_num1: 3 * at, zbk_num2: 118, s1: at, s2: 31, jl1: 50 * at, jl2: 1550, rzd_num: at, user_id: userId }
      : { zbk_num1: 3 * at, zbk_num2: 1180, s1: target, s2: 1500, jl1: 620.5, jl2: '', rzd_num: at, user_id: userId },
  )
}

const planRanking: Handler = ({ fields: { userId, type } }, { users }) => {
  // The scores drop by 8 for each place, from 96 for the first to 24 for the tenth.
  const list = [...users.values()]
    .filter(({ record }) => record.userType === 'FWS')
    .slice(0, 10)
    .map(({ record }, at) => ({ id: record.userId, user_record_name: record.userRecordName, data1: 96 - 8 * at }))
  // A provider outside these ten is not found, and its own place goes out as an empty object, as
  // it does for type '10'.
  const place = list.findIndex(({ id }) => id === userId)
  return ok({ list, user: place < 0 || type === '10' ? {} : { ph: place + 1, data1: list[place].data1 } })
}

const titles = ['月度榜单', '沙龙活动', '门头补贴', '淘汰预警']
/**
 * The first root gets all four boards and the second only the first one; type in the address
 * counts from 1.
 */
const links = ['/sfa', '/partner'].flatMap((root, at): Link[] =>
  (at ? titles.slice(0, 1) : titles).map((text, type) => ({
    text,
    as: 'provider',
    page: `${root}/pages/youdian/yd/bd?type=${type + 1}`,
  })),
)

export default {
  title: '优店榜单与计划',
  after: ['youdian/programme'],
  endpoints: {
    'battery ydReportService/getSalesStartByFwsUserId': board(4),
    'battery ydReportService/getShaLongByFwsUserId': board(2),
    'battery ydReportService/getStoreSubsidyByFwsUserId': board(1),
    'battery ydReportService/getStoreOutByFwsUserId': board(3),
    'battery zbkController/queryQMZZdata': planFigures,
    'battery zbkController/queryPHListdata': planRanking,
  },
  links: [
    ...links,
    { text: '青苗计划', as: 'provider', page: '/sfa/pages/youdian/yd/qmjh' },
    { text: '茁壮计划', as: 'provider', page: '/sfa/pages/youdian/yd/zzjh' },
  ],
} satisfies Area
