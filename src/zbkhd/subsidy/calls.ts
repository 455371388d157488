import { requests } from '@/common/requests/backend'
import { dataOf, listIn, pageOf, rowsOf } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import { ownCompanyId, ownUserId } from '@/common/session/recyclingAccount'
import type {
  CityFigures,
  CityProvider,
  ManagerFigures,
  ProviderFigures,
  ProviderOrder,
  ShopFigures,
  SubsidyOrder,
  Trail,
} from './subsidy'

const shop = () => ({ userId: neededUserId() })
const provider = () => ({ recordId: ownCompanyId() })

// Whoever has no part in the campaign yet gets no figures: they all read 0.

export const readShopFigures = async (): Promise<ShopFigures> =>
  dataOf(await requests.recycling<ShopFigures>('outOrderAppController/queryZDSWarrantyAct', shop())) ?? {}

/** @param outStatus empty for all */
export const readShopOrders = async (outStatus: string, page: number, limit: number) =>
  pageOf(
    await requests.recycling<SubsidyOrder[]>('outOrderAppController/queryZDSWarrantyActList', {
      ...shop(),
      page,
      limit,
      outStatus,
    }),
  )

export const readProviderFigures = async (): Promise<ProviderFigures> =>
  dataOf(await requests.recycling<ProviderFigures>('outOrderAppController/queryFWSWarrantyAct', provider())) ?? {}

export const readProviderOrders = async (page: number, limit: number) =>
  pageOf(
    await requests.recycling<ProviderOrder[]>('outOrderAppController/queryFWSWarrantyActList', {
      ...provider(),
      page,
      limit,
    }),
  )

/** All cities of the manager together, and each of them. */
export async function readManagerFigures() {
  const reply = await requests.recycling<{ YWLJMap?: ManagerFigures; YWLJList?: CityFigures[] }>(
    'outOrderAppController/queryYWLJWarrantyAct',
    { managerId: ownUserId() },
  )
  const { YWLJMap, YWLJList } = dataOf(reply) ?? {}
  return { total: YWLJMap || {}, cities: listIn(YWLJList) }
}

export const readCityProviders = async (cityId: string) =>
  rowsOf(await requests.recycling<CityProvider[]>('outOrderAppController/queryYWLJWarrantyActFWS', { cityId }))

export async function readTrail(orderId: string) {
  const reply = await requests.recycling<Trail>('outOrderAppController/queryJLMap', { orderId })
  const { yrkMap, yckMap, ckzMap } = dataOf(reply) ?? {}
  const trail = { takenIn: yrkMap || undefined, passedOn: listIn(yckMap), onTheWay: listIn(ckzMap) }
  return trail.takenIn || trail.passedOn.length || trail.onTheWay.length ? trail : undefined
}
