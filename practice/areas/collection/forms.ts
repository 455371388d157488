import { addBatchOrder, freeCards } from '../../oldBatteries/batchOrders'
import type { OutOrder } from '../../oldBatteries/orders'
import { dayText, listInForce, priceRows, standard } from '../../oldBatteries/prices'
import { sampleOrders } from '../../oldBatteries/samples'
import { companies, signedIn, unitOf, unitRow } from '../../oldBatteries/units'
import { no, ok, type Area, type Handler, type Link, type World } from '../../practice'

const createdOf = (order: OutOrder) => ({ orderId: order.outId, orderNo: order.outNo, addTime: order.addTime })
const answer = (order: OutOrder | string) => (typeof order === 'string' ? no(order) : ok(createdOf(order)))

const sell = signedIn((fields, world, { unit: seller }) => {
  const buyer = unitOf(world, fields.buyRecordId)
  if (!seller || !buyer || buyer.id === seller.id) return no('回收单位不正确')
  return answer(addBatchOrder(world, { seller, buyer, madeBy: 'seller' }, fields))
})

const collect = signedIn((fields, world, { unit: buyer }) => {
  const seller = unitOf(world, fields.saleRecordId)
  if (!seller || !buyer || buyer.id === seller.id) return no('回收渠道不正确')
  return answer(addBatchOrder(world, { seller, buyer, madeBy: 'buyer' }, fields))
})

const cards: Handler = ({ fields: { recordId } }, world) =>
  unitOf(world, recordId) ? ok(freeCards(world, recordId)) : no('单位不存在')

const sampleCards = () =>
  ([8, 8, 5, '', 5] as const).map((reward_price, at) => ({
    warranty_no: `ZB260000002${at + 1}`,
    warranty_time: `${dayText(20 - at * 3)} 10:2${at}:00`,
    reward_price,
  }))

/** What a chooser leaves for the form. */
function chosen(world: World, id: string) {
  const unit = unitOf(world, id)!
  const priceList = priceRows(listInForce(world, standard, unit.platform === 'HSWD' ? 2 : 1))
  return { addOutOrderBatch: { ...unitRow(unit), dgType: 1, sfaUserId: unit.sfaUserId, priceList }, picknew: true }
}

function links(world: World): Link[] {
  const sale = '/recycle/pages/batchDelivery/addOutOrderBatch'
  const collection = (text: string, as: string, id: string, variant = '') => ({
    text,
    as,
    page: `/recycle/pages/batchDeliveryFWS/addOutOrderBatch?record_id=${id}${variant}`,
    handOver: chosen(world, id),
  })
  const created = new URLSearchParams(createdOf(world.outOrders.get(sampleOrders.everyMode)!))
    .toString()
    .replace('+', '%20')
  return [
    { text: '卖旧电', as: 'shop', page: `${sale}?type=ZDSMJD` },
    { text: '卖旧电：以旧换新', as: 'shop', page: `${sale}?New=1` },
    { text: '卖旧电：网点卖给选定的单位', as: 'outlet', page: sale, handOver: chosen(world, companies.provider) },
    { text: '卖旧电：订单已创建', as: 'shop', page: `/recycle/pages/batchDelivery/submitSuccess?${created}` },
    collection('收旧电：质保卡活动', 'provider', companies.shop, '&type=FWSSJD'),
    collection('收旧电：以旧换新', 'provider', companies.shop, '&New=1'),
    collection('收旧电：向收储中心收', 'provider', companies.otherCentre),
    collection('收旧电：转运点', 'transferPoint', companies.shop),
    { text: '收旧电：未选回收渠道', as: 'provider', page: '/recycle/pages/batchDeliveryFWS/addOutOrderBatch' },
    { text: '收旧电：订单已创建', as: 'provider', page: `/recycle/pages/batchDeliveryFWS/submitSuccess?${created}` },
  ]
}

export default {
  title: '旧电回收',
  after: ['oldBatteries'],
  start(world) {
    world.campaignCards ??= new Map([[companies.shop, sampleCards()]])
  },
  endpoints: {
    'battery outOrderAppController/addOutOrderBatch': sell,
    'battery outOrderAppController/recycleAddOutOrderBatch': collect,
    'battery outOrderAppController/queryActWarrantyList': cards,
  },
  links,
} satisfies Area
