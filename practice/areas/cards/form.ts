/*
 * Plays the services behind the form that issues a warranty card. `shopInfo` tells the form which
 * inputs to ask for, then the owner is confirmed either by a phone code from `sendCode` or by a
 * plate number, and `issue` checks everything again before it writes the card. The QR code route
 * is separate: `isScanned` is asked repeatedly until it reports a scan. The pending phone codes,
 * the scan counters and the cards are all kept in `world`.
 */
import { batchOf, cardBattery, cardCodes, shopOfCard } from '../../cards/cards'
import { cardIdOf, sceneOf } from '../../cards/record'
import { labelled } from '../../cloud/goods'
import { earnCampaignCard } from '../../oldBatteries/batchOrders'
import { done, refused, timeText, type Area, type Handler, type Link, type World } from '../../practice'
import { orderOfCode, recordEvent, stockStates } from '../../sales/batteries'
import { dealerOf } from '../../sales/dealers'
import { goodsOfCode } from '../../sales/goods'
import { sampleCodes } from '../../sales/samples'
import { codeFits, idsOf, type PracticeUser } from '../../users'

/**
 * Extends the shared `World` type; `start` below creates the map, so handlers may rely on it.
 */
declare module '../../practice' {
  interface World {
    /** How often it was asked whether a car owner has scanned, by the scene of the QR code. */
    ownerScans: Map<string, number>
  }
}

/** Its owner has no cards left. */
const overQuota = labelled[2].QrCode
/** In a second shop's stock. */
const soldElsewhere = sampleCodes.inShop

/** What shops need beside the owner's phone number and its code. */
const demands: Record<string, object> = {
  several: { showJy: 1 },
  severalShop: { showCPH: 1, isImg: 1 },
  lostShop: { dStatus: '-1' },
}

const pointsIdOf = (user: PracticeUser) => idsOf(user.record.userId).points

/** The shop that a battery was sold to. One that nobody has scanned yet belongs to whoever asks. */
function buyerOf(world: World, code: string, asker: PracticeUser) {
  const battery = world.newBatteries.get(code)
  // A known battery goes to the buyer of its order, or else to the shop noted on the battery. If
  // neither leads to a dealer the result is undefined, and `shopInfo` then names the provider
  // instead.
  return battery ? dealerOf(world, orderOfCode(world, code)?.buyerId ?? battery.shopId)?.user : asker
}

const shopInfo: Handler = ({ call }, world) => {
  const shop = shopOfCard(world, call!.dId)
  const battery = cardBattery(world, call!.sBarcode)
  if (!shop || !battery) return refused('未查询到服务商信息')
  const { record, account = '' } = shop
  const isShop = record.userType === 'ZDS'
  const buyer = buyerOf(world, battery.code, shop)
  // Just one of `orderDealer` and `dealer` is filled, depending on whether a buyer was found. The
  // account's demands are spread last so that they replace the defaults: `severalShop` turns
  // `showCPH` and `isImg` from 0 to 1, and an account without an entry changes nothing.
  return done({
    dId: pointsIdOf(shop),
    dType: isShop ? 'd' : 'wh',
    dStatus: '1',
    dShopName: record.userRecordName,
    dContactMobile: record.userContactPhone,
    userDto: { user_type: record.userType, isJF: isShop ? 1 : 0 },
    orderDealer: buyer ? [{ dealerId: pointsIdOf(buyer), dealerName: buyer.record.userRecordName }] : null,
    dealer: buyer ? null : { dId: idsOf(String(record.userPid)).points },
    showCPH: 0,
    isImg: 0,
    showJy: 0,
    isShDg: battery.code === cardCodes.parking ? '1' : '0',
    ...demands[account],
  })
}

const sendCode: Handler = ({ call }, world) => {
  // Gives 100000 to 999999, six digits without a leading zero: a random 0.5 becomes 450000 +
  // 100000 = 550000.
  const code = String(Math.floor(Math.random() * 900000) + 100000)
  // A new code replaces the earlier one for the same phone.
  world.codes.set(call!.userMobile, code)
  // No message is sent and the reply carries no code, so the console is the place to read it.
  console.log(`practice: 短信验证码 ${code}`)
  return done()
}

/** This service writes its reason where the data would stand. */
const refuse = (text: string) => ({ biz: { returnCode: '-1', data: text, rmk: '' } })

const issue: Handler = ({ call }, world) => {
  const { barcode, carOwnerMobile, mobileVerifyCode, carNumberType, carNumberInfo, useType, cardNote } = call!
  const battery = cardBattery(world, barcode)
  // The card id must be the one that belongs to this battery, so an id taken from another
  // battery's form is refused.
  if (!battery || call!.electronicWarrantyCardId !== cardIdOf(battery.code)) return refuse('未查询到该电池的质保卡')
  // Keeps it to one card per battery; a repeated request must not overwrite the first owner's
  // data.
  if (battery.card) return refuse('该电池已生成电子全国联保卡')
  // `workerid` stands in when `dealerId` is empty. The id is kept as text because the statistics
  // compare it with text ids.
  const dealerId = String(call!.dealerId || call!.workerid)
  const shop = shopOfCard(world, dealerId)
  if (!shop) return refuse('未查询到服务商信息')
  // Choosing a plate prefix switches the proof: then a filled plate number is enough and no phone
  // code is checked. Without a prefix the code must fit the phone. The refusal below follows the
  // same choice.
  const isProven = carNumberType ? carNumberInfo : codeFits(world, carOwnerMobile, mobileVerifyCode)
  if (!isProven) return refuse(carNumberType ? '请填写车牌号' : '验证码错误')
  // The first write; everything that can refuse stands above it, so a refused request leaves no
  // half-made card.
  battery.card = { dealerId, time: timeText(), carOwnerMobile, carNumberType, carNumberInfo, useType, cardNote }
  const goods = goodsOfCode(battery.code)
  // A battery whose goods are unknown still gets its card, but no event, no new stock status and
  // no campaign credit.
  if (goods) {
    recordEvent(world, battery.code, '已生成质保卡').status = stockStates.withCard
    earnCampaignCard(world, idsOf(shop.record.userId).company, batchOf(battery.code), goods.ah)
  }
  return done()
}

/** The owner scans the code while it is asked for the third time. */
const isScanned: Handler = ({ call }, { ownerScans }) => {
  const { sceneId } = call!
  if (!sceneId) return refused('')
  // Counted separately for each scene. The first two questions are refused, and from the third on
  // the answer stays the same, since the count only grows.
  const times = (ownerScans.get(sceneId) ?? 0) + 1
  ownerScans.set(sceneId, times)
  if (times < 3) return refused('')
  // The sample over its quota ends with '102' instead of success, also from the third question on.
  return sceneId === sceneOf(overQuota) ? refused('', '102') : done()
}

function form(text: string, as: string, code: string, did: string, more = ''): Link {
  // Needs a code whose goods are known. `more` is appended unencoded and must bring its own '&'.
  const sku = encodeURIComponent(goodsOfCode(code)!.sku)
  const query = `s=${encodeURIComponent(batchOf(code))}&did=${did}&businessType=3&sku=${sku}${more}`
  return { text, as, page: `/home/pages/warranty_add?${query}` }
}

const ownerCode = (text: string, code: string): Link => ({
  text,
  as: 'shop',
  page: `/home/pages/qrCode?s=${batchOf(code)}&code=${code}&did=400201&businessType=3`,
})

const { plain, parking, followed, withCard } = cardCodes

export default {
  title: '质保卡',
  after: ['cards/cards'],
  start(world) {
    // Keeps the counters of a world that already has them.
    world.ownerScans ??= new Map()
  },
  endpoints: {
    'order dealer.frame.dealer/getInfoById': shopInfo,
    'order auto.frame.base/getElectronicVerifyCode': sendCode,
    'order electronicWarranty.service/saveBaseElectronicWarrantyCard': issue,
    'order weixin.public.service/getWeixinPublicCode': ({ call }) =>
      done({ url: `codeType=weixinPublic&codeContent=http://follow.example.com/q/${call!.sceneId}` }),
    'order member.service/queryWeixinIsScan': isScanned,
  },
  links: [
    form('生成质保卡：车主电话', 'shop', plain, '400201'),
    form('生成质保卡：驻车空调电池，有积分活动', 'shop', parking, '400201'),
    form('生成质保卡：卖给了别的门店', 'severalShop', soldElsewhere, '400203'),
    form('生成质保卡：车牌号和照片', 'severalShop', plain, '400203'),
    form('生成质保卡：房车电池', 'severalShop', plain, '400203', '&fgk_field=房车'),
    form('生成质保卡：还没有卖给终端商', 'shop', sampleCodes.atProvider, '400201'),
    form('生成质保卡：救援订单照片', 'several', plain, '400104'),
    form('生成质保卡：服务商状态异常', 'lostShop', plain, '400202'),
    form('生成质保卡：已经生成过', 'shop', withCard, '400201'),
    ownerCode('车主二维码', followed),
    ownerCode('车主二维码：数量已超限额', overQuota),
  ],
} satisfies Area
