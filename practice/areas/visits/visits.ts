/*
 * Answers the field visit requests from records held in the shared world: signing in at a
 * customer, filling in the visit, signing out and listing the results. A visit is created by begin
 * with status 1, may be changed through store while it is open, and is closed by end with status
 * 2. Work wrapped in step can return a plain text to refuse, while lists go through paged.
 * Customers come from two places, world.users and world.outsiders, and label tells them apart as 1
 * and 2. The last object registers sample accounts, dictionaries and endpoints, and puts
 * dictionary in front of an existing query.
 */
import {
  type StoredVisit,
  addVisit,
  addVisitSamples,
  customerOf,
  customersIn,
  isInArea,
  openVisit,
  searched,
  storedPoint,
} from '../../visits/records'
import {
  cutPage,
  noBody,
  ok,
  okBody,
  timeText,
  type Area,
  type Extension,
  type Handler,
  type World,
} from '../../practice'
import { makeStaff } from '../../accounts/people'
import { listField } from '../../oldBatteries/fields'
import { fits, isFound, type Fields } from '../../sales/answer'

/** A step gives its reply, a text to refuse with, or nothing when it is done. */
const step =
  (work: (fields: Fields, world: World) => unknown): Handler =>
  ({ fields }, world) => {
    // Any string counts as a refusal with code -1, so work that succeeds with a text must wrap it
    // in okBody or ok. Null and undefined become the general success reply, which is why lookups
    // that may find nothing return okBody(null) and not a bare null.
    const result = work(fields, world)
    return typeof result === 'string' ? noBody(result, -1) : (result ?? ok({ code: 0, msg: '操作成功', body: null }))
  }

/**
 * The total counts the rows before the page is cut, so the caller can tell whether more pages
 * follow.
 */
const paged = (rows: unknown[], fields: Fields) => okBody({ list: cutPage(rows, fields), total: rows.length })

/**
 * The visit is spread first so that the lines below can replace its fields. The remark takes the
 * first value that is not null or undefined, so an empty visitRemark still wins over s14. A class
 * or dealer number stored on the visit takes precedence over the customer's own. If the customer
 * is gone, the row stays and its customer fields are undefined.
 */
function listRow(world: World, visit: StoredVisit) {
  const customer = customerOf(world, visit.visitedUserId)
  return {
    ...visit,
    visitRemark: visit.visitRemark ?? visit.s14 ?? visit.todayOtherFinishItem ?? '',
    label: world.outsiders.has(visit.visitedUserId) ? 2 : 1,
    visitCustomerName: customer?.user_record_name,
    customerType: customer?.user_type,
    customerContactName: customer?.user_contact_name,
    customerContactMobile: customer?.user_contact_phone,
    customerAddress: customer?.user_address,
    userLat: customer?.user_lat,
    userLng: customer?.user_lng,
    userClass: visit.userClass ?? customer?.user_class ?? '',
    userDealerNcNo: visit.userDealerNcNo ?? customer?.user_dealer_nc_no ?? '',
  }
}

/** "1": own visits; the other kinds of question name cities. */
const list = step((fields, world) => {
  const { queryType, userId, managerAreaId, startTime, endTime, keyName, visitType } = fields
  const isAsked = ({ visitorId, visitedUserId }: StoredVisit) => {
    // For queryType "1" this is the whole test. For other types the visitor's own visits pass
    // without a look at the area, and visits by others go on to the city check. That check reads
    // world.users only, so another person's visit to a customer known only as an outsider is left
    // out.
    if (queryType === '1' || visitorId === userId) return visitorId === userId
    const customer = world.users.get(visitedUserId)
    return Boolean(customer && isInArea(customer, managerAreaId))
  }
  // Times are compared as text with both bounds included, and an empty bound leaves that side
  // open. The name search has to come after listRow, because visitCustomerName does not exist on
  // the stored visit.
  const rows = world.fieldVisits
    .filter(visit => isAsked(visit) && fits(visitType, visit.visitType))
    .filter(({ visitSignInTime: time }) => (!startTime || time >= startTime) && (!endTime || time <= endTime))
    .map(visit => listRow(world, visit))
    .filter(row => isFound(keyName, [row.visitCustomerName, row.visitorName]))
  // Without a match the reply has no list at all, instead of a page with zero rows.
  return rows.length ? paged(rows, fields) : okBody()
})

const begin = step((fields, world) => {
  const { visitorId, visitorName, visitedUserId, visitType, visitSignInAddr, visitSignInLng, visitSignInLat } = fields
  // The checks run from the people to the position to the open visit, and the first that fails
  // decides the message. Nothing is stored until all have passed.
  if (!world.users.has(visitorId)) return '拜访人不存在'
  if (!customerOf(world, visitedUserId)) return '客户不存在'
  if (!visitSignInLng || !visitSignInLat) return '未获取到签到位置'
  // While a visit of this type by this visitor to this customer is open, a second one is refused;
  // end has to close the first.
  if (openVisit(world, visitorId, visitedUserId, visitType)) return '您有未签退的拜访，请先签退'
  // Status 1 marks the visit as open and the sign-out time stays blank until end fills it. The
  // number, id and time come back from addVisit, so the reply shows what was recorded.
  const { visitNo, visitId, visitSignInTime } = addVisit(world, {
    visitType: Number(visitType) as StoredVisit['visitType'],
    visitStatus: 1,
    visitorId,
    visitorName,
    visitedUserId,
    visitSignInAddr,
    visitSignInTime: timeText(),
    visitSignOutTime: '',
  })
  return okBody({ visitNo, visitId, visitSignInTime })
})

/** The record under its key, as long as the visit is open. */
const store = (key: 'visitNo' | 'visitId') =>
  step(({ pUserId, goodsShipmentJson, ...fields }, { fieldVisits }) => {
    // The key is fixed when the endpoint is registered: one form finds its visit by visitId, the
    // others by visitNo.
    const visit = fieldVisits.find(each => each[key] === fields[key])
    if (!visit) return '拜访记录不存在'
    // Signing out freezes the record, so a form saved late cannot alter a closed visit.
    if (visit.visitStatus === 2) return '该拜访已签退，不能修改'
    // All other sent fields overwrite those of the same name. The two taken out above are stored
    // under another name or shape, and only if they were sent, so a partial save keeps the earlier
    // values. With no return value, step answers with its general success.
    Object.assign(visit, fields, {
      ...(pUserId !== undefined && { puserId: pUserId }),
      ...(goodsShipmentJson !== undefined && { vlmVisitShipmentGoods: listField(goodsShipmentJson) ?? [] }),
    })
  })

const end = step(({ visitNo, visitSignOutAddr, visitSignOutType }, { fieldVisits }) => {
  const visit = fieldVisits.find(each => each.visitNo === visitNo)
  if (!visit) return '拜访记录不存在'
  // A repeated sign-out is refused, which keeps the first sign-out time.
  if (visit.visitStatus === 2) return '该拜访已签退'
  Object.assign(visit, { visitStatus: 2, visitSignOutTime: timeText(), visitSignOutAddr, visitSignOutType })
  return okBody({ visitSignOutTime: visit.visitSignOutTime })
})

const moveStore = step(({ userId, userLat, userLng, userAddress }, world) => {
  const point = storedPoint(userLat, userLng)
  // The two kinds of customer keep their position under different names: userLat in a user's
  // record, user_lat in an outsider's row. If an id is in both maps, only the user is changed.
  const [user, outsider] = [world.users.get(userId)?.record, world.outsiders.get(userId)]
  // Missing, non-numeric and zero coordinates are all refused here, before either record is
  // written.
  if (!Number(userLat) || !Number(userLng)) return '门店位置不能为空'
  if (user) Object.assign(user, { userLat: point.user_lat, userLng: point.user_lng, userAddress })
  else if (outsider) Object.assign(outsider, { ...point, user_address: userAddress })
  else return '客户不存在'
})

/**
 * This needs no step, as paged builds a complete reply even for zero rows.
 */
const customers: Handler = ({ fields }, world) => paged(customersIn(world, fields), fields)

/**
 * A Map iterates in the order of insertion, so reversing puts the customers added last at the top.
 */
const outsidersOf = ({ outsiders }: World, { userId, keyName }: Fields) =>
  [...outsiders.values()].filter(row => row.ownerId === userId && searched(row, keyName)).reverse()

/** Everybody within 5 km of a GCJ-02 point, roughly. */
const nearby = step(({ userLat, userLng, userId }, world) => {
  const here = storedPoint(userLat, userLng)
  // The distance is measured in degrees, with differences in longitude shrunk by 0.86. One degree
  // of latitude is about 111 km, so 0.045 is about 5 km. A shop 0.03 away both ways gives about
  // 0.040 and is near; 0.04 both ways gives about 0.053 and is not. Rows without a latitude are
  // dropped first.
  const isNear = (row: { user_lat?: unknown; user_lng?: unknown }) =>
    Boolean(row.user_lat) &&
    Math.hypot(Number(row.user_lat) - Number(here.user_lat), (Number(row.user_lng) - Number(here.user_lng)) * 0.86) <
      0.045
  const rows = [
    ...customersIn(world, { userStatus: '1', userAuditStatus: '2' }).map(row => ({ ...row, label: 1 })),
    ...outsidersOf(world, { userId }).map(row => ({ ...row, label: 2 })),
  ].filter(isNear)
  // An empty neighbourhood is answered as a refusal with a text, unlike the visit list, and the
  // rows found are sent whole without paging.
  return rows.length ? okBody({ list: rows, total: rows.length }) : noBody('附近没有客户', -1)
})

const minimum = ['FWS', 'ZDS', 'JXS'].map(dic_code => ({ dic_name: '湖北省', dic_code, dic_value: '1' }))

/** How long a visit must take at least, by province and class; models are searched by a part of their name. */
const dictionary: Extension = async (request, _world, next) => {
  const { dicGroupCode, keyName } = request.fields
  // This group is answered here and never reaches the handler behind next.
  if (dicGroupCode === 'visitTime') return okBody(minimum)
  // Other groups keep their normal reply, and only a search word causes the rows to be filtered
  // and wrapped anew.
  const reply = await next<{ data: { body: { dic_value: string }[] } }>()
  if (!keyName) return reply
  return okBody(reply.data.body.filter(row => isFound(keyName, [row.dic_value])))
}

/**
 * Names and ids are in the same order, so a city has to be added to both texts at the same
 * position.
 */
const cities = { customerCityName: '武汉市,宜昌市', customerCityIds: '420100,420500' }

export default {
  title: '拜访与考勤',
  after: ['network', 'workstation/reports'],
  accounts: () => [
    {
      account: 'oilrep',
      note: '机油业务员',
      record: makeStaff('100404', 'BFYWY-JY', '罗海涛', '13800000013', '罗海涛'),
      accounts: {},
      role: 'BFYWY',
      reply: cities,
    },
    {
      account: 'chief',
      note: '省总',
      record: makeStaff('100302', 'YWJL', '严国华', '13800000014'),
      accounts: {},
      role: 'YWJL',
      menu: 'manager',
      reply: cities,
    },
  ],
  start: addVisitSamples,
  dictionaries: {
    'sfa fwsClass': ['经销商', '二批商', '服务商'],
    'sfa notVlmClass': [
      ['ZDS', '终端商'],
      ['JXS', '经销商'],
    ],
    'sfa jxsvisitGoal': ['库存盘点', '订货计划', '回款', '渠道开发'],
    'sfa fwsvisitGoal': ['库存盘点', '配送服务', '新品推广'],
    'sfa zdsvisitGoal': ['新品推广', '陈列检查', '售后处理', '了解竞品'],
    'sfa visitGoal': ['库存盘点', '新品推广', '终端开发', '回款', '其他'],
    'sfa payedDay': ['现款', '15天', '30天', '60天'],
    'sfa finishedItem': ['完成盘点', '下单补货', '培训店员'],
    'sfa iol': ['30%以下', '30%-60%', '60%以上'],
    'sfa unreason': ['库存充足', '资金紧张', '改卖竞品'],
    'sfa oilratio': ['1人专职', '2人专职', '兼职'],
    'sfa visitGoodsModel': ['5W-30 4L', '5W-40 4L', '0W-20 4L', '10W-40 18L', 'ATF-6 1L'],
  },
  nested: ['sfa vlmVisit/'],
  endpoints: {
    'sfa vlmVisit/queryVisitList': list,
    'sfa vlmVisit/getHasVisiting': step(({ visitorId, visitedUserId, visitType }, world) =>
      okBody(openVisit(world, visitorId, visitedUserId, visitType) ?? null),
    ),
    'sfa vlmVisit/queryVisitInfo': step(({ visitNo, visitType }, world) => {
      const visit = world.fieldVisits.find(each => each.visitNo === visitNo && fits(visitType, each.visitType))
      return okBody(visit ? listRow(world, visit) : null)
    }),
    'sfa vlmVisit/visitSignIn': begin,
    'sfa vlmVisit/addZDVisitInfo': store('visitNo'),
    'sfa vlmVisit/addKHVisitInfo': store('visitNo'),
    'sfa vlmVisit/addJXSJYVisitInfo': store('visitNo'),
    'sfa vlmVisit/addZDJYVisitInfo': store('visitNo'),
    'sfa vlmVisit/addDKHVisit': store('visitId'),
    'sfa vlmVisit/visitSignOut': end,
    'sfa vlmVisit/updateVlmUserAddress': moveStore,
    'sfa vlmVisit/queryVisitCustomerIsRelationJXS': step(({ userId }, { users }) => {
      // The dealer number travels in msg with an empty body. Returned as a bare string, it would
      // be turned into a refusal by step.
      const code = users.get(userId)?.record.userDealerNcNo
      return code ? ok({ code: 0, msg: code, body: null }) : '未关联经销商'
    }),
    'sfa vlmVisit/checkDealerNo': step(({ userDealerNcNo }, { users }) => {
      const dealer = [...users.values()].find(({ record }) => record.userDealerNcNo === userDealerNcNo)
      return dealer ? okBody(dealer.record.userRecordName) : '经销商编码不存在，请核对后再输入'
    }),
    'sfa vlmVisit/queryFWSAndZDSList': customers,
    'sfa vlmVisit/queryJYFWSAndZDSList': customers,
    'sfa vlmVisit/queryVisitZDSList': ({ fields }, world) => paged(outsidersOf(world, fields), fields),
    'sfa vlmVisit/deleteVisitZdInfo': step(({ visitZdId }, { outsiders }) =>
      outsiders.delete(visitZdId) ? ok({ code: 0, msg: '删除成功', body: null }) : '客户不存在',
    ),
    'sfa vlmVisit/queryVisitCustomer5km': nearby,
  },
  extends: { 'sfa vlmVisit/queryDicList': dictionary },
} satisfies Area
