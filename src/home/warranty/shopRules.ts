import { isOneOf, sameCode } from '@/common/values/codes'
import type { WarrantyCard } from './records'

type Code = string | number

/** What the order server says of the shop that issues a card, and what it wants for this battery. */
export interface CardShop {
  dId?: Code
  /** "d" and "wh": its record is a dealer's. "w": a worker's. */
  dType?: string
  /** -1: something is wrong with the shop. */
  dStatus?: Code
  dShopName?: string
  dContactMobile?: string
  /** Its terminal account; `isJF` 1: it earns points. */
  userDto?: { user_type?: string; isJF?: Code } | null
  /** The shops that the battery was sold to. */
  orderDealer?: { dealerId?: Code; dealerName?: string }[] | null
  /** Stands for the shop while the battery is sold to none. */
  dealer?: { dId?: Code } | null
  /** 1: the car is known by its number plate. */
  showCPH?: Code
  /** 1: the plate and the installation are photographed. */
  isImg?: Code
  /** 1: the rescue order is photographed. */
  showJy?: Code
  /** 1: photos of the model in the campaign earn points. */
  isShDg?: Code
}

/** In whose name a card is issued, and how the battery came there. */
export interface Issuer {
  dealerId: Code
  workerId: Code
  origin: '' | '0' | '1' | '2'
}

const noPoints = '您生成质保卡，商家将无法享受Velmora积分奖励哦！！'

export function issuerOf(shop: CardShop = {}): { issuer: Issuer; notices: string[] } {
  const { dId = '', dType, dStatus, userDto, orderDealer, dealer } = shop
  const issuer: Issuer = { dealerId: '', workerId: '', origin: '0' }
  const notices = sameCode(dStatus, -1) ? ['服务商状态异常，请反馈！'] : []
  if (dType === 'd') Object.assign(issuer, { dealerId: dId, origin: '2' })
  if (dType === 'wh') Object.assign(issuer, { dealerId: dId, origin: '0' })
  if (dType === 'w') issuer.workerId = dId
  if (userDto?.user_type !== 'ZDS' || !sameCode(userDto.isJF, 1)) return { issuer, notices }

  if (!orderDealer?.length) {
    notices.push(`该电池码暂未销售给终端商，${noPoints}`)
    if (dealer) Object.assign(issuer, { dealerId: dealer.dId ?? '', origin: '' })
  } else if (orderDealer.some(({ dealerId }) => sameCode(dealerId, dId))) issuer.origin = '1'
  else {
    notices.push(`该电池码是由服务商销售给“${orderDealer[0].dealerName ?? ''}”，${noPoints}`)
    issuer.origin = '0'
  }
  return { issuer, notices }
}

/**
 * What a card's form asks for.
 *
 * @param usage what the battery is used for
 */
export function demandsOf(card: WarrantyCard = {}, shop: CardShop = {}, usage = '') {
  const { fgk_gs_brand: brand, fgk_gs_series: series = '', fgk_gs_type: type } = card
  return {
    /** The plate in place of the owner's proven phone number. */
    plate: sameCode(shop.showCPH, 1) && !isOneOf(usage, '应急电源', '房车'),
    kilometres: ['V6 Pro', '驻车空调'].includes(series),
    carPhotos: sameCode(shop.isImg, 1),
    rescuePhotos: sameCode(shop.showJy, 1),
    campaign: brand === 'Karsto' && series === '驻车空调' && type === 'R318' && sameCode(shop.isShDg, 1),
  }
}

export type Demands = ReturnType<typeof demandsOf>
