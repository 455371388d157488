/*
 * Lets a shop sign the certified shops' agreement for itself: start fills world.unsignedShops,
 * login flags the shops still in it, and sign takes a shop out.
 */
import { no, ok, type Area, type Extension } from '../../practice'
import { userByAccount } from '../../users'

declare module '../../practice' {
  interface World {
    /** The shops that have yet to sign this year's agreement for certified shops. */
    unsignedShops: Set<string>
  }
}

/** A shop signs for itself; a provider's application for a shop goes on. */
const sign: Extension = ({ fields }, { users, unsignedShops, warrantyAuths }, next) => {
  const { operationUserId, userId, pUserId, yearSignCount } = fields
  // Without a provider, or when someone else operates, the request passes on to the next handler.
  if (!pUserId || operationUserId !== userId) return next()
  const shop = users.get(userId)?.record
  if (!shop || String(shop.userPid) !== pUserId) return no('签约服务商不正确')
  // The negated comparison also refuses text that is no number, since NaN >= 120 is false; exactly
  // 120 passes.
  if (!(Number(yearSignCount) >= 120)) return no('签约量不可小于120')
  const application = [...warrantyAuths.values()].find(one => one.userId === userId && !one.pUserId)
  if (application) application.yearSignCount = yearSignCount
  unsignedShops.delete(userId)
  return ok()
}

export default {
  title: '认证店协议',
  after: ['certification', 'network'],
  start(world) {
    // A set that already exists is kept, so earlier signatures survive another start.
    world.unsignedShops ??= new Set(['shop', 'remindedShop'].map(name => userByAccount(world, name)!.record.userId))
  },
  login: ({ record }, { unsignedShops }) => (unsignedShops.has(record.userId) ? { lbxq: 1 } : undefined),
  extends: { 'battery appUserService/saveVlmUserWarrantyAuth': sign },
  links: [{ text: '认证店协议', as: 'shop', page: '/sfa/pages/myCenter/rzd-agreement' }],
} satisfies Area
