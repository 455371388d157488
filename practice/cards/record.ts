import type { World } from '../practice'
import { batchOf, cardCodes, goodsOfCard, shopOfCard, type CardBattery } from './cards'

/** The card record's id, and the scene of its owner's QR code. */
export const cardIdOf = (code: string) => `K${code}`
export const sceneOf = (code: string) => `S${code}`

/** A battery of the maker, and its card once that is issued, as the warranty service hands it out. */
export function cardRecord(world: World, { code, queries, card }: CardBattery) {
  const shop = card && shopOfCard(world, card.dealerId)?.record
  return {
    batteryQuality: '1',
    batteryBatchNumber: batchOf(code),
    ...goodsOfCard(code),
    codeRegulation: code === cardCodes.fitted ? '配套' : '市场',
    gz_gzh: code === cardCodes.followed ? '1' : '0',
    electronicWarrantyCardId: cardIdOf(code),
    eSceneId: sceneOf(code),
    eExt4: String(queries),
    isUse: card ? '1' : '0',
    batteryFactoryDate: card?.time ?? '',
    carNumberType: card?.carNumberType ?? '',
    carNumberInfo: card?.carNumberInfo ?? '',
    carOwnerMobile: card?.carOwnerMobile ?? '',
    eExt1: card?.workerMobile ? '1' : '',
    eExt2: card?.workerMobile ?? '',
    dealerName: shop?.userRecordName ?? '',
    dContactMobile: shop?.userContactPhone ?? '',
    useType: card?.useType ?? '',
    cardNote: card?.cardNote ?? '',
  }
}
