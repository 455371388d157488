/*
 * Lets a shop redeem group-buying vouchers against batteries and follow the resulting orders. The
 * voucher and the battery are first checked by separate calls that store nothing; verify then
 * repeats those checks, adds its own and records the order. Recorded orders are the only mark of
 * use: a voucher or battery that appears in one can't be redeemed again. The list and the detail
 * read the same orders, limited to the asking user.
 */
import {
  addGroupBuySamples,
  addOrder,
  hasCard,
  sampleOrders,
  vouchers,
  type GroupBuyOrder,
} from '../../campaigns/groupBuy'
import { cardCodes } from '../../cards/cards'
import { cutPage, ok, type Area, type Handler, type World } from '../../practice'
import { goodsOfCode } from '../../sales/goods'

const success = (data: unknown = null) => ok({ result: 'success', message: '', data })
/** A refusal comes with status 200 as well. */
const failure = (message: string) => ok({ result: 'fail', message, data: null })

const voucherOf = (code: string) => vouchers.find(one => one.code === code)
/**
 * The state of the order is not looked at, so a voucher counts as used whether its order is
 * pending, paid or refused.
 */
const isRedeemed = ({ groupBuyOrders }: World, code: string) =>
  groupBuyOrders.some(({ dyGrouponCode }) => dyGrouponCode === code)

const checkVoucher: Handler = ({ fields }, world) => {
  // Either the code or the link behind the QR code identifies a voucher. From here on its own code
  // is used, because orders store that and not the link.
  const voucher = vouchers.find(({ code, link }) => code === fields.dyGrouponCode || link === fields.shortUrl)
  if (!voucher) return failure('团购券码无效，请核对后重试')
  if (isRedeemed(world, voucher.code)) return failure('该团购券已核销')
  // The order_id is the voucher code, and verify expects it back inside paramJson.
  return success({ amount: voucher.amount, json: { order_id: voucher.code, sku_name: 'Karsto蓄电池团购券', count: 1 } })
}

/** Why no voucher can be redeemed with this battery. */
function problemOfBattery({ groupBuyOrders }: World, { batteryCode, goodsSku }: Record<string, string>) {
  if (goodsOfCode(batteryCode)?.sku !== goodsSku) return '电池条码与商品不符'
  // An empty string means no problem, and both callers test it as false.
  return groupBuyOrders.some(order => order.batteryCode === batteryCode) ? '该电池已关联其他团购券' : ''
}

const checkBattery: Handler = ({ fields }, world) => {
  const problem = problemOfBattery(world, fields)
  return problem ? failure(problem) : success()
}

/**
 * An order may have been added since the earlier checks, so they run again. addOrder comes after
 * every refusal, so a failed attempt leaves no order behind.
 */
const verify: Handler = ({ fields }, world) => {
  const { dyGrouponCode, verificationAmount, paramJson } = fields
  const voucher = voucherOf(dyGrouponCode)
  // The voucher is tested first, so paramJson is parsed only for a known code.
  if (!voucher || JSON.parse(paramJson).order_id !== voucher.code) return failure('团购券码无效，请核对后重试')
  if (isRedeemed(world, dyGrouponCode)) return failure('该团购券已核销')
  const problem = problemOfBattery(world, fields)
  if (problem) return failure(problem)
  if (Number(verificationAmount) !== voucher.amount) return failure('核销金额不符')
  if (!fields.carImgId || !fields.batteryImgId) return failure('请上传照片')
  // Takes the user id out of the answer; the stored order is not changed by this.
  const { userId: _, ...order } = addOrder(world, fields.userId, fields)
  return success({ ...order, haveWarrantyCard: hasCard(world, order.batteryCode) })
}

const list: Handler = ({ fields }, { groupBuyOrders }) => {
  const own = groupBuyOrders.filter(({ userId }) => userId === fields.userId)
  // Both sides become strings so that a status of 2 matches a type of "2" from the form.
  const inState = (status: unknown) => own.filter(order => String(order.status) === String(status))
  const sum = (orders: GroupBuyOrder[]) =>
    orders.reduce((all, { verificationAmount }) => all + verificationAmount, 0).toFixed(2)
  const found = inState(fields.type)
  // The three sums cover all of the user's orders, whichever state is asked for, and the total is
  // counted before the page is cut. A state without orders sums to "0.00".
  return success({
    list: cutPage(found, { page: fields.curPage }),
    totalCount: found.length,
    noGrantAmount: sum(inState(2)),
    grantAmount: sum(inState(1)),
    dontGrantAmount: sum(inState(3)),
  })
}

const detail: Handler = ({ fields }, { groupBuyOrders }) => {
  // Another user's order gets the same answer as an unknown number.
  const order = groupBuyOrders.find(
    ({ dyGrouponOrderId, userId }) => dyGrouponOrderId === fields.dyGrouponOrderId && userId === fields.userId,
  )
  return order ? success(order) : failure('订单不存在')
}

const page = '/activity/DY'
const as = 'shop'

export default {
  title: '抖音团购券核销',
  after: ['sales/records', 'afterSale/orders', 'cards'],
  start: addGroupBuySamples,
  endpoints: {
    'battery dyApp/checkDyGrouponCode': checkVoucher,
    'battery dyApp/checkBatteryCode': checkBattery,
    'battery dyApp/verify': verify,
    'battery dyApp/queryGrouponList': list,
    'battery dyApp/queryGrouponDetail': detail,
  },
  links: [
    { text: '抖音团购券核销', as, page: `${page}/krqList` },
    { text: '核销团购券', as, page: `${page}/verification` },
    { text: '待发放的订单', as, page: `${page}/detail?dyGrouponOrderId=${sampleOrders.pending}` },
    { text: '已发放的订单', as, page: `${page}/detail?dyGrouponOrderId=${sampleOrders.paid}` },
    { text: '不发放的订单', as, page: `${page}/detail?dyGrouponOrderId=${sampleOrders.refused}` },
    {
      text: '团购码核销成功',
      as,
      page: `${page}/success`,
      handOver: {
        successInfo: {
          orderNo: 'TG202612200014',
          dyGrouponCode: vouchers[0].code,
          verificationAmount: vouchers[0].amount,
          batteryCode: cardCodes.plain,
          haveWarrantyCard: false,
          dyGrouponOrderId: sampleOrders.pending,
        },
      },
    },
  ],
  codes: vouchers.map(({ link, code, amount }) => ({ text: `团购券 ${code}（${amount}元）`, code: link })),
} satisfies Area
