/*
 * Answers what a shop's app and its web views ask about a battery's warranty card. Requests that
 * concern a battery resolve their code or batch number through `cardBattery`; the answer is then
 * built from that battery by `cardRecord` or `traceOf`, as JSON or as an HTML page. The state
 * lives in `world`, which `addCardSamples` fills at the start, and the handlers here change
 * nothing in it but the scan counter. The links and codes at the end lead to one sample battery
 * for each case.
 */
import { addCardSamples, batchOf, cardBattery, cardCodes } from '../../cards/cards'
import { cardRecord } from '../../cards/record'
import { traceOf } from '../../cards/trace'
import { labelAddress } from '../../cloud/goods'
import { dictionaryOf, done, noBody, okBody, refused, type Area, type Handler, type Link } from '../../practice'
import { skus } from '../../sales/goods'
import { escapeHtml, htmlPage } from '../../webPage'

/** A scan gives the code, the card's pages give the batch number. Only scans are counted. */
const lookUp: Handler = ({ call }, world) => {
  const { qrCode, flag } = call!
  const battery = cardBattery(world, qrCode)
  if (!battery) return refused('未查询到该电池', '101')
  // A foreign battery is a successful answer with quality '0', not a refusal. It returns before
  // the counter, so its scans are not counted.
  if (battery.code === cardCodes.foreign) return done({ batteryQuality: '0' })
  // Counted before the record is built, so whatever `cardRecord` takes from the battery already
  // includes this scan.
  if (flag) battery.queries++
  return done(cardRecord(world, battery))
}

/** The card as its owner finds it on the web. */
const cardPage: Handler = ({ query }, world) => {
  const battery = cardBattery(world, query.s)
  const title = '电子全国联保卡'
  // Catches both an unknown number and a battery that has no card yet; below this point
  // `battery.card` is certain to exist.
  if (!battery?.card)
    return htmlPage(title, `<main><section><p>没有找到批次号为 ${escapeHtml(query.s)} 的质保卡</section></main>`)
  const card = cardRecord(world, battery)
  // The card stores dictionary codes, and the page shows their names. A code that the dictionary
  // lacks gives undefined, and its row is then left out; without a prefix the whole plate row
  // goes, even if the rest of the number is there.
  const prefix = dictionaryOf(world, 'order', 'CAR_SIMPLE_AREA').find(({ code }) => code === card.carNumberType)?.name
  const useType = dictionaryOf(world, 'order', 'CAR_USE_TYPE').find(({ code }) => code === card.useType)?.name
  // Rows without a value vanish instead of showing an empty line. Values are escaped here, once,
  // so the joined strings go into the page as they are.
  const rows = [
    ['批次号', card.batteryBatchNumber],
    ['电池品牌', card.batteryBrand],
    ['电池型号', card.batteryModel],
    ['车牌号', prefix && prefix + card.carNumberInfo],
    ['车主电话', card.carOwnerMobile],
    ['使用性质', useType],
    ['生成时间', battery.card.time],
    ['服务商', card.dealerName],
    ['服务电话', card.dContactMobile],
    ['备注', card.cardNote],
  ].flatMap(([name, value]) => (value ? `<dt>${name}<dd>${escapeHtml(value)}` : []))
  return htmlPage(
    title,
    `<main><section><h2>${title}</h2><p>质保卡已生成，请车主妥善保存。</section>
<section><dl>${rows.join('')}</dl></section></main>`,
  )
}

/**
 * Works from the query alone and looks nothing up, so the page shows whatever product and batch
 * the link names.
 */
const manualPage: Handler = ({ query }) =>
  htmlPage(
    '电池说明书',
    `<main><section><h2>${escapeHtml(query.batteryBrand)} ${escapeHtml(query.batteryModel)}</h2>
<dl><dt>产品编码<dd>${escapeHtml(query.batteryStoreSku)}<dt>批次号<dd>${escapeHtml(query.batchNumber)}</dl></section>
<section><h2>安装与使用</h2>
<p>1、安装前关闭发动机和全部用电设备，先接正极，再接负极。
<p>2、接线柱拧紧后涂少量凡士林，固定支架不得松动。
<p>3、车辆停放超过一个月，请断开负极或定期补充电。
<p>4、废旧蓄电池请交回门店，不得自行拆解或丢弃。</section></main>`,
  )

const scanned = (text: string, code: string, as = 'shop'): Link => ({
  text,
  as,
  page: `/home/pages/warranty_index?s=${code}&did=400201&businessType=3`,
})
const { withCard } = cardCodes
/**
 * Shared by the links below, so detail, trace and web page all open the same battery.
 */
const card = batchOf(withCard)

export default {
  title: '质保卡',
  after: ['sales/records'],
  start: addCardSamples,
  endpoints: {
    'order electronicWarranty.service/queryBaseElectronicWarrantyCardByBatteryBatchNumber': lookUp,
    'order app/electronicWarranty/warranty_info.jsp': cardPage,
    'sfa biz/act/specification.jsp': manualPage,
    'sfa goodsInstructions/queryInstructionsInfo': ({ fields }) =>
      fields.goodsSku === skus.efb ? noBody('该电池没有电子说明书', -1) : okBody(),
    'sfa repairOrder/getGoodsReviewByBarcode': ({ fields }, world) => {
      // Here a foreign battery counts as not found, unlike in `lookUp`. The trace is asked for
      // with `battery.code`, not with the text that was sent, since that may be a batch number.
      const battery = cardBattery(world, fields.barcode)
      return battery && battery.code !== cardCodes.foreign
        ? okBody(traceOf(world, battery.code))
        : noBody('未查询到该电池', -1)
    },
  },
  links: [
    scanned('扫码后：可以生成质保卡', cardCodes.plain),
    scanned('扫码后：车主先关注公众号', cardCodes.followed),
    scanned('扫码后：质保卡已生成', withCard),
    scanned('扫码后：不是市场电池', cardCodes.fitted),
    scanned('扫码后：售后工程师', withCard, 'engineer'),
    { text: '质保卡详情', as: 'shop', page: `/home/pages/warranty_info?s=${card}` },
    { text: '没有这个批次号', as: 'shop', page: '/home/pages/warranty_empty?s=P0000' },
    { text: '电池追溯', as: 'shop', page: `/home/pages/batteryInfo?s=${card}` },
    {
      text: '电子说明书',
      as: 'shop',
      page: `/home/pages/specification?batteryStoreSku=${skus.agm60}&batchNumber=${batchOf(cardCodes.plain)}&batteryModel=AGM60-L2&batteryBrand=Karsto`,
    },
    { text: '质保卡网页', as: 'shop', page: `/zbk/pages/statistics/webView?s=${card}` },
    {
      text: '刚生成的质保卡',
      as: 'shop',
      page: '/partner/pages/psH5/psd',
      handOver: { weburl: `{origin}/order/app/electronicWarranty/warranty_info.jsp?s=${card}&businessType=3` },
    },
  ],
  codes: [
    ['普通电池', cardCodes.plain],
    ['车主先关注公众号的电池', cardCodes.followed],
    ['已生成质保卡的电池', withCard],
    ['驻车空调电池', cardCodes.parking],
    ['不是市场电池', cardCodes.fitted],
    ['别家的电池', cardCodes.foreign],
  ].map(([text, code]) => ({ text, code: labelAddress(code) })),
} satisfies Area
