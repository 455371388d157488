import type { World } from '../practice'
import { userByAccount, type PracticeUser } from '../users'
import { found, networkRow } from './shops'

/** A shop to which a provider delivers outside its own area. */
interface AreaLink {
  id: string
  pUserId: string
  userId: string
  multiAreaBrand: string
  /** Of the application for selling lithium batteries: none, under review, passed, refused. */
  auth_audit_status: -1 | 0 | 1 | 2 | 3
  warranty_auth_id: string
}

declare module '../practice' {
  interface World {
    areaLinks: Map<string, AreaLink>
    /** The second-tier providers that a dealer orders for, by the dealer's id. */
    secondTier: Map<string, string[]>
  }
}

export function addLinks(world: World) {
  const pUserId = userByAccount(world, 'provider')!.record.userId
  const links: [userId: string, brands: string, state: AreaLink['auth_audit_status']][] = [
    ['100231', 'Karsto启停', -1],
    ['100232', 'Karsto锂电,Karsto启停', 0],
    ['100233', 'Karsto锂电,Karsto启停,Orvel', 1],
    // The provider has given Brenlo up since.
    ['100234', 'Karsto锂电,Brenlo', 2],
  ]
  world.areaLinks ??= new Map(
    links.map(([userId, multiAreaBrand, auth_audit_status], at) => {
      const id = String(3201 + at)
      return [id, { id, pUserId, userId, multiAreaBrand, auth_audit_status, warranty_auth_id: `4${id}` }]
    }),
  )
  world.secondTier ??= new Map([[pUserId, ['100104', '100121']]])
}

export const linkOf = ({ areaLinks }: World, pUserId: string, userId: string) =>
  [...areaLinks.values()].find(link => link.pUserId === pUserId && link.userId === userId)

/** A shop as the cross-area service gives it; one without a link has no `id`. */
export const areaShop = (shop: PracticeUser, link?: AreaLink) => ({ ...networkRow(shop), ...link })

export const linkedShops = (world: World, pUserId: string, { userId = '', searchKey = '' }) =>
  [...world.areaLinks.values()].flatMap(link => {
    const shop = world.users.get(link.userId)
    const wanted = link.pUserId === pUserId && (!userId || link.userId === userId)
    return shop && wanted && found(searchKey)(shop) ? areaShop(shop, link) : []
  })

export const secondTierOf = ({ users, secondTier }: World, userId: string) =>
  (secondTier.get(userId) ?? []).flatMap(id => users.get(id) ?? [])
