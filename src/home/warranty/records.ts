import { defineHandOver } from '@/common/navigation/handOver'

type Code = string | number

/** What the order server knows of a battery. Once its card is issued, the owner, the car and the shop stand there too. */
export interface WarrantyCard {
  /** 1: a battery of the maker. */
  batteryQuality?: Code
  batteryBatchNumber?: string
  batteryBrand?: string
  batteryModel?: string
  batterySeries?: string
  batteryStoreSku?: string
  batteryFactoryDate?: string
  /** Only those "市场" get a card. */
  codeRegulation?: string
  /** 1: the car owner follows the maker's public account first. */
  gz_gzh?: Code
  /** What the battery is used for. */
  fgk_field?: string
  fgk_gs_brand?: string
  fgk_gs_series?: string
  fgk_gs_type?: string
  fgk_gs_type1?: string
  fgk_goods_sku?: string
  fgk_goods_name?: string
  electronicWarrantyCardId?: Code
  /** How often the code has been looked up. */
  eExt4?: Code
  /** 1: the card is issued. */
  isUse?: Code
  /** Names the owner's QR code and what is asked about it. */
  eSceneId?: Code
  carNumberType?: Code
  carNumberInfo?: string
  carOwnerMobile?: string
  /** Set where a technician is recorded, whose phone number is `eExt2`. */
  eExt1?: Code
  eExt2?: string
  dealerName?: string
  dContactMobile?: string
  useType?: Code
  cardNote?: string
}

/** The battery that was scanned last, for its instalment sale. */
export const scannedBattery = defineHandOver<WarrantyCard>('barCodeInfo', { kept: true })
/** The code on its label, by which its sale is checked; its card has a number of its own. */
export const scannedCode = defineHandOver<string>('scannedCode', { kept: true })

/** What the card form needs of its battery. */
type CardToIssue = Pick<
  WarrantyCard,
  'batteryBatchNumber' | 'electronicWarrantyCardId' | 'batteryModel' | 'fgk_gs_brand' | 'fgk_gs_series' | 'fgk_gs_type'
>

const cardToIssue = defineHandOver<CardToIssue>('r318Info', { kept: true })

/** Before the card form or the owner's QR code opens. */
export const handOverCard = (card: WarrantyCard) => {
  const { batteryBatchNumber, electronicWarrantyCardId, batteryModel, fgk_gs_brand, fgk_gs_series, fgk_gs_type } = card
  cardToIssue.set({
    batteryBatchNumber,
    electronicWarrantyCardId,
    batteryModel,
    fgk_gs_brand,
    fgk_gs_series,
    fgk_gs_type,
  })
}

/** Nothing when another battery was handed over: the form then reads its own. */
export function handedCard(batchNumber: string): CardToIssue | undefined {
  const card = cardToIssue.get()
  return card?.electronicWarrantyCardId && card.batteryBatchNumber === batchNumber ? card : undefined
}

/** Whether a battery may be sold in instalments; 3 brings the order that exists. */
type InstalmentCheckResult = '0' | '1' | '2' | '3' | '4'

export interface InstalmentCheck {
  type?: InstalmentCheckResult | (string & {})
  order?: { orderId?: string | number } | '' | null
}
