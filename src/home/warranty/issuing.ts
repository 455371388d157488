import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { callOrderServer } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { accepted, dataOf, payloadOf, type OrderServerReply } from '@/common/requests/reply'
import { isEmployee } from '@/common/session/roles'
import { readCard } from './calls'
import type { WarrantyCard } from './records'
import type { CardShop, Demands, Issuer } from './shopRules'

/** Why this server refuses a card or a code stands in `data`. */
function withText(reply: OrderServerReply): OrderServerReply {
  const text = payloadOf(reply)
  return typeof text === 'string' ? { biz: { ...reply.biz, rmk: text } } : reply
}

/** The shop and what it needs for this battery. */
export async function readShop(dealerId: string, batchNumber: string, sku?: string): Promise<CardShop | undefined> {
  const call = { dId: dealerId, sBarcode: batchNumber, ...(sku !== undefined && { sku }) }
  const reply = await callOrderServer<CardShop>('dealer.frame.dealer', 'getInfoById', call)
  const shop = payloadOf(reply)
  if (accepted(reply) || typeof shop !== 'object') return dataOf(reply)
  // A shop that may not be the issuer still says what it needs.
  const { showCPH, isImg, showJy, isShDg } = shop
  return { showCPH, isImg, showJy, isShDg }
}

/** Sends a code to the car owner's phone. */
export const sendOwnerCode = async (userMobile: string) =>
  withText(await callOrderServer('auto.frame.base', 'getElectronicVerifyCode', { userMobile }))

export const emptyEntries = () => ({
  carOwnerMobile: '',
  carNumberType: '',
  carNumberInfo: '',
  useType: '9',
  xsKm: '',
  cardNote: '',
  /** File ids, as everywhere here. */
  campaign: {} as Record<string, string>,
  cpImg: [] as string[],
  azImg: [] as string[],
  jyImg: [] as string[],
})

type CardEntries = ReturnType<typeof emptyEntries>

interface Issue {
  batchNumber: string
  card: WarrantyCard
  shop?: CardShop
  issuer: Issuer
  demands: Demands
  entries: CardEntries
  mobileVerifyCode: string
}

export function issueCard({ batchNumber, card, shop, issuer, demands, entries, mobileVerifyCode }: Issue): Change {
  const { carNumberType, carNumberInfo, campaign, cpImg, azImg, jyImg } = entries
  const fields = {
    barcode: batchNumber,
    electronicWarrantyCardId: card.electronicWarrantyCardId,
    carOwnerMobile: entries.carOwnerMobile,
    carOwnerName: '',
    ...(demands.plate && { carNumberType, carNumberInfo }),
    useType: entries.useType,
    xsKm: demands.kilometres ? entries.xsKm : '',
    cardNote: entries.cardNote,
    dealerId: issuer.dealerId,
    dealerName: shop?.dShopName ?? '',
    dealerMobile: shop?.dContactMobile ?? '',
    dealerStoreNo: '',
    workerid: issuer.workerId,
    workermobile: '',
    isOrder: issuer.origin,
    openid: '',
    carModelId: 0,
    carModelInfo: '',
    vinImg: '',
    vinCode: '',
    fromType: '112',
    ...(isEmployee() && { userId: globalData.loginReply?.YGuser?.userId }),
    ...(demands.campaign && campaign),
    ...(demands.carPhotos && { cpImg: cpImg.join(','), azImg: azImg.join(',') }),
    ...(demands.rescuePhotos && { jyImg: jyImg.join(',') }),
  }
  const call = demands.plate ? fields : { ...fields, mobileVerifyCode }
  return {
    record: changedRecord({
      name: `warranty card ${batchNumber}`,
      entered: entries,
      async read() {
        const now = await readCard(batchNumber)
        return now && { isIssued: sameCode(now.isUse, 1) }
      },
      shown: { isIssued: false },
      isDone: now => now.isIssued,
    }),
    send: async () =>
      withText(await callOrderServer('electronicWarranty.service', 'saveBaseElectronicWarrantyCard', call)),
  }
}
