/*
 * Keeps one enrolment for each shop in the coin campaign, and lets a shop apply and look up its
 * result. An application is stored with status 0 under the user id, and the list query reads it
 * back from the same map. The passed and the refused enrolment come from the samples set at the
 * start.
 */
import type { ZavEnrolment } from '@/campaigns/enrolment/enrolment'
import { no, ok, type Area, type Handler } from '../../practice'
import { userByAccount } from '../../users'

declare module '../../practice' {
  interface World {
    /** Enrolments in the coin campaign, by the shop's user id. */
    zavEnrolments: Map<string, ZavEnrolment>
  }
}

const enrol: Handler = ({ fields: { userId } }, { users, zavEnrolments }) => {
  // An unknown user gives undefined here and is refused like one of another type.
  if (users.get(userId)?.record.userType !== 'ZDS') return no('该活动仅针对终端商')
  const audit = zavEnrolments.get(userId)?.audit_status
  // Compared one by one because 0 is an application already sent, while undefined means none.
  // Status 2 gets through, so a refused shop can apply again, and its old record and remark are
  // replaced.
  if (audit === 0 || audit === 1) return no('您已报名，请勿重复提交')
  zavEnrolments.set(userId, { audit_status: 0, remark: '', ky: 0, jl: 0, yy: 0 })
  return ok()
}

const remark = '门头照片看不清店招，请重新拍摄后再提交'

export default {
  title: 'ZAV专项活动',
  after: ['network'],
  start(world) {
    // In the passed sample the balance is 26 - 12 = 14.
    world.zavEnrolments ??= new Map<string, ZavEnrolment>([
      [userByAccount(world, 'shop')!.record.userId, { audit_status: 2, remark, ky: 0, jl: 0, yy: 0 }],
      [userByAccount(world, 'remindedShop')!.record.userId, { audit_status: 1, remark: '', ky: 14, jl: 26, yy: 12 }],
    ])
  },
  endpoints: {
    'battery userService/queryZavActList': ({ fields }, { zavEnrolments }) => {
      const enrolment = zavEnrolments.get(fields.userId)
      return ok(enrolment ? [enrolment] : [])
    },
    'battery userService/addActAudit': enrol,
    'battery baseSettingRuleController/getActGoodsSeriesList': () =>
      ok([
        { dName: 'Karsto ZAV系列', dType: 1260 },
        { dName: 'Karsto FEB系列', dType: 0 },
        { dName: 'ZV ZAV系列', dType: 385 },
      ]),
  },
  links: [
    { text: 'ZAV专项活动：报名未通过', as: 'shop', page: '/activity/ZAV/index' },
    { text: 'ZAV专项活动：已通过', as: 'remindedShop', page: '/activity/ZAV/index' },
    { text: 'ZAV专项活动报名', as: 'shop', page: '/activity/ZAV/sign', handOver: { AGMremark: remark } },
    { text: 'ZAV系列活动：终端商', as: 'shop', page: '/activity/ZAV/FWS-ZDS' },
    { text: 'ZAV系列活动：服务商', as: 'provider', page: '/activity/ZAV/FWS-ZDS' },
  ],
} satisfies Area
