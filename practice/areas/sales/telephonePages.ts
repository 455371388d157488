/*
 * Answers the requests of a sales rep's order form and goods pages, and lists links that open
 * those pages in prepared states. The goods endpoints read the shared catalogue and change
 * nothing; submitOrder hands the form's fields to saveRepOrder, which works on the practice world.
 * A handler returns either an ok reply or a plain string with the reason for refusal.
 */
import { cutPage, ok, type Area } from '../../practice'
import { answer, fits, isFound } from '../../sales/answer'
import { dealerOf, dealers } from '../../sales/dealers'
import { allGoods, findGoods, goodsFields, goodsRecord, skus } from '../../sales/goods'
import { placedRow, saveRepOrder } from '../../sales/placing'
import { sampleOrders } from '../../sales/samples'

/**
 * A string from saveRepOrder is the refusal and goes back as it stands; an order object is turned
 * into a row first.
 */
const submit = answer((fields, world) => {
  const order = saveRepOrder(world, fields)
  return typeof order === 'string' ? order : ok(placedRow(order))
})

const goodsIn = (category: string, brand = '') =>
  allGoods.filter(goods => fits(category, goods.category) && fits(brand, goods.brand))

const goodsList = answer(fields => {
  const found = goodsIn(fields.Type, fields.brands).filter(
    ({ series, name, brand, sku }) => fits(fields.series, series) && isFound(fields.goodsKeyWord, [name, brand, sku]),
  )
  // The total counts the matches before the page is cut: 23 matches still report 23 when the page
  // holds 10.
  return ok(cutPage(found, fields).map(goodsRecord), { total: found.length })
})

/**
 * Brands are gathered from the type alone, so choosing one leaves the others on offer, while the
 * series narrow to the chosen brand. The Sets drop repeats and keep catalogue order.
 */
const goodsAttrs = answer(({ type, brand }) =>
  ok({
    brands: [...new Set(goodsIn(type).map(goods => goods.brand))],
    series: [...new Set(goodsIn(type, brand).map(goods => goods.series))],
  }),
)

const goodsInfo = answer(({ goodsSku }) => {
  const goods = findGoods(goodsSku)
  return goods ? ok(goodsRecord(goods)) : '商品不存在'
})

const as = 'fieldrep'
const form = '/sfa/pages/telephoneOrder/telephoneOrder'
const catalogue = '/sfa/pages/goodsList'

export default {
  title: '新电池订单',
  after: ['sales/records'],
  endpoints: {
    'sfa order/submitOrder': submit,
    'sfa order/goodsList': goodsList,
    'sfa order/goodsAttrs': goodsAttrs,
    'sfa order/goodsInfo': goodsInfo,
  },
  links(world) {
    // The shop may be absent from the world; the optional chaining below then leaves its details
    // undefined and the links are still built.
    const shop = dealerOf(world, dealers.shop)
    const visitInfo = {
      dealer_id: shop?.dealerId,
      dealer_name: shop?.name,
      dealer_address: shop?.address,
      visit_id: '950001',
    }
    const editOrderInfo = { orderId: sampleOrders.toGrab, type: 'detail' }
    // The assertion relies on skus.set being in the catalogue. The form opens with 120 of it
    // already picked.
    const gwclist = [{ ...goodsFields(findGoods(skus.set)!), num: 120 }]
    return [
      { text: '电话订单', as, page: form },
      { text: '电话订单：拜访时下单', as, page: form, handOver: { visitInfo } },
      { text: '电话订单：编辑抢单中的订单', as, page: form, handOver: { editOrderInfo } },
      { text: '电话订单：选择采购客户', as, page: '/sfa/pages/telephoneOrder/pickCust' },
      {
        text: '电话订单：选择商品',
        as,
        page: '/sfa/pages/telephoneOrder/pickgoods',
        handOver: { gwclist, gwchaslist: true },
      },
      { text: '商品', as, page: `${catalogue}/goodsList` },
      { text: '商品详情：蓄电池，有图片', as, page: `${catalogue}/goodsDetail2?goodsSku=${skus.agm80}` },
      { text: '商品详情：汽配', as, page: `${catalogue}/goodsDetail2?goodsSku=${skus.oil}` },
      { text: '商品详情：简版', as, page: `${catalogue}/goodsDet?goodsSku=${skus.set}` },
    ]
  },
} satisfies Area
