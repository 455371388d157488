/*
 * Keeps the recycling users' own data: the enterprise record, its review, the drivers, passwords,
 * mobile numbers, photos and messages. Most handlers are wrapped in signedIn, which supplies the
 * caller's user id and unit, and these are compared with the ids in the request before something
 * is changed. A submitted record sets the account's status to '1', and the review page then admits
 * or rejects the account. Records, accounts, drivers and tokens are linked by id in the shared
 * world, so a change to one often has to be repeated in another.
 */
import { isMobile } from '@/common/values/pasted'
import { nextId } from '../../oldBatteries/fields'
import { allTransfers, isTransferIn } from '../../oldBatteries/transfers'
import { sampleDrivers } from '../../oldBatteries/transferSamples'
import { makeRecyclingUser, signedIn } from '../../oldBatteries/units'
import { cutPage, hoursAgo, no, ok, type Area, type Handler } from '../../practice'
import { accountOf, admit, enterpriseOf, gapIn, reject, underReview } from '../../recyclers/enterprises'
import { accountsByMobile, identitiesOf, passwordFits, setPassword, sharedMobile } from '../../recyclers/logins'
import { areaFields } from '../../samples'
import { addRecyclingUser, codeFits, idsOf, nextUserId, usersByPhone } from '../../users'
import { escapeHtml, htmlPage } from '../../webPage'

/**
 * The stored record holds an area id; the province, city and district names are worked out from it
 * for each reply.
 */
const readRecord = signedIn(({ recordId }, world) => {
  const record = enterpriseOf(world, recordId)
  if (!record) return no('档案不存在')
  const { provinceName, cityName, districtName } = areaFields(Number(record.recordAreaId))
  return ok({ ...record, provinceName, cityName, districtName })
})

/** An account has one record, whether the request names it or not. Whatever is no draft goes to the review. */
const saveRecord = signedIn(({ isDraft, ...fields }, world, { userId }) => {
  const account = accountOf(world, userId)
  if (!account) return no('账号不存在')
  // An account that has no company yet gets the id derived from its user id, so a first draft and
  // the later submission land on the same record.
  const recordId = account.userCompanyId || idsOf(userId).company
  if (fields.recordId && fields.recordId !== recordId) return no('无权修改该档案')
  // Later parts win: the request overrides stored fields, fields it omits are kept, and recordId
  // comes last so that it is always the account's own.
  const record: Record<string, string> = { ...enterpriseOf(world, recordId), ...fields, recordId }
  // This comes before the gap check, which therefore sees '0' as the photo of a company that
  // states it has no qualification.
  if (record.recordSignType === '无资质') record.recordSignPhoto = '0'
  // A draft may be incomplete, so its gaps are not looked for.
  const gap = isDraft !== '1' && gapIn(record)
  if (gap) return no(gap)
  world.enterprises.set(recordId, record)
  // Both ids point to the one record. A draft links the account too but leaves its status as it
  // was.
  account.userCompanyId = account.userRecordId = recordId
  if (isDraft !== '1') account.userStatus = '1'
  return ok({ recordId })
})

/** The reviewer's desk: decides on the account that the address names, and lists those that still wait. */
const review: Handler = ({ query }, world) => {
  // A verdict other than admit, or none, turns the page into the rejection desk.
  const admits = query.verdict === 'admit'
  const verdict = admits ? '审核通过' : '审核驳回'
  // Names and mobile numbers are typed in by users, so they are escaped before they enter the
  // page.
  const nameOf = (id: string) => escapeHtml(enterpriseOf(world, id)?.recordName)
  // The account is sought among those still waiting. Following an old link to an account that was
  // already decided therefore changes nothing and shows the list.
  const chosen = underReview(world).find(({ userId }) => userId === query.userId)
  if (chosen && admits) admit(world, chosen)
  else if (chosen) reject(world, chosen, '营业执照编码与照片不一致')
  const told = chosen ? `<section>${nameOf(chosen.userCompanyId)} 已${verdict}</section>` : ''
  // The list is read again after the decision, so it reflects the new status of the chosen
  // account.
  const waiting = underReview(world).map(
    ({
      userId,
      userCompanyId,
      userMobile,
    }) => `<section><h2>${nameOf(userCompanyId)}</h2><p>${escapeHtml(userMobile)}</p>
<a class="button" href="/practice/recordReview?verdict=${admits ? 'admit' : 'reject'}&userId=${userId}">${verdict}</a></section>`,
  )
  return htmlPage(
    `企业信息${verdict}`,
    `<main><h1>企业信息${verdict}</h1>${told}${waiting.join('') || '<section>没有待审核的企业信息</section>'}
<a href="/practice">返回练习后台</a></main>`,
  )
}

/**
 * Type '1' adds a driver and type '2' edits one. Both work on the caller's own unit, and both keep
 * the driver's row and the driver's recycling account in step.
 */
const saveDriver = signedIn((fields, world, { unit }) => {
  const { type, carRecordId, carDriverName, carDriverMobile, carDept, carNo, carImgId } = fields
  if (!unit || carRecordId !== unit.id) return no('无权维护该单位的司机')
  const own = world.drivers.filter(driver => driver.carRecordId === unit.id)
  const stored = type === '2' ? own.find(({ carId }) => carId === fields.carId) : undefined
  // With a type other than '1' or '2' nothing is looked up, so the request ends here as an unknown
  // driver.
  if (type !== '1' && !stored) return no('司机不存在')
  if (!carDriverName || !carDept || !carNo || !isMobile(carDriverMobile)) return no('司机信息不完整')
  // An edited driver is left out of the comparison, so saving with an unchanged number passes. For
  // a new one stored is undefined and each driver of the unit is compared. Drivers of other units
  // do not count.
  if (own.some(driver => driver !== stored && driver.carDriverMobile === carDriverMobile))
    return no('该手机号的司机已存在')

  const about = { carRecordId, carDriverName, carDriverMobile, carDept, carNo, carImgId }
  if (stored) {
    Object.assign(stored, about)
    // The account carries its own copy of name and number. If it no longer exists, the values go
    // into a throwaway object and the edit still succeeds.
    Object.assign(accountOf(world, stored.carUserId) ?? {}, {
      userTrueName: carDriverName,
      userMobile: carDriverMobile,
    })
    return ok()
  }
  // Past transfers keep the ids of deleted drivers.
  const known = [...world.drivers, ...allTransfers(world).flatMap(({ driver }) => driver ?? [])].map(it => it.carId)
  const carUserId = nextUserId(world)
  // The driver's account is built from the unit's data, with the platform, contact and mobile
  // number replaced by the driver's.
  const person = { ...unit, platform: 'SCZX_SJ', contact: carDriverName, mobile: carDriverMobile }
  addRecyclingUser(world, makeRecyclingUser(carUserId, person))
  world.drivers.push({ ...about, carId: nextId(known, 970001), carUserId })
  return ok()
})

const deleteDriver = signedIn(({ recordId, driverUserId, carId }, world, { unit }) => {
  const driver = world.drivers.find(it => it.carId === carId && it.carRecordId === recordId)
  // The driver, the account named in the request and the caller's unit must all agree; a mismatch
  // gets the same answer as a missing driver.
  if (!driver || driver.carUserId !== driverUserId || recordId !== unit?.id) return no('司机不存在')
  // A driver on a transfer that waits for shipping or is on its way stays, while finished
  // transfers do not prevent the deletion.
  if (allTransfers(world).some(it => it.driver?.carId === carId && isTransferIn(it, 'toShip', 'inTransit')))
    return no('该司机有未完成的转运单，不能删除')
  world.drivers = world.drivers.filter(other => other !== driver)
  // The token is found through the account, so it has to go before the account is deleted in the
  // next step.
  world.tokens.delete(accountOf(world, driverUserId)?.token ?? '')
  world.recyclingUsers.delete(driverUserId)
  return ok()
})

const updatePassword = signedIn(({ oldPassword, newPassword }, world, { userId }) => {
  if (!passwordFits(world, userId, oldPassword)) return no('旧密码错误')
  // The old password is checked by user id, but the new one is set under the account's mobile
  // number.
  setPassword(world, accountOf(world, userId)?.userMobile ?? '', newPassword)
  return ok()
})

/** Users of the main log-in without a recycling account send no token. */
const updateMobile: Handler = ({ fields: { userId, newMobile, mobileVerifyCode }, userId: caller }, world) => {
  // Either one may be missing, and the number is written to whichever exists. Having neither is
  // refused.
  const [user, account] = [world.users.get(userId), accountOf(world, userId)]
  if ((!user && !account) || (caller && caller !== userId)) return no('用户不存在')
  if (!codeFits(world, newMobile, mobileVerifyCode)) return no('验证码错误')
  // The number must be free among the main users and the recycling accounts alike.
  if (usersByPhone(world, newMobile).length || accountsByMobile(world, newMobile).length) return no('该手机号已被使用')
  if (user) user.record.userContactPhone = newMobile
  // The user name follows the mobile number, so both fields change together.
  if (account) account.userMobile = account.username = newMobile
  // Driver rows hold a copy of the number, which saveDriver compares to find duplicates.
  for (const driver of world.drivers) if (driver.carUserId === userId) driver.carDriverMobile = newMobile
  return ok()
}

const updatePhoto = signedIn(({ userImgId }, world, { userId }) => {
  if (!world.files.has(`battery ${userImgId}`)) return no('图片不存在')
  // A manager's own user record serves as its recycling account.
  const account = accountOf(world, userId) ?? (world.users.get(userId)!.user ??= {})
  // Where the main user had no such object, the one just created is attached to that user, so the
  // photo id is kept.
  Object.assign(account, { userImgId })
  return ok()
})

/** Only managers have any: the reviews of the companies in their cities, two a day. */
const messages = signedIn((fields, world) => {
  // Callers on another platform get an empty list with a total of 0.
  const units = fields.platform === 'YWJL' ? [...world.recyclingUnits.values()] : []
  const all = units.flatMap(({ name }) => [
    { umMessageTitle: '企业信息审核通过', umMessageContent: `${name}的企业信息已审核通过。` },
    {
      umMessageTitle: '企业信息审核未通过',
      umMessageContent: `${name}的企业信息未通过审核。<br/>原因：营业执照照片不清晰`,
    },
  ])
  // Positions count over the whole list, before paging. The first three messages have read status
  // 2 and the rest 1; the first is 12 hours old, the second 24, the fourth 48.
  const rows = all.map((message, at) => ({
    ...message,
    umReadStatus: at < 3 ? 2 : 1,
    umAddTime: hoursAgo(12 * (at + 1)),
  }))
  return ok(cutPage(rows, fields), { total: rows.length })
})

const mine = '/recycle/pages/myCenter'
const register = '/recycle/pages/register'

export default {
  title: '回收账号与授权回收商',
  after: ['oldBatteries', 'transfers/transfers', 'recyclers/login'],
  start(world) {
    // Records already in the world are kept when the area starts again.
    world.enterprises ??= new Map()
  },
  endpoints: {
    'battery BaseRecordInfoService/queryBaseRecordList': readRecord,
    'battery BaseRecordInfoService/updateBaseRecordList': saveRecord,
    'battery loginService/register': saveRecord,
    'battery orderAppService/addDriver': saveDriver,
    'battery baseRecordWebController/deleteTransportUser': deleteDriver,
    'battery loginService/updateMobile': signedIn(({ oldPassword }, world, { userId }) =>
      passwordFits(world, userId, oldPassword) ? ok() : no('密码错误'),
    ),
    'battery loginService/updatePassword': updatePassword,
    'battery appUserService/updateMobile': updateMobile,
    'battery baseWeb/updateUseruserImgId': updatePhoto,
    'battery log/messageList': messages,
    'practice recordReview': review,
  },
  extends: {
    // Nobody is linked to a factory: all of them count as nearby.
    'battery BaseRecordInfoService/queryNearByRecordList': (request, _world, next) =>
      request.fields.operationType === '1' && request.fields.sysPlatformStrList === 'HSGC'
        ? next({ ...request, fields: { ...request.fields, operationType: '' } })
        : next(),
  },
  links: world => [
    { text: '我的：收储中心', as: 'centre', page: `${mine}/myCenter` },
    {
      text: '我的：回收网点，可切换身份',
      as: 'identities',
      page: `${mine}/myCenter`,
      handOver: { longinUserList: identitiesOf(world, sharedMobile) },
    },
    { text: '我的：授权回收商', as: 'recycler', page: `${mine}/myCenter` },
    { text: '我的：经销商', as: 'dealer', page: `${mine}/myCenter` },
    { text: '企业信息：首次填写', as: 'newParty', page: `${register}/regtext?type=-4` },
    { text: '企业信息：被驳回', as: 'rejectedParty', page: `${register}/regtext?type=-2` },
    { text: '企业信息：修改', as: 'centre', page: `${register}/regtext?myCenter=1` },
    { text: '企业信息：简表', as: 'outlet', page: `${mine}/changeText` },
    { text: '企业信息已提交', as: 'waitingParty', page: `${register}/subvue` },
    { text: '企业信息审核通过', href: '/practice/recordReview?verdict=admit' },
    { text: '企业信息审核驳回', href: '/practice/recordReview?verdict=reject' },
    { text: '运输司机', as: 'centre', page: `${mine}/ransportDriver` },
    { text: '添加运输司机', as: 'centre', page: `${mine}/addDriver` },
    { text: '修改运输司机', as: 'centre', page: `${mine}/addDriver?carId=${sampleDrivers()[1].carId}` },
    { text: '修改手机号码：身份验证', as: 'outlet', page: `${mine}/changePhone` },
    { text: '绑定新手机号', as: 'shop', page: `${mine}/cPnetx` },
    { text: '修改登录密码', as: 'outlet', page: `${mine}/changePw` },
    { text: '附近回收工厂', as: 'centre', page: `${mine}/recyclingPlant` },
    { text: '关联收储中心', as: 'outlet', page: `${mine}/storageCenter` },
    { text: '回收消息', as: 'manager', page: `${mine}/mynews` },
    { text: '回收登录接口测试', as: 'outlet', page: '/recycle/pages/test/httpRequest' },
  ],
} satisfies Area
