import type { Check } from '@/common/forms/checks'
import type { Maybe } from '@/common/requests/reply'

/** The figures of a sales meeting; amounts are in units of 10,000 yuan. */
export const figures = [
  { name: 'targetShipmentAmount', label: '出货目标金额(万)：', missing: '请填写出货目标金额', isAmount: true },
  { name: 'actualShipmentAmount', label: '实际出货金额(万)：', missing: '请填写实际出货金额', isAmount: true },
  { name: 'actualOrderCustomerCount', label: '实际订货客户数(个)：', missing: '请填写实际订货客户数' },
  { name: 'estimateAttendanceCount', label: '预计到场人数：', missing: '请填写预计到场人数' },
  { name: 'actualAttendanceCount', label: '实际到场人数：', missing: '请填写实际到场人数' },
  { name: 'actualAttendanceCustomerCount', label: '实际到场客户数：', missing: '请填写实际到场客户数' },
] as const

export type Figure = (typeof figures)[number]

/** The form of a meeting: its day, its figures and its summary. */
export const emptyMeeting = {
  amrDate: '',
  targetShipmentAmount: '',
  actualShipmentAmount: '',
  actualOrderCustomerCount: '',
  estimateAttendanceCount: '',
  actualAttendanceCount: '',
  actualAttendanceCustomerCount: '',
  amrSummarize: '',
}

export type MeetingForm = typeof emptyMeeting

export type SalesMeetingRecord = { [Name in Figure['name']]?: Maybe<string | number> } & {
  amrId: string | number
  amrDate?: Maybe<string>
  amrSummarize?: Maybe<string>
  customerName?: Maybe<string>
  customerContactName?: Maybe<string>
  customerContactMobile?: Maybe<string>
}

export const meetingChecks = (form: MeetingForm): Check[] => [
  [!form.amrDate, '请选择会销时间'],
  ...figures.map(({ name, missing }): Check => [!form[name], missing]),
  [!form.amrSummarize, '请填写总结'],
]
