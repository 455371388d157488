import { labelled } from '../cloud/goods'
import { daysAgo, lately, type World } from '../practice'
import { sampleCodes } from '../sales/samples'
import { codeOf, goodsOfCode, skus, type Goods } from '../sales/goods'
import { idsOf, userByAccount, type PracticeUser } from '../users'

/** A warranty card that was issued. */
export interface IssuedCard {
  /** Of the shop, on the points platform. */
  dealerId: string
  time: string
  carOwnerMobile: string
  carNumberType?: string
  carNumberInfo?: string
  useType: string
  cardNote?: string
  /** The technician, where one is recorded. */
  workerMobile?: string
}

/** A battery as the order server's warranty service knows it. */
export interface CardBattery {
  code: string
  /** Of its look-ups by scan. */
  queries: number
  card?: IssuedCard
}

declare module '../practice' {
  interface World {
    /** By their code; any other battery of a known goods gets its record with its first look-up. */
    cardBatteries: Map<string, CardBattery>
  }
}

/** Batteries that show what can differ, by the code on them. */
export const cardCodes = {
  plain: labelled[0].QrCode,
  /** Its owner has to follow the public account first. */
  followed: labelled[1].QrCode,
  withCard: sampleCodes.withCard,
  /** For a parking air conditioner, in the model campaign. */
  parking: codeOf(skus.lithium, 9001),
  /** Made for a car maker, not for the market. */
  fitted: codeOf(skus.agm80, 9002),
  foreign: 'ZZ-6QW60-0001',
}

/** The number under which the card stands; a battery is found by it and by its code alike. */
export const batchOf = (code: string) => `P${code}`
const codeOfBatch = (text: string) => (text.startsWith('P') ? text.slice(1) : text)

/** Nothing for a code that no goods has. */
export function cardBattery({ cardBatteries }: World, codeOrBatch = ''): CardBattery | undefined {
  const code = codeOfBatch(codeOrBatch)
  if (!goodsOfCode(code) && code !== cardCodes.foreign) return undefined
  const battery = cardBatteries.get(code) ?? { code, queries: 0 }
  cardBatteries.set(code, battery)
  return battery
}

export const shopOfCard = ({ users }: World, dealerId: unknown) =>
  [...users.values()].find(({ record }) => idsOf(record.userId).points === String(dealerId))

/** The goods' data in the names of the warranty service. */
export function goodsOfCard(code: string) {
  const { sku, name, brand, series, model } = goodsOfCode(code) as Goods
  const isParking = sku === skus.lithium
  return {
    batteryBrand: `${brand}蓄电池`,
    batteryModel: model,
    batterySeries: isParking ? '驻车空调' : series,
    batteryStoreSku: sku,
    fgk_field: isParking ? '驻车空调' : '普通乘用车',
    fgk_gs_brand: brand,
    fgk_gs_series: isParking ? '驻车空调' : series,
    fgk_gs_type: isParking ? 'R318' : model,
    fgk_gs_type1: model,
    fgk_goods_sku: sku,
    fgk_goods_name: name,
  }
}

export const issuedCards = ({ cardBatteries }: World) =>
  [...cardBatteries.values()].flatMap(({ code, card }) => (card ? { code, ...card } : []))

const sold = [skus.agm60, skus.efb, skus.zv60, skus.plain60, skus.lithium, skus.v7small]

/** What the provider and the shops around it have issued over fourteen months, fewer in the later ones of the list. */
export function addCardSamples(world: World) {
  if (world.cardBatteries) return
  world.cardBatteries = new Map()
  const provider = userByAccount(world, 'provider')!
  const isNear = ({ record }: PracticeUser) => record.userType === 'ZDS' && record.userPid === provider.record.userId
  const sellers = [
    userByAccount(world, 'shop')!,
    provider,
    userByAccount(world, 'several')!,
    ...[...world.users.values()].filter(user => isNear(user) && user.account !== 'shop'),
  ]
  let number = 20001
  for (const [at, { record }] of sellers.entries())
    for (let days = 1 + at; days < 420; days += 9 + 5 * at) {
      const code = codeOf(sold[number % sold.length], number++)
      world.cardBatteries.set(code, {
        code,
        queries: 1 + (number % 4),
        card: {
          dealerId: idsOf(record.userId).points,
          // The latest one is of this month.
          time: (days === 1 + at ? lately : daysAgo)(days),
          carOwnerMobile: String(13700000000 + number * 37),
          useType: '9',
        },
      })
    }
  world.cardBatteries.set(cardCodes.withCard, {
    code: cardCodes.withCard,
    queries: 3,
    card: {
      dealerId: idsOf(sellers[0].record.userId).points,
      time: lately(0.5),
      carOwnerMobile: '13700000001',
      carNumberType: '17',
      carNumberInfo: 'A8K206',
      useType: '9',
      cardNote: '车主要求周末到店复检',
      workerMobile: '13700000002',
    },
  })
}
