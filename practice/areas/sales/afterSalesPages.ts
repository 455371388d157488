/*
 * Lists the links that open the after-sale pages, each with the role it opens under and, where a
 * page expects data from the page before it, a handOver object. The list is a function of the
 * world because two links read seeded records, an order's first goods line and a claim's add time.
 */
import type { Area } from '../../practice'
import { codeOf, skus } from '../../sales/goods'

const pages = '/sfa/pages/afterSales'

/**
 * Shared by both links to the code picker, so they offer the same three barcodes, none of them
 * ticked.
 */
const picker = {
  aSpoptop: 'Karsto启停蓄电池 AGM60-L2',
  aStklist: [1001, 1002, 1003].map(number => ({ barcode: codeOf(skus.agm60, number), check: false })),
}

export default {
  title: '新电池订单',
  after: ['sales/records'],
  // The optional lookups leave a field undefined when the order or claim is absent, so the other
  // links can still be built.
  links: world => [
    { text: '申请售后', as: 'shop', page: `${pages}/afterSales?orderId=920008&det=cg` },
    { text: '申请售后：部分配送', as: 'provider', page: `${pages}/afterSales?orderId=920005` },
    { text: '申请售后：促销订单', as: 'shop', page: `${pages}/afterSales?orderId=920013` },
    {
      text: '选择售后条码',
      as: 'shop',
      page: `${pages}/pickCode`,
      handOver: {
        ...picker,
        aStkid: world.salesOrders.get('920008')?.lines[0].orderGoodsId,
        afterSalesForm: `${pages}/afterSales?orderId=920008`,
      },
    },
    { text: '选择售后条码：不可选', as: 'shop', page: `${pages}/pickCode?actId=5`, handOver: picker },
    {
      text: '售后申请已提交',
      as: 'shop',
      page: `${pages}/Submit?type=cg`,
      handOver: {
        afterSalesSubmit: {
          sfaAfterSaleOrderId: '940001',
          sfaAfterSaleOrderNo: 'SH20260000940001',
          orderId: '920005',
          addTime: world.afterSales.get('940001')?.addTime,
        },
      },
    },
    { text: '售后列表', as: 'provider', page: `${pages}/afterSalesList` },
    { text: '售后详情：待我审核', as: 'provider', page: `${pages}/afterSalesDet?sfaAfterSaleOrderId=940001` },
    { text: '售后详情：审核不通过', as: 'shop', page: `${pages}/afterSalesDet?sfaAfterSaleOrderId=940003` },
    { text: '售后详情：只读', as: 'manager', page: `${pages}/afterSalesDet?sfaAfterSaleOrderId=940001&look=true` },
    { text: '采购售后单', as: 'manager', page: '/sfa/pages/orderYWJL/orderSH' },
  ],
} satisfies Area
