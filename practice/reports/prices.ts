import type { World } from '../practice'

/** All of a factory's categories, in force or not. */
export const pricesOf = ({ reports }: World, factoryId: string) =>
  reports.prices.filter(price => price.factoryId === factoryId)

export const pricesInForce = (world: World, factoryId: string) =>
  pricesOf(world, factoryId).filter(price => price.gpEffectiveStatus === 1)

/** A published price is in force at once. False for an unknown price record. */
export function publishPrice({ reports }: World, gpId: string, gpPrice: number) {
  const price = reports.prices.find(each => each.gpId === gpId)
  if (price) Object.assign(price, { gpPrice, gpEffectiveStatus: 1 })
  return Boolean(price)
}
