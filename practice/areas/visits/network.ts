/*
 * Handles managers' requests to lock or unlock a provider, from listing them to the decision.
 * Requests wait in `world.statusRequests`; approving one changes the provider's status and removes
 * it, taking one back just removes it, and refusing keeps it with a note. The account named chief
 * sees every request and is the only one that may approve or refuse, while managers reach only
 * their own.
 */
import { cutPage, daysAgo, no, ok, type Area, type Link, type World } from '../../practice'
import { answer, fits, isFound } from '../../sales/answer'
import { userByAccount } from '../../users'

/** A manager wants a provider to be locked or unlocked. */
interface StatusRequest {
  /**
   * Identifies the request itself; userId below is the provider it concerns, and ywjlId the
   * manager who made it.
   */
  id: string
  ywjlId: string
  userId: string
  /** The state asked for. */
  userStatus: 1 | -1
  /** 1 waits, 3 was refused. */
  reviewStatus: 1 | 3
  add_time: string
  review_note: string
}

declare module '../../practice' {
  interface World {
    /** The newest first. What was approved or taken back is gone. */
    statusRequests: StatusRequest[]
  }
}

/**
 * Existing requests are kept on a new start. The samples ask for a lock and wait unless `more`
 * says otherwise; the last one was refused 30 days ago.
 */
function start(world: World) {
  if (world.statusRequests) return
  const ywjlId = userByAccount(world, 'manager')?.record.userId ?? ''
  const request = (id: string, userId: string, days: number, more: Partial<StatusRequest> = {}): StatusRequest => ({
    id,
    ywjlId,
    userId,
    userStatus: -1,
    reviewStatus: 1,
    add_time: daysAgo(days),
    review_note: '',
    ...more,
  })
  world.statusRequests = [
    request('990004', '100104', 0),
    request('990003', '100122', 2),
    request('990002', '100123', 5),
    request('990001', '100131', 30, {
      reviewStatus: 3,
      review_note: '该服务商本季度仍有在途订单和未结清的旧电池回收款，请在全部结算完成后重新提交申请',
    }),
  ]
}

const isChief = (world: World, userId: string) => world.users.get(userId)?.account === 'chief'

/** The head of the province sees the requests of all managers. */
const isAsked = (world: World, userId: string) => (request: StatusRequest) =>
  isChief(world, userId) || request.ywjlId === userId

/**
 * Takes the two user ids and the raw status out of the row and replaces them with names for
 * display. An id without a user leaves its fields undefined.
 */
function rowOf({ users }: World, { userId, ywjlId, userStatus, ...request }: StatusRequest) {
  const provider = users.get(userId)?.record
  return {
    ...request,
    user_id: userId,
    user_record_name: provider?.userRecordName,
    user_address: provider?.userAddress,
    user_true_name: users.get(ywjlId)?.record.userContactName,
    update_status_name: userStatus === 1 ? '正常' : '锁定',
  }
}

/**
 * Type 0 takes a request back, 2 approves and 3 refuses. A returned text is the reason for turning
 * the call down; the paths that succeed return undefined.
 */
const decide = answer(({ id, type, ywjlId, reviewNote }, world) => {
  // A manager asking about someone else's request gets the same answer as for one that does not
  // exist.
  const request = world.statusRequests.find(each => each.id === id && isAsked(world, ywjlId)(each))
  if (!request) return '申请不存在或已处理'
  // Refused requests stay in the list, so this keeps them from being decided or taken back
  // afterwards.
  if (request.reviewStatus !== 1) return '该申请已处理'
  // Taking back needs no chief, but every other type does.
  if (type !== '0' && !isChief(world, ywjlId)) return '您没有审核权限'
  if (type === '3') return void Object.assign(request, { reviewStatus: 3, review_note: reviewNote })
  const provider = world.users.get(request.userId)?.record
  // The provider's status changes only on approval, and to the state that was asked for: -1 locks,
  // 1 restores.
  if (type === '2' && provider) provider.userStatus = request.userStatus
  world.statusRequests = world.statusRequests.filter(each => each !== request)
})

const list = (text: string, as: string, page: string): Link => ({ text, as, page: `/customerVisit/pages/${page}` })

export default {
  title: '拜访与考勤',
  after: ['visits/visits', 'network'],
  start,
  endpoints: {
    'battery ydUserService/querySZ': ({ fields }, world) => ok(isChief(world, fields.ywjlId)),
    'battery appUserService/queryUpdateUser': ({ fields }, world) => {
      if (!world.users.has(fields.ywjlId)) return no('用户不存在')
      // Access is checked on the stored request, before rowOf drops ywjlId. The keyword runs after
      // it, because the provider's name and address exist only on the row.
      const rows = world.statusRequests
        .filter(isAsked(world, fields.ywjlId))
        .filter(({ reviewStatus }) => fits(fields.reviewStatus, reviewStatus))
        .map(request => rowOf(world, request))
        .filter(row => isFound(fields.userKey, [row.user_record_name, row.user_address]))
      return ok(cutPage(rows, fields), { total: rows.length })
    },
    'battery appUserService/updateUserData': decide,
  },
  links: [
    list('服务商列表', 'manager', 'FWS/list'),
    list('服务商列表（省总）', 'chief', 'FWS/list'),
    list('服务商列表（机油业务员）', 'oilrep', 'FWS/list'),
    list('终端商列表', 'manager', 'ZDS/list'),
    list('服务商详情', 'manager', 'detail?type=FWS&userId=100104'),
    list('终端商详情', 'manager', 'detail?type=ZDS&userId=100214'),
  ],
} satisfies Area
