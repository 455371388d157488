/*
 * Puts the sample data of new-battery sales in place and lists codes that can be scanned against
 * it. Its start hook adds the samples, and the other sales areas name this one in their after
 * lists.
 */
import { labelAddress } from '../../cloud/goods'
import type { Area, Code } from '../../practice'
import { makeFieldRep } from '../../sales/dealers'
import { codeOf, goodsOf, goodsOfCode, skus } from '../../sales/goods'
import { addSalesSamples, sampleCodes, sampleOrders } from '../../sales/samples'

/**
 * The code must belong to known goods, or reading the name throws while the list is built. An
 * empty note adds no brackets.
 */
const label = (code: string, note = ''): Code => ({
  text: `${goodsOfCode(code)!.name}，电池码 ${code}${note && `（${note}）`}`,
  code: labelAddress(code),
})

/**
 * Numbers run from 1, so a count of 4 gives codes 1 to 4, well apart from 1001 and 2001 used
 * below.
 */
const unused = (sku: string, count: number) => Array.from({ length: count }, (_, at) => label(codeOf(sku, at + 1)))

const orderCodes = {
  [sampleOrders.toTake]: '待接单',
  [sampleOrders.toDeliver]: '待发货',
  [sampleOrders.foreign]: '由别的服务商配送',
  [sampleOrders.underWay]: '已发货',
}

export default {
  title: '新电池订单',
  after: ['network'],
  accounts: () => [makeFieldRep()],
  menus: { shop: { XDCCG: 'XDCK' } },
  start: addSalesSamples,
  codes: [
    ...Object.entries(orderCodes).map(([orderId, text]) => ({ text: `电池订单：${text}`, code: `O_${orderId}` })),
    ...unused(skus.agm60, 4),
    ...unused(skus.agm80, 2),
    ...unused(skus.efb, 2),
    label(codeOf(skus.agm60, 1001), '已配送，可申请售后'),
    label(codeOf(skus.agm60, 2001), '已保存在另一订单中'),
    label(sampleCodes.atProvider, '服务商已入库'),
    label(sampleCodes.inShop, '终端商已入库'),
    label(sampleCodes.returned, '售后退回'),
    { text: `整箱 3 只 ${goodsOf(skus.agm60).name}`, code: sampleCodes.carton },
  ],
} satisfies Area
