/*
 * Plays the network of providers, shops and employees: who belongs to whom, who waits for approval
 * and who delivers across areas. Its handlers read and change the shared world directly, above all
 * the user records, the `areaLinks` map and the `secondTier` lists, so a change shows in the next
 * list that is asked for. Most edits of a user go through `change`, which finds the user first and
 * turns a silent step into a plain success. An approval starts with audit status '1', which
 * `changeSuperior` sets and `review` uses up.
 */
import { cutPage, no, ok, type Area, type Handler, type Link, type World } from '../practice'
import { addLinks, areaShop, linkedShops, linkOf, secondTierOf } from '../network/links'
import { networkPeople } from '../network/people'
import { found, listBelow, lostShops, networkRow } from '../network/shops'
import { trackedJobs, trackedRefunds } from '../network/tracking'
import { addUser, makeEmployee, nextUserId, usersByPhone, type PracticeUser } from '../users'
import registration from './registration'

/** A change to the master record of whom a field names. */
const change =
  (field: string, step: (user: PracticeUser, fields: Record<string, string>, world: World) => unknown): Handler =>
  ({ fields }, world) => {
    // The endpoints name the user in different fields, such as `userId`, `user_id` or `vlmUserId`,
    // hence the `field` parameter.
    const user = world.users.get(fields[field])
    // A step that returns nothing has succeeded and gets `ok()`; a reply it returns, such as a
    // refusal, is passed on. Nothing is rolled back, so a step has to refuse before it writes.
    return user ? (step(user, fields, world) ?? ok()) : no('用户不存在')
  }

/** The photo that a reason for a refusal is about. */
const refusedPhoto: Record<string, 'userDoor' | 'userLicense'> = {
  门头照片不清晰: 'userDoor',
  营业执照与门店名称不符: 'userLicense',
}

/**
 * Types '3' and '4' switch a user off and on, '1' approves, and whatever else arrives counts as a
 * refusal with a reason.
 */
const review = change('userId', ({ record }, { type, failType, remark }) => {
  // Stands before the audit check, so a user can be switched whatever the audit status is. `void`
  // drops the assigned number, which `change` would otherwise send as the reply.
  if (type === '3' || type === '4') return void (record.userStatus = type === '3' ? -1 : 1)
  // Only a waiting user can be decided on, so a second decision from an outdated page is refused.
  // The status is compared as text, so 1 and '1' both count as waiting.
  if (String(record.userAuditStatus) !== '1') return no('该用户已审核，请刷新后查看')
  if (type === '1') {
    // Approval also wipes the reason and remark of an earlier refusal and passes both photos.
    Object.assign(record, {
      userAuditStatus: '2',
      userAuditType: '',
      userAuditRemark: '',
      isJh: 1,
      userDoorAuditStatus: '1',
      userLicenseAuditStatus: '1',
    })
    return
  }
  Object.assign(record, { userAuditStatus: '-2', userAuditType: failType, userAuditRemark: remark })
  // The reason 门头照片不清晰 gives `userDoor`, so `userDoorAuditStatus` becomes '2' and
  // `userDoorAuditRemark` gets the remark. A reason without an entry, such as 重复注册, leaves the
  // photo fields alone.
  const photo = refusedPhoto[failType]
  if (photo) Object.assign(record, { [`${photo}AuditStatus`]: '2', [`${photo}AuditRemark`]: remark })
})

/** The new superior has to accept the shop first. */
const changeSuperior = change('userId', ({ record }, { pUserId }, { users }) => {
  // An unknown id and a user of another type get the same refusal, and the record is still
  // untouched then.
  if (users.get(pUserId)?.record.userType !== 'FWS') return no('上级服务商不存在')
  // Both fields that hold the superior move together. Status '1' puts the shop back among those
  // that `review` can decide on.
  Object.assign(record, { userPid: pUserId, userRegid: pUserId, userAuditStatus: '1' })
})

/** A provider's own record: as a registration form saves it, but for two names. */
const saveOwnRecord: Handler = (request, world, practice) => {
  const { fields } = request
  const record = world.users.get(fields.userId)?.record
  if (!record) return no('用户不存在')
  // A missing or unreadable value becomes 0, so the record always ends up with a number here.
  record.isMddh = Number(fields.isMddh) || 0
  // The phone comes from the record and overrides the one in the form, so this endpoint hands on
  // the known phone whatever the form says.
  const { userContactPhone = '' } = record
  // The form calls the licence picture `wdBusinessLicenseImgId`, while the registration handler is
  // given `userLicenseImgId`. The new names come after the spread, so they win over fields of the
  // same name.
  const saved = { ...fields, userContactPhone, userLicenseImgId: fields.wdBusinessLicenseImgId }
  return registration.endpoints['battery appUserService/save']({ ...request, fields: saved }, world, practice)
}

/**
 * The licence and the identity card are independent: either can be sent alone, and an empty field
 * leaves the stored picture as it is.
 */
const saveCards = change('user_id', ({ record }, fields, { files }) => {
  const licence = fields.user_license_img_id
  if (licence) {
    // It was sent to this backend, but everybody reads it from the order server.
    const photo = files.get(`battery ${licence}`)
    // Refuses before the record is touched, so it can't point at a picture that was never
    // uploaded.
    if (!photo) return no('图片不存在')
    // Files are keyed by server name and id, so the same picture needs a second entry under
    // `order`.
    files.set(`order ${licence}`, photo)
    // A new licence drops the verdict on the old one: its status goes back to '0'.
    Object.assign(record, { userLicenseImgId: licence, userLicenseAuditStatus: '0' })
  }
  if (fields.user_identity_card_img) record.userIdentityCardImg = fields.user_identity_card_img
})

const findShop: Handler = ({ fields: { pUserId, phone } }, world) => {
  // One phone can belong to several users, so the first shop among them is taken, not simply the
  // first user.
  const shop = usersByPhone(world, phone).find(({ record }) => record.userType === 'ZDS')
  // Finding no shop is a success without data, not a refusal. An existing link goes along with the
  // shop.
  return ok(shop && areaShop(shop, linkOf(world, pUserId, shop.record.userId)))
}

/**
 * With an `id` this edits the brands of a link, without one it adds a link.
 */
const saveLink: Handler = ({ fields: { id, pUserId, userId, multiAreaBrand } }, world) => {
  const { areaLinks, users } = world
  const link = linkOf(world, pUserId, userId)
  if (id) {
    // The link is looked up by its two ends, and the sent id has to match it. An id that belongs
    // to another pair is refused.
    if (link?.id !== id) return no('配送关系不存在')
    link.multiAreaBrand = multiAreaBrand
    return ok()
  }
  if (!users.has(userId)) return no('终端商不存在')
  // Keeps one link to a pair of provider and shop, which `linkOf` depends on as it looks links up
  // by that pair.
  if (link) return no('当前终端商已添加')
  // One above the highest id, but at least 3201: an empty map gives 3201, and ids 3201 and 3207
  // give 3208. The keys must be numeric texts, as one that is not would turn the result into NaN.
  const newId = String(Math.max(3200, ...[...areaLinks.keys()].map(Number)) + 1)
  const auth = { auth_audit_status: -1, warranty_auth_id: '' } as const
  areaLinks.set(newId, { id: newId, pUserId, userId, multiAreaBrand, ...auth })
  return ok()
}

const deleteLink: Handler = ({ fields }, { areaLinks }) => {
  // Has to come before the deletion, as the status is gone with the link. An unknown id passes
  // here and is refused by the next line.
  if (areaLinks.get(fields.id)?.auth_audit_status === 1) return no('该终端已是锂电特约终端，无法删除')
  // `delete` tells whether there was an entry, so no separate look-up is needed.
  return areaLinks.delete(fields.id) ? ok() : no('配送关系不存在')
}

/**
 * Finding and adding share this test, so a provider that can be found also passes it when added.
 */
const isSecondTier = ({ record }: PracticeUser) => record.userType === 'FWS' && record.userClass === '二批商'

const findSecondTier: Handler = ({ fields }, { users }) => {
  const key = fields.key.trim()
  // The key must equal the whole record number or phone; a part of it finds nothing.
  const provider = [...users.values()].find(
    user => isSecondTier(user) && [user.record.userRecordNo, user.record.userContactPhone].includes(key),
  )
  return ok(provider && networkRow(provider))
}

const addSecondTier: Handler = ({ fields: { userId, userId1 } }, world) => {
  // A provider without second-tier partners has no entry yet, so an empty list takes its place.
  const known = world.secondTier.get(userId) ?? []
  const provider = world.users.get(userId1)
  if (!provider || !isSecondTier(provider)) return no('服务商不存在')
  if (known.includes(userId1)) return no('该服务商已添加')
  world.secondTier.set(userId, [...known, userId1])
  return ok()
}

/** The cities in a manager's charge; its record has no name of its own. */
const citiesOf: Handler = ({ fields }, { users }) => {
  const managers = [...users.values()].filter(({ role }) => role === 'YWJL')
  const manager = managers.find(({ record }) => record.userRecordName === fields.managerInfo)
  // Ids and names are two comma-separated texts that belong together by position: the second name
  // goes with the second id, so both must keep the same order.
  const { customerCityIds = '', customerCityName = '' } = manager?.reply ?? {}
  const names = customerCityName.split(',')
  const rows = customerCityIds.split(',').map((area_id, at) => ({ area_id, area_name: names[at] }))
  // Splitting an empty text still gives one empty piece, so a manager without cities would get one
  // blank row but for this check.
  return ok(cutPage(customerCityIds ? rows : [], fields))
}

const newEmployee = change('vlmUserId', (employer, { userName, userPhone, userStatus }, world) => {
  // The phone must be free among all users, not just among this employer's people.
  if (usersByPhone(world, userPhone).length) return no('手机号已存在')
  addUser(world, makeEmployee(employer, nextUserId(world), userName, userPhone, Number(userStatus)))
})

/**
 * Covers links that need only an address. Those that hand data to the page are written out in full
 * below.
 */
const page = (text: string, path: string, as = 'provider'): Link => ({ text, as, page: path })

const areaBrands = { multiAreaBrand: 'Karsto锂电,Karsto启停,Orvel' }

export default {
  title: '终端商与服务商网络',
  accounts: networkPeople,
  dictionaries: {
    'battery FWS_ADD_ZDSLIST': ['青海省,西藏自治区'],
    'battery REVIEW_FAIL_TYPE': ['门头照片不清晰', '营业执照与门店名称不符', '门店地址不准确', '重复注册', '其他'],
  },
  // Links come first, then the default for `isMddh`. `??=` fills it only where it is missing, so a
  // value set earlier stays.
  start(world: World) {
    addLinks(world)
    // Whether the maker's public shop finder shows somebody.
    for (const { record } of world.users.values()) record.isMddh ??= 0
  },
  endpoints: {
    'battery appUserService/queryZdsListByApp': ({ fields }, world) => ok(listBelow(world, 'ZDS', fields)),
    'battery appUserService/queryFxsListByApp': ({ fields }, world) => ok(listBelow(world, 'FWS', fields)),
    'battery appUserService/queryDjhZdsListByApp': (_request, world) => ok(lostShops(world)),

    'battery appUserService/review': review,
    'battery appUserService/updateFWSuser': saveOwnRecord,
    'battery appUserService/updatepUserId': changeSuperior,
    'battery appUserService/saveSgin': change('user_id', ({ record }, fields) => {
      record.isSign = fields.audit_status
    }),
    'battery appUserService/updateUserCardImg': saveCards,
    'battery appUserService/saveYG': newEmployee,
    'battery baseRecordWebController/queryCustomerCityList': citiesOf,

    'battery multiAreaService/queryMultiAreaZds': ({ fields }, world) => ok(linkedShops(world, fields.pUserId, fields)),
    'battery multiAreaService/queryBaseUserInfoByPhone': findShop,
    'battery multiAreaService/saveMultiArea': saveLink,
    'battery multiAreaService/delectMultiArea': deleteLink,
    'battery appOrderService/queryEPfwsList': ({ fields }, world) =>
      ok(secondTierOf(world, fields.userId).filter(found(fields.key)).map(networkRow)),
    'battery appOrderService/queryEPfws': findSecondTier,
    'battery appOrderService/addEPfws': addSecondTier,

    'battery dealerService/queryYwjlTraderOrderList': ({ fields }, world) =>
      ok(cutPage(trackedJobs(world, fields), fields)),
    'battery dealerService/queryYwjlTraderOrderRefundList': ({ fields }, world) => ok(trackedRefunds(world, fields)),
  },
  links: [
    page('终端商', '/pages/zdsList/index'),
    page('终端商列表', '/pages/zdsList/zdsList?zdsgl=1'),
    page('终端商列表（600 家）', '/pages/zdsList/zdsList?zdsgl=1', 'largeProvider'),
    page('代客下单', '/pages/zdsList/zdsList?dkxd=1'),
    page('代客下单：促销活动', '/pages/zdsList/zdsList?dkxd=1&id=7101&act=2'),
    page('代客下单：以旧换新', '/pages/zdsList/zdsList?dkxd=1&id=7102&act=5'),
    page('代客下单：驻车空调', '/pages/zdsList/zdsList?zckt=1&dkxd=1'),
    page('选择终端商', '/pages/zdsList/zdsList?type=qualityBattery'),
    page('终端商审核', '/jsIndex/pages/zdsList/zdsSH?userId=100211'),
    page('基本信息', '/jsIndex/pages/zdsList/zdsSH?onlysee=true&fwsbj=true'),
    page('客户详情', '/cloud/pages/zdsList/zdsDet?status=2&userId=100214'),
    page('分销商', '/partner/pages/fxsList/fxsList'),
    { text: '分销商详情', as: 'provider', page: '/partner/pages/fxsList/fxsDet', handOver: { detuserId: '100104' } },
    { text: '添加跨区域配送终端', as: 'provider', page: '/home/pages/add-zds', handOver: areaBrands },
    {
      text: '跨区域配送终端',
      as: 'provider',
      page: '/home/pages/zds-detail?userId=100233&status=2',
      handOver: areaBrands,
    },
    page('新增服务商', '/home/pages/addfws?tjfws=true', 'manager'),
    page('修改服务商', '/home/pages/addfws?nopass=true&baseUserInfo=100101&ywjlbj=true&userAreaId=420103', 'manager'),
    page('服务商名下新增', '/home/pages/addfws?pId=100101'),
    page('设置上级服务商', '/home/pages/set-superior-FWS', 'lostShop'),
    page('配送跟踪', '/home/pages/distribution', 'manager'),
    page('售后单', '/home/pages/afterSaleOrder', 'manager'),
    {
      text: '售后单的网页',
      as: 'manager',
      page: '/home/pages/webView',
      handOver: { weburl: '{origin}/order/app/delivery/delivery.c.sh.jxs.detail.jsp?dId=700101' },
    },
  ],
} satisfies Area
