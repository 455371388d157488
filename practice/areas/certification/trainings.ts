/*
 * Keeps the training visits of certified shops in world.trainings, which is filled at the start
 * from the users. An engineer lists them by status, opens one by the shop's id, signs in and files
 * the shop's data. The shop gives its answer by the training's own id. Signing in moves the status
 * from 1 to 2 and consent moves it to 3, while a refusal leaves it where it was.
 */
import { hoursAgo, no, ok, timeText, type Area, type Handler, type World } from '../../practice'
import { found } from '../../network/shops'
import type { PracticeUser } from '../../users'

/** The visit at which an engineer trains a certified shop. */
interface Training {
  id: string
  userId: string
  /** 1 to come, 2 under way, 3 done. */
  rzStatus: 1 | 2 | 3
  /**
   * Absent until the engineer signs in or, if that has not happened, until the shop consents.
   */
  add_time?: string
  /**
   * Set on consent; a refusal stores no time.
   */
  opinion_time?: string
  /** 0 once the shop has refused. */
  is_refuse?: number | ''
  /** What the engineer filed for the rescue service. */
  record_name?: string
  contact_name?: string
  contact_phone?: string
  address?: string
  user_lat?: string
  user_lng?: string
  is_jxs?: string
  is_zs_rzd?: string
}

/**
 * Adds the map to the shared World type, so handlers here can read it from the world they are
 * given.
 */
declare module '../../practice' {
  interface World {
    trainings: Map<string, Training>
  }
}

/**
 * The demo shop has a fixed training id because the scan code at the end of the file contains
 * both; they must go on naming the same training.
 */
const [shop, shopName, ownTraining] = ['100201', '江岸区宏顺汽车维修店', '5201']

/** Some shops have more to tell. */
const special: Record<string, Partial<Training>> = {
  100233: { rzStatus: 2, add_time: hoursAgo(2), is_refuse: 0, is_jxs: '否', is_zs_rzd: '是' },
  // Nobody has stored where it is.
  110003: { user_lat: '', user_lng: '' },
  110010: { rzStatus: 2, add_time: hoursAgo(1) },
}

/**
 * The spreads go from general to particular: a new visit, then a finished one if the record has
 * shpx, then the entry in special, which wins. Ids follow the position among certified shops, so
 * position 2 gives 5204. They begin at 5202 and cannot meet the fixed 5201.
 */
function firstTraining({ record }: PracticeUser, at: number): Training {
  const { userId, userLat, userLng, shpx } = record
  return {
    id: userId === shop ? ownTraining : String(5202 + at),
    userId,
    rzStatus: 1,
    user_lat: String(userLat ?? ''),
    user_lng: String(userLng ?? ''),
    ...(Boolean(shpx) && {
      rzStatus: 3,
      add_time: hoursAgo(50),
      opinion_time: hoursAgo(48),
      is_jxs: '否',
      is_zs_rzd: '是',
    }),
    ...special[userId],
  }
}

/** Every certified shop is to be trained. */
function addTrainings(world: World) {
  const certified = [...world.users.values()].filter(
    ({ record }) => record.userType === 'ZDS' && Number(record.authAuditStatus) === 1,
  )
  // Trainings already in the world are kept, so progress is not reset when this runs on a world
  // that has them.
  world.trainings ??= new Map(certified.map(firstTraining).map(training => [training.id, training]))
}

const trainingOf = ({ trainings }: World, userId: string) =>
  [...trainings.values()].find(training => training.userId === userId)

/**
 * The fields that list and detail share. psNum is worked out from the user id, so it stays the
 * same between calls and lies between 0 and 1449: 100201 × 37 = 3707437, which leaves 1237.
 */
const registered = ({ record }: PracticeUser) => ({
  user_id: record.userId,
  user_record_name: record.userRecordName,
  user_contact_name: record.userContactName,
  user_contact_phone: record.userContactPhone,
  is_gift: String(record.qylb ?? 0),
  psNum: (Number(record.userId) * 37) % 1450,
})

const list: Handler = ({ fields: { userId, rzStatus, recordInfo } }, { users, trainings }) => {
  if (users.get(userId)?.record.userType !== 'FWGCS') return no('仅服务工程师可查看')
  const rows = [...trainings.values()].flatMap(training => {
    const user = users.get(training.userId)!
    // The status arrives as text, hence the conversion before comparing. An empty array makes
    // flatMap drop the row.
    if (String(training.rzStatus) !== rzStatus || !found(recordInfo)(user)) return []
    return { ...registered(user), address: user.record.userAddress }
  })
  return ok(rows)
}

const detail: Handler = ({ fields: { userId } }, world) => {
  const training = trainingOf(world, userId)
  if (!training) return no('培训记录不存在')
  const user = world.users.get(userId)!
  // The registered address goes out as adder, because address is the one the engineer files and
  // comes in with the training's own fields.
  return ok({
    ...registered(user),
    adder: user.record.userAddress,
    p_user_record_name: world.users.get(String(user.record.userPid))?.record.userRecordName ?? '',
    ...training,
  })
}

const signIn: Handler = ({ fields: { userId } }, world) => {
  const training = trainingOf(world, userId)
  if (!training) return no('培训记录不存在')
  // Refuses status 3 as well, so a shop that consented before the engineer signed in cannot fall
  // back to 2.
  if (training.rzStatus !== 1) return no('您已签到，请勿重复签到')
  Object.assign(training, { rzStatus: 2, add_time: timeText() })
  return ok()
}

const saveFiling: Handler = ({ fields }, { trainings }) => {
  const training = trainings.get(fields.id)
  // An unknown id gives undefined and is refused by the same test. Filing leaves the status at 2,
  // so the data can be filed again until the shop consents.
  if (training?.rzStatus !== 2) return no('当前状态不可修改备案信息')
  Object.assign(training, {
    record_name: fields.recordName,
    contact_name: fields.contactName,
    contact_phone: fields.contactPhone,
    address: fields.address,
    user_lat: fields.lat,
    user_lng: fields.lng,
    is_jxs: fields.isJxs,
    is_zs_rzd: fields.isZsRzd,
  } satisfies Partial<Training>)
  return ok()
}

/** The code on /practice can be scanned at any time, also before the engineer has signed in. */
const answer: Handler = ({ fields: { id, isRefuse } }, { trainings, users }) => {
  const training = trainings.get(id)
  if (!training) return no('培训记录不存在')
  if (training.rzStatus === 3) return no('您已处理过该培训记录')
  // The field says 1 for consent.
  if (isRefuse === '1') {
    // The empty is_refuse wipes an earlier refusal. A shop that refused can still consent, since
    // refusing does not change the status.
    Object.assign(training, { rzStatus: 3, opinion_time: timeText(), is_refuse: '' } satisfies Partial<Training>)
    // Consent can come before the sign-in; the visit then gets a time here, while an existing
    // sign-in time is kept.
    training.add_time ??= timeText()
    // The user record must follow the training, as firstTraining reads shpx to decide that a
    // shop's visit is done.
    users.get(training.userId)!.record.shpx = 1
  } else training.is_refuse = 0
  return ok()
}

const detailPage = (text: string, userId: string) => ({
  text: `认证店售后培训：${text}`,
  as: 'engineer',
  page: `/certificationShop/pages/rzdAfterSale/detail?user_id=${userId}`,
})

export default {
  title: '认证店',
  after: ['network'],
  start: addTrainings,
  endpoints: {
    'battery rzdAfterService/queryRzdAfterTrainList': list,
    'battery rzdAfterService/queryRzdAfterTrainDetail': detail,
    'battery rzdAfterService/userSign': signIn,
    'battery rzdAfterService/saveUser': saveFiling,
    'battery rzdAfterService/scanOpinion': answer,
  },
  // The engineer, who has no token, asks with a shop's id.
  open: ['battery rzdAfterService/queryRzdAfterTrainDetail', 'battery rzdAfterService/userSign'],
  links: [
    { text: '认证店售后培训', as: 'engineer', page: '/certificationShop/pages/rzdAfterSale/list' },
    detailPage('未培训', shop),
    detailPage('认证店已拒绝', '100233'),
    detailPage('已培训', '100214'),
  ],
  codes: [{ text: '认证店培训（江岸区宏顺）', code: `rzd&${shop}&${ownTraining}&${shopName}` }],
} satisfies Area
