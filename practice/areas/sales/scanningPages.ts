/*
 * Lists links to the delivery scan, stock-in and battery stock pages, each opened as a suitable
 * account. Delivery links point at sample orders in different conditions, such as partly sent or
 * with saved scans. One stock-in link hands over a ready list of scanned batteries.
 */
import type { Area } from '../../practice'
import { codeOf, goodsFields, goodsOfCode, skus } from '../../sales/goods'
import { sampleCodes, sampleOrders } from '../../sales/samples'

const delivery = (orderId: string) => `/sfa/pages/placeOrder/orderDetail-send?orderId=${orderId}`
const stockIn = '/sfa/pages/uniqueCode'
const stock = '/sfa/pages/batteryHolder'

/**
 * Shapes a row as if the battery had just been scanned. The extra fields are spread last so that
 * they can replace the defaults: the returned battery gets type 1 instead of 0. The code must have
 * known goods.
 */
const scanned = (barCode: string, more = {}) => ({ barCode, ...goodsFields(goodsOfCode(barCode)!), type: 0, ...more })

export default {
  title: '新电池订单',
  after: ['sales/records'],
  links: [
    { text: '送货扫码', as: 'provider', page: delivery(sampleOrders.toDeliver) },
    { text: '送货扫码：已送一部分，有售后', as: 'provider', page: delivery(sampleOrders.partly) },
    { text: '送货扫码：两行同一型号', as: 'provider', page: delivery(sampleOrders.oneModel) },
    { text: '送货扫码：有已保存的条码', as: 'employee', page: delivery(sampleOrders.saved) },
    { text: '扫码入库：起始页', as: 'shop', page: `${stockIn}/index` },
    { text: '扫码入库：服务商', as: 'provider', page: `${stockIn}/uniqueCode-list` },
    {
      text: '扫码入库：有待入库的条码',
      as: 'shop',
      page: `${stockIn}/uniqueCode-list`,
      handOver: {
        batteryCodeList: [
          scanned(codeOf(skus.set, 7)),
          scanned(sampleCodes.returned, { type: 1 }),
          scanned(sampleCodes.inShop, { color: true }),
        ],
      },
    },
    {
      text: '入库成功',
      as: 'shop',
      page: `${stockIn}/enterLibrary?inStorageCount=3&inStorageTime=2026-11-08 10:20:30&inStorageNo=XD20260000920008`,
    },
    { text: '新电池库', as: 'shop', page: `${stock}/index` },
    { text: '新电池库：业务经理', as: 'manager', page: `${stock}/index` },
    { text: '电池流转记录', as: 'shop', page: `${stock}/transferRecord?barcode=${sampleCodes.withCard}` },
  ],
} satisfies Area
