/*
 * Keeps the applications of shops that want to be certified, either for the joint warranty or, for
 * lithium, with one provider. An application holds the signed count, the photos and the reason for
 * a refusal, while its state stays on the shop's record or on the link between shop and provider.
 * The query endpoints therefore join the two, and `save` has to write both. `addApplications`
 * first builds applications that fit the states already present.
 */
import { no, ok, type Area, type Handler, type Link, type World } from '../../practice'
import { linkOf } from '../../network/links'

/** How far an application is stands with the shop's master record; of one for lithium, with its link to a provider. */
interface Application {
  /**
   * The key in `warrantyAuths`. Sample ids start with 5 before the user id or come from the link;
   * new ones start with 6.
   */
  warrantyAuthId: string
  userId: string
  /** For lithium: the provider that it is meant for. */
  pUserId?: string
  warrantyAuthTypeName?: string
  yearSignCount: string
  /**
   * Both photos are file ids, looked up in `world.files` with 'order ' in front.
   */
  authProtocolImgId1: string
  authProtocolImgId2: string
  authAuditRemark?: string
}

declare module '../../practice' {
  interface World {
    /** Applications of shops that want to be certified, by their id. */
    warrantyAuths: Map<string, Application>
  }
}

const reason = '合同照片模糊，甲方盖章处看不清，请在光线充足处重新拍摄两页合同，并确认门店名称与营业执照一致'
const photos = { authProtocolImgId1: '9003', authProtocolImgId2: '9002' }

/**
 * `pUserId` must match exactly, so leaving it out finds only the joint warranty application and
 * not one for lithium.
 */
const applicationOf = ({ warrantyAuths }: World, userId: string, pUserId?: string) =>
  [...warrantyAuths.values()].find(one => one.userId === userId && one.pUserId === pUserId)

/** The applications behind the states that the shops and links begin with. */
function addApplications(world: World) {
  const joint = [...world.users.values()].flatMap<Application>(({ record }) => {
    const { userId, userType, authAuditStatus } = record
    // Only shops that have applied get an entry; a negative state means none yet.
    if (userType !== 'ZDS' || Number(authAuditStatus) < 0) return []
    // The signed count runs from 120 to 360 in steps of 40. User 100232 leaves 6 when divided by
    // 7, so 120 + 6 * 40 = 360.
    return {
      warrantyAuthId: `5${userId}`,
      userId,
      warrantyAuthTypeName: '2025年联保认证店',
      yearSignCount: String(120 + (Number(userId) % 7) * 40),
      ...photos,
      authAuditRemark: Number(authAuditStatus) === 2 ? reason : '',
    }
  })
  // Unlike above, a link in state -1 gets an entry too, but with empty photos.
  const lithium = [...world.areaLinks.values()].map<Application>(link => ({
    warrantyAuthId: link.warranty_auth_id,
    userId: link.userId,
    pUserId: link.pUserId,
    yearSignCount: '12',
    ...(link.auth_audit_status === -1 ? { authProtocolImgId1: '', authProtocolImgId2: '' } : photos),
    authAuditRemark: link.auth_audit_status === 2 ? reason : '',
  }))
  // A world that already has applications keeps them.
  world.warrantyAuths ??= new Map([...joint, ...lithium].map(one => [one.warrantyAuthId, one]))
}

/**
 * 0 and 1 block a new application; other states, such as -1, 2 and 3, allow one.
 */
const isOpen = (state: unknown) => ![0, 1].includes(Number(state))

const save: Handler = ({ fields }, world) => {
  const { userId, operationUserId, yearSignCount, warrantyAuthId, protocolImgId1, protocolImgId2 } = fields
  const isLithium = fields.warrantyAuthType === '3'
  // For lithium the user who operates the form is the provider, and a link to the shop must
  // already exist.
  const pUserId = isLithium ? operationUserId : undefined
  const shop = world.users.get(userId)?.record
  const link = pUserId && linkOf(world, pUserId, userId)
  if (!shop || (isLithium && !link)) return no('终端商不存在')
  if (!isOpen(link ? link.auth_audit_status : shop.authAuditStatus)) return no('该终端商已提交申请，请勿重复提交')
  // Written as a negated comparison so that text which is no number is refused as well. The
  // minimum is 3 for lithium and 120 otherwise.
  if (!(Number(yearSignCount) >= (isLithium ? 3 : 120))) return no('年签约量不正确')
  if (![protocolImgId1, protocolImgId2].every(id => world.files.has(`order ${id}`))) return no('协议照片不存在')

  const known = applicationOf(world, userId, pUserId)
  // An id that was sent must be that of the known application. Without one, the known application
  // is still reused, so a shop does not collect several for the same purpose.
  if (warrantyAuthId && known?.warrantyAuthId !== warrantyAuthId) return no('申请记录不存在')
  // With 41 entries the new id is 600041. Entries are not removed here, so the size does not come
  // round to a used number.
  const id = known?.warrantyAuthId ?? `6${String(world.warrantyAuths.size).padStart(5, '0')}`
  // Old values come first and are overwritten, which keeps the type name but clears the reason of
  // an earlier refusal.
  world.warrantyAuths.set(id, {
    ...known,
    warrantyAuthId: id,
    userId,
    pUserId,
    yearSignCount,
    authProtocolImgId1: protocolImgId1,
    authProtocolImgId2: protocolImgId2,
    authAuditRemark: '',
  })
  // State 0 closes the form: a second `save` now fails at `isOpen`.
  if (link) Object.assign(link, { auth_audit_status: 0, warranty_auth_id: id })
  else shop.authAuditStatus = 0
  return ok()
}

const form = (text: string, userId: string, authAuditStatus: number): Link => ({
  text: `全国联保认证店：${text}`,
  as: 'several',
  page: `/batteryPicture/pages/zdsPicture/writeAuth?authAuditStatus=${authAuditStatus}&userId=${userId}`,
})

/**
 * `query` begins with the user id and may carry further parameters, as the last link does.
 */
const lithiumForm = (text: string, query: string): Link => ({
  text: `锂电特约终端：${text}`,
  as: 'provider',
  page: `/batteryPicture/pages/zdsPicture/writeAuth-LD?userId=${query}`,
})

export default {
  title: '认证店',
  after: ['network'],
  start: addApplications,
  endpoints: {
    'battery appUserService/queryUserWarrantyAuthInfo': ({ fields: { userId } }, world) => {
      const known = applicationOf(world, userId)
      // Without an application the answer is a success without data. The state is read fresh from
      // the shop's record, as the application has none.
      return ok(known && { ...known, authAuditStatus: world.users.get(userId)!.record.authAuditStatus })
    },
    'battery multiAreaService/queryUserWarrantyAuthInfo': ({ fields: { userId, pUserId } }, world) => {
      const known = applicationOf(world, userId, pUserId)
      // A missing link is reported as -1, the same as not having applied.
      return ok(known && { ...known, authAuditStatus: linkOf(world, pUserId, userId)?.auth_audit_status ?? -1 })
    },
    'battery appUserService/saveVlmUserWarrantyAuth': save,
  },
  links: [
    form('未申请', '100231', -1),
    form('审核中', '100232', 0),
    form('审核未通过', '100234', 2),
    form('重新申请', '100235', 3),
    lithiumForm('未申请', '100231'),
    lithiumForm('审核中', '100232'),
    lithiumForm('审核通过', '100233'),
    lithiumForm('审核未通过', '100234&warrantyAuthId=43204'),
  ],
} satisfies Area
