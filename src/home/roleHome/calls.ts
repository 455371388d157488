import type { Change } from '@/common/records/action'
import { unreadRecord, setsOnly } from '@/common/records/recordChange'
import { patient, callOrderServer, callSales, requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { codeOf, dataOf, listIn, payloadOf, Refusal, type Reply } from '@/common/requests/reply'
import { neededUserId, sessionUser } from '@/common/session/current'
import { ownUserId } from '@/sfa/cart/buyer'
import { checkSupplier } from '@/sfa/cart/calls'
import type { BannersAndPopUps } from './popups'
import type { Meeting } from './records'

const userId = () => sessionUser()?.userId

// Banners and the log of taps

export async function readBannersAndPopUps(): Promise<BannersAndPopUps> {
  const path = 'appUserService/queryUserBannerAndPopUp'
  const choice = dataOf(await requests.recycling<BannersAndPopUps>(path, { userId: userId() }, patient))
  return { ...choice, bannerList: listIn(choice?.bannerList), bannerList2: listIn(choice?.bannerList2) }
}

export const logPictureTap = (type: string) =>
  requests.recycling('/userService/saveCheckLbtk', { user_id: userId(), type }, patient)

export const logMenuTap = (menu?: string) =>
  requests.recycling('userService/saveUserClickMenu', { user_id: userId(), menu }, patient)

/** The same place twice does no harm. */
export const confirmPosition = (place: {
  dealerId?: string
  d_lon: number
  d_lat: number
  d_address?: string
}): Change => ({
  record: setsOnly(`place of provider ${place.dealerId}`, place),
  send: () =>
    callOrderServer('dealer.frame.dealer', 'confirmPosition', {
      ...place,
      dealerId: needed(place.dealerId, '没有服务商账号'),
      isEditPostion: '1',
    }),
})

// Figures

const readCount = async (path: string, fields: { dealerId: string } | { managerId?: string }) =>
  Math.max(0, Number(dataOf(await requests.afterSale<number | string>(path, fields))) || 0)

export const readDealerClaims = (dealerId: string) =>
  readCount('myCompanyConnect/queryQualityOldPayForNumByDealerId', { dealerId })
export const readManagerClaims = () => readCount('myCompanyConnect/queryQualityOldPayForNum', { managerId: userId() })
export const readSupplyOrders = (dealerId: string) => readCount('myCompanyConnect/queryQualityOrderNum', { dealerId })

// What comes before a box opens

/** Refused where nobody delivers to the user. */
export const readSupplier = () => checkSupplier(ownUserId())

/** Refused with the code -1 where nobody repairs for the shop. */
export const readRepairers = async () =>
  dataOf(await callSales('/repairOrder/getFWSList', { zdsUserId: userId() }, 'GET'))

export const activateLithium = (barCode: string, snCode: string): Change => ({
  record: unreadRecord('new lithium battery'),
  send: () =>
    requests.recycling('thridLiOrderAppController/tmpActivate', { userId: neededUserId(), barCode, snCode }, patient),
  maybeDone: '网络异常，电池可能已激活，请核实后再试',
})

// Scanned codes

/** The backend's flag is 1 for consent. */
export const answerTraining = (id: string, agreed: boolean): Change => ({
  record: setsOnly(`answer to training ${id}`, { agreed }),
  send: () => requests.recycling('rzdAfterService/scanOpinion', { id, isRefuse: agreed ? 1 : 0 }, patient),
})

/** The meetings' service says yes with the status 1. */
function meetingData<Data>(reply: Reply<Data>) {
  if (!sameCode(codeOf(reply), 1)) throw new Refusal(reply)
  return payloadOf(reply)
}

export const readMeeting = async (meetingId: string) =>
  meetingData(
    await requests.recycling<Meeting>('baseSettingRuleController/getActMeetingSaleInfo', { amsId: meetingId }, patient),
  )

/** Whether the user has handed in the meeting's questionnaire. */
export async function readHasAnswered(fields: { amsId: string; questionnaireId: string; userNo?: string }) {
  const reply = await requests.recycling<{ flag?: number | string }>(
    'baseSettingRuleController/checkAmsReSubmit',
    fields,
    patient,
  )
  return sameCode(meetingData(reply)?.flag, -1)
}
