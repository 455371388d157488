/*
 * Stores the sales meetings held with customers and serves them as list, detail and submission.
 * Samples and submitted meetings both go through addMeeting, which numbers them and copies in the
 * customer's contact data. The list is kept newest first, and both numbering and links rely on
 * that order.
 */
import { daysAgo } from '@/common/values/dates'
import type { SalesMeetingRecord } from '@/customerVisit/meetings/records'
import { cutPage, noBody, okBody, type Area, type World } from '../../practice'
import { isFound } from '../../sales/answer'
import { userByAccount } from '../../users'
import { customerOf, visited } from '../../visits/records'

type Meeting = SalesMeetingRecord & { userId: string; customerId: string }

/**
 * Adds the list to the shared World type, so other modules see it as well. The start function has
 * to fill it before an endpoint reads it.
 */
declare module '../../practice' {
  interface World {
    /** The newest first. */
    salesMeetings: Meeting[]
  }
}

function addMeeting(world: World, meeting: Omit<Meeting, 'amrId'>) {
  const customer = customerOf(world, meeting.customerId)
  // The next id is one above that of the first entry: 950001 in an empty list, then 950002.
  // Appending at the end instead would repeat ids. The customer data comes after the spread, so it
  // replaces any such fields in the request, and it is a snapshot that later customer changes
  // don't reach.
  world.salesMeetings.unshift({
    ...meeting,
    amrId: Number(world.salesMeetings[0]?.amrId ?? 950000) + 1,
    customerName: customer?.user_record_name,
    customerContactName: customer?.user_contact_name,
    customerContactMobile: customer?.user_contact_phone,
  })
}

function start(world: World) {
  // Keeps meetings that already exist when the area starts again.
  if (world.salesMeetings) return
  world.salesMeetings = []
  const userId = userByAccount(world, 'oilrep')?.record.userId
  // The list is already an empty array here, so without the sample account the endpoints still
  // work.
  if (!userId) return
  // The older meeting is added first, since each one goes to the front: the meeting of 6 days ago
  // ends up on top.
  for (const [customerId, days] of [
    [visited.far, 24],
    [visited.dealer, 6],
  ] as const)
    addMeeting(world, {
      userId,
      customerId,
      amrDate: daysAgo(days),
      targetShipmentAmount: '30',
      actualShipmentAmount: '28.6543',
      actualOrderCustomerCount: '18',
      estimateAttendanceCount: 60,
      actualAttendanceCount: 52,
      actualAttendanceCustomerCount: 0,
      amrSummarize:
        '现场试用环节反响好，十八家终端当场订货。\n不足：签到排队较长，下次提前半小时开放签到，并把套餐价格打印成单页发放。',
    })
}

const folder = '/customerVisit/pages/YWY/marketable'

export default {
  title: '拜访与考勤',
  after: ['visits/visits'],
  start,
  nested: ['sfa actMeetingSale/'],
  endpoints: {
    'sfa actMeetingSale/getActMeetingRecordList': ({ fields }, { salesMeetings }) => {
      // Users see only their own meetings. The keyword is tried against customer name and customer
      // id, with an empty text standing in for a missing name.
      const rows = salesMeetings
        .filter(({ userId }) => userId === fields.userId)
        .filter(({ customerName, customerId }) => isFound(fields.keyName, [customerName ?? '', customerId]))
        .map(({ amrId, customerName, amrDate, amrSummarize }) => ({ amrId, customerName, amrDate, amrSummarize }))
      return okBody({ list: cutPage(rows, fields), total: rows.length })
    },
    'sfa actMeetingSale/getActMeetingRecordInfo': ({ fields }, { salesMeetings }) =>
      okBody(salesMeetings.find(({ amrId }) => String(amrId) === fields.amrId)),
    'sfa actMeetingSale/submitActMeetingRecord': ({ fields }, world) => {
      const { userId, customerId } = fields
      // An unknown customer is refused before anything is stored.
      if (!customerOf(world, customerId)) return noBody('客户不存在')
      addMeeting(world, { ...fields, userId, customerId })
      return okBody()
    },
  },
  // The detail link opens the first entry, the newest meeting at the time the links are built.
  links: world => [
    { text: '会销活动列表', as: 'oilrep', page: `${folder}/marketable-list` },
    { text: '选择举办会销客户', as: 'oilrep', page: `${folder}/select-list` },
    {
      text: '新增会销记录',
      as: 'oilrep',
      page: `${folder}/add-record?userId=${visited.near}`,
      handOver: { customerInfo: customerOf(world, visited.near) },
    },
    {
      text: '会销记录详情',
      as: 'oilrep',
      page: `${folder}/add-record?type=detail&amrId=${world.salesMeetings[0]?.amrId}`,
    },
  ],
} satisfies Area
