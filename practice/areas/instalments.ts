/*
 * Sets up battery sales paid by instalments for practice: sample data, order endpoints, guide
 * videos, and the links and scan codes to try them with. `start` fills the world with the sample
 * cards and instalment data that the codes refer to. A finished guide is remembered per user in
 * `instalments.guided`, and the next login reply is built from that same set.
 */
import { labelAddress } from '../cloud/goods'
import { addCardSamples, batchOf, cardCodes, goodsOfCard } from '../cards/cards'
import { filmBytes } from '../instalments/film'
import { addInstalmentSamples, soldCodes } from '../instalments/merchants'
import { orderEndpoints } from '../instalments/orders'
import { ok, PracticeFile, type Area, type Handler, type Link, type World } from '../practice'
import { codeOf, skus } from '../sales/goods'

/**
 * One handler answers both video addresses, and `filmBytes` runs when a video is asked for, not
 * when the area loads.
 */
const film: Handler = () => new PracticeFile(filmBytes(), 'video/mp4')

const home = (text: string, as: string): Link => ({ text, as, page: '/partner/pages/jdbt/index' })

/** What the scan of a battery hands to its sale. */
const scanned = (code: string) => ({
  barCodeInfo: { batteryQuality: '1', batteryBatchNumber: batchOf(code), ...goodsOfCard(code) },
  scannedCode: code,
})

/**
 * The sku goes both into the page address and, through `codeOf`, into the battery handed over as
 * scanned, so the two have to come from the same argument.
 */
const sale = (text: string, as: string, sku: string): Link => ({
  text,
  as,
  page: `/partner/pages/jdbt/installment?sku=${sku}`,
  handOver: scanned(codeOf(sku, 9201)),
})

export default {
  title: '京东白条',
  after: ['network'],
  start(world: World) {
    addCardSamples(world)
    addInstalmentSamples(world)
  },
  // The flag is added only for a user in `guided`. For others the result is undefined, so there is
  // no `jdbtFlag: 0` to look for.
  login: ({ record }, { instalments }) => (instalments.guided.has(record.userId) ? { jdbtFlag: 1 } : undefined),
  endpoints: {
    ...orderEndpoints,
    'battery view/images/partner/jdbt/test1.mp4': film,
    'battery view/images/partner/jdbt/test2.mp4': film,
  },
  extends: {
    'battery userService/saveCheckLbtk': ({ fields }, { instalments }, next) => {
      // This endpoint serves other kinds of record too. Without `next()` for those, this area
      // would swallow them and their own handling would not run.
      if (fields.type !== '京东白条引导界面') return next()
      instalments.guided.add(fields.user_id)
      return ok()
    },
  },
  links: [
    home('京东白条（已开通）', 'provider'),
    home('京东白条（未申请）', 'shop'),
    home('京东白条（审核中）', 'transferPoint'),
    home('京东白条（审核不通过）', 'severalShop'),
    home('京东白条（服务商授权）', '100214'),
    { text: '使用引导', as: 'provider', page: '/partner/pages/jdbt/guide' },
    sale('销售出库（厂家贴息）', 'provider', skus.agm60),
    sale('销售出库（商家贴息）', 'provider', skus.agm80),
    sale('销售出库（授权终端）', '100212', skus.lithium),
    {
      text: '支付成功',
      as: 'provider',
      page: '/partner/pages/jdbt/paymentSuccess?price=980.00&payTime=2026-11-08 10:24:06&orderNo=BT202611081022310001&orderId=980002',
    },
    { text: '订单列表', as: 'provider', page: '/partner/pages/jdbt/orderList' },
    { text: '订单列表（授权终端）', as: '100212', page: '/partner/pages/jdbt/orderList?sqzds=true' },
    { text: '订单详情（待支付）', as: 'provider', page: '/partner/pages/jdbt/detail?orderId=980001' },
    { text: '订单详情（已完成）', as: 'provider', page: '/partner/pages/jdbt/detail?orderId=980002' },
    { text: '授权白条终端商', as: 'provider', page: '/partner/pages/jdbt/authList' },
    { text: '白条操作引导', as: 'provider', page: '/partner/pages/jdbt/course' },
    { text: '京东白条图片', as: 'provider', page: '/partner/pages/jdbt/swiper' },
  ],
  codes: [
    { text: '可分期的电池（厂家贴息）', code: labelAddress(cardCodes.plain) },
    { text: '可分期的电池（商家贴息）', code: labelAddress(codeOf(skus.agm80, 9201)) },
    { text: '不支持分期的电池', code: labelAddress(soldCodes.refused) },
    { text: '服务商已生成白条订单的电池', code: labelAddress(soldCodes.ofProvider) },
    { text: '其他商家已生成白条订单的电池', code: labelAddress(soldCodes.ofOthers) },
  ],
} satisfies Area
