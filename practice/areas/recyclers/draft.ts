/*
 * Serves the steps by which a recycler drafts and submits a collection order: choosing or saving a
 * terminal, finding a bank branch, listing the paying factories and placing the order. Requests
 * that name a recycler pass through ofRecycler or an equal check in saveTerminal, so each caller
 * reaches its own data. The links at the end hand ready-made drafts to the form pages, built from
 * the same terminals, types and factories that the handlers use.
 */
import { typeRows, types } from '../../oldBatteries/catalogue'
import { listField, nextId } from '../../oldBatteries/fields'
import { signedIn } from '../../oldBatteries/units'
import { cutPage, no, ok, type Area, type Handler, type PracticeRequest, type World } from '../../practice'
import { banks, branchesIn } from '../../recyclers/banks'
import { placeOrder } from '../../recyclers/orders'
import { payingFactories, recyclerIds } from '../../recyclers/parties'
import { sampleRecyclerOrders } from '../../recyclers/samples'
import { findTerminal, sampleTerminals, terminalRow, terminalsOf, type Terminal } from '../../recyclers/terminals'

const notOwn = '无权操作其他回收商的数据'

/** For what a recycler may ask about itself only. */
const ofRecycler = (answer: (fields: Record<string, string>, world: World) => unknown) =>
  signedIn((fields, world, caller) => (fields.batteryUserId === caller.userId ? answer(fields, world) : no(notOwn)))

const terminals = ofRecycler((fields, world) => {
  const { batteryUserId, dgId, supplierType, dgNameInfo = '' } = fields
  // With an id the answer is a list of one or none, and the name filter and paging are skipped.
  if (dgId) {
    const found = findTerminal(world, batteryUserId, dgId, supplierType)
    return found ? ok([terminalRow(found)], { total: 1 }) : ok([], { total: 0 })
  }
  // An empty search text matches each name. The filter makes a new array, so reversing it leaves
  // the order of the stored terminals alone.
  const rows = terminalsOf(world, batteryUserId)
    .filter(({ dgName }) => dgName.includes(dgNameInfo))
    .reverse()
  // The total counts all matches, while terminalRow runs just for the page that is sent.
  return ok(cutPage(rows, fields).map(terminalRow), { total: rows.length })
})

const bankFields = ['dgBankContactName', 'dgBankNo', 'dgBankName'] as const
/**
 * A terminal of the recycler's own needs the bank data as well as these contact fields.
 */
const ownFields = ['dgName', 'dgContactName', 'dgMobile', 'dgAreaId', 'dgAddress', ...bankFields] as const

function saveTerminal({ fields, userId }: PracticeRequest, world: World) {
  // The form sends a bare object; the added brackets make it the list that listField reads, and
  // its first entry is used.
  const sent = listField<Terminal>(`[${fields.saleDealerBatterySupplier}]`)?.[0]
  if (!sent) return no('回收终端信息不完整')
  // The id in the sent data may be a number, so it is compared as a string.
  if (!userId || String(sent.dgBatteryUserId) !== userId) return no(notOwn)
  const stored = findTerminal(world, userId, sent.dgId, sent.supplierType)
  // An id must belong to a stored terminal; a terminal sent without one can be added as new.
  if (sent.dgId && !stored) return no('回收终端不存在')

  // Of a system outlet the recycler keeps only the bank data.
  const isOutlet = stored && stored.supplierType !== 1
  const needed = isOutlet ? bankFields : ownFields
  if (!needed.every(name => sent[name])) return no('回收终端信息不完整')
  // Coordinates are stored for the recycler's own terminals but not required. When missing they
  // become empty strings.
  const taken = isOutlet ? needed : ([...needed, 'dgLng', 'dgLat'] as const)
  const entries = Object.fromEntries(taken.map(name => [name, String(sent[name] ?? '')]))
  // An edit overwrites the taken fields in place, so the id, the number and the supplier type
  // stay.
  if (stored) Object.assign(stored, entries)
  else {
    // Ids are gathered from the terminals of every recycler, since they share one list and must
    // not repeat.
    const ids = world.recycleTerminals.map(terminal => terminal.dgId)
    const dgId = nextId(ids, 960001)
    // The number repeats the id: 960005 gives ZD960005. Supplier type 1 marks the terminal as the
    // recycler's own, which a later edit relies on to allow more than bank data.
    const added = { ...entries, dgId, dgNo: `ZD${dgId}`, supplierType: 1, dgBatteryUserId: userId }
    world.recycleTerminals.push(added as Terminal)
  }
  return ok()
}

const branches: Handler = ({ fields }) => {
  const { bank, bankKhh = '', province = '', city = '' } = fields
  // The bank just has to be a known one; the branches depend on province and city and are then
  // narrowed by the search text. An unknown bank gives an empty list.
  const names = banks.includes(bank) ? branchesIn(province, city).filter(name => name.includes(bankKhh)) : []
  return ok(
    cutPage(names, fields).map(bank_khh => ({ bank, bank_khh })),
    { total: names.length },
  )
}

const submit = ofRecycler((fields, world) => {
  const placed = placeOrder(world, fields)
  // A string from placeOrder is the reason for refusal; otherwise the result holds the order.
  if (typeof placed === 'string') return no(placed)
  const { brOrderId, brOrderNo, brPayPrice, brPayType, brAddTime } = placed.order
  return ok({ brOrderId, brOrderNo, brPayPrice, brPayType, brAddTime })
})

/** A line as the editor hands it to the form. */
export function draftLine(batteryType: string, price: string, count: string, actualPrice: string) {
  // The name must be one from the catalogue, or the destructuring throws.
  const { typeId } = typeRows.find(row => row.typeName === batteryType)!
  const byWeight = { calcType: 'ZL', calc_str: '按重量', calcTypeUnit: '元/吨' } as const
  return { type: typeId, typeId, batteryType, ...byWeight, price, count, actualPrice }
}

function links(world: World) {
  const link = (text: string, page: string, handOver?: Record<string, unknown>) => ({
    text,
    as: 'recycler',
    page: `/recycle/pages/tabBar/recycleOrder/${page}`,
    handOver,
  })
  const { own, outlet, withoutBank } = sampleTerminals
  const rowOf = (id: string) => terminalRow(terminalsOf(world, recyclerIds.recycler).find(({ dgId }) => dgId === id)!)
  // The amounts are price per ton times tons and are given, not computed: 8350 × 2.365 = 19747.75
  // and 9100 × 0.5 = 4550.
  const batteryList = [
    draftLine(types.above80, '8350', '2.365', '19747.75'),
    draftLine(types.eBike, '9100', '0.5', '4550'),
  ]
  const draft = { endUserInfo: rowOf(own), batteryList }
  // At least one paying factory must exist; the first is used.
  const [{ userId: factoryId, userName: factoryName }] = payingFactories(world)
  // The two lines add up to 24297.75. Of this 20000 falls within the limit, and the remaining
  // 4297.75 is the recycler's own payment. Changing a line above means changing these too.
  const amounts = { limitMoney: 20000, orderMoney: 24297.75, otherPrice: 20000, selfPayMoney: 4297.75 }
  const payInfo = { radioChkValue: '1', factoryId, factoryName, ...amounts }
  const orderSuccess = world.recyclerOrders.get(sampleRecyclerOrders.toReview)!.order
  return [
    link('新增回收订单：选择终端', 'selectEndUser?fromList=true'),
    link('回收终端', 'selectEndUser'),
    link('新增回收终端', 'addEndUser'),
    link('编辑回收终端：没有银行信息', `addEndUser?userId=${withoutBank}&supplierType=1`),
    link('编辑回收终端：系统网点', `addEndUser?userId=${outlet}&supplierType=2`, { openedTerminal: rowOf(outlet) }),
    link('查看回收终端', `addEndUser?userId=${own}&supplierType=1&toDetail=true`, { openedTerminal: rowOf(own) }),
    link('选择支行', `bankInfo?${new URLSearchParams({ bankName: banks[0], province: '湖北省', city: '武汉市' })}`),
    link('提交回收订单：空白', 'submitOrder'),
    link('提交回收订单', 'submitOrder?supplierType=1', { ...draft, payInfo }),
    link('回收旧电信息：新增', 'battertyInfo', draft),
    link('回收旧电信息：修改', 'battertyInfo?index=0', draft),
    link('选择支付方式', 'selPayWay', draft),
    link('回收订单提交成功', 'submitSuccess', { orderSuccess }),
  ]
}

/**
 * A terminal is saved here when the request's platform is HSS; other platforms go on to the next
 * handler.
 */
export default {
  title: '回收账号与授权回收商',
  after: ['oldBatteries', 'collection/choosers', 'recyclers/orders'],
  endpoints: {
    'sale couponService/queryDealerBatterySupplierList': terminals,
    'sale couponService/queryBankList': branches,
    'sale couponService/getRecycleFactoryList': ofRecycler((_fields, world) => ok(payingFactories(world))),
    'sale couponService/saveSaleDealerBatteryRecyclerOrderInfo': submit,
    'sale dic/list': ({ fields }) => ok(fields.key === 'bank' ? [{ dicValue: banks.join(',') }] : []),
  },
  extends: {
    'sale couponService/addDealerBatterySupplier': (request, world, next) =>
      request.fields.platform === 'HSS' ? saveTerminal(request, world) : next(),
  },
  links,
} satisfies Area
