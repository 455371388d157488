/*
 * Answers what a scanning page asks about batteries: single records, pallets, counts for a
 * transfer and a battery's history. It also keeps the consumer's details when a battery is
 * received, and serves a small page that switches the practice printer on. Lookups go through the
 * code in goodsHsNo, and a plain id is turned into that code first. Records are built from the
 * world's stockBatteries and transfers at the time of asking. The links and codes at the end come
 * from one sample load, so they fit together.
 */
import { batteryCode, type StockBattery } from '../../oldBatteries/stock'
import { loadOf, loadStatus } from '../../oldBatteries/transfers'
import { sampleLoad, sampleTransfers } from '../../oldBatteries/transferSamples'
import { signedIn, unitOf } from '../../oldBatteries/units'
import { no, ok, type Area, type Extension, type Handler, type World } from '../../practice'
import { printerCookie } from '../../printer/radio'
import { htmlPage, scriptValue } from '../../webPage'

/**
 * Merges an optional field into the type declared by the stock module. It exists for the type
 * checker alone; keepConsumer supplies the value.
 */
declare module '../../oldBatteries/stock' {
  interface StockBattery {
    /** The consumer who handed it in. */
    consumer?: { goodsSaleRecordName: string; goodsSaleRecordMobile: string; goodsSaleRecordAddress: string }
  }
}

const unknownBattery = '未查询到该电池'

const sampleConsumer = {
  goodsSaleRecordName: '王建国',
  goodsSaleRecordMobile: '13900000021',
  goodsSaleRecordAddress: '湖北省武汉市江岸区解放大道1208号',
}

/**
 * Flattens the consumer's fields into the battery's own, with the sample consumer standing in
 * where none was kept. The transfer's number is looked up from toId, and both are empty strings
 * for a battery on no transfer.
 */
function goodsRecord(world: World, { consumer = sampleConsumer, toId = '', ...battery }: StockBattery) {
  return { ...battery, ...consumer, toId, toNo: world.transfers.get(toId)?.toNo ?? '' }
}

const byCode = ({ stockBatteries }: World, code: string) => stockBatteries.find(battery => battery.goodsHsNo === code)

const one = (world: World, battery?: StockBattery) => (battery ? ok(goodsRecord(world, battery)) : no(unknownBattery))

/**
 * Compares the scanned ids with what is still to be stored. If five batteries of a type are
 * waiting and two of their ids were sent, the row reads 5 and 2; ids from elsewhere add nothing.
 */
const scannedCounts = signedIn(({ toId, goodsIds = '' }, world) => {
  if (!world.transfers.has(toId)) return no('转运单不存在')
  // Stored batteries leave the count, so a type disappears once its last one is in.
  const waiting = loadOf(world, toId).filter(battery => battery.goodsStatus !== loadStatus.stored)
  return ok(
    [...new Set(waiting.map(battery => battery.goodsType))].map(goodsTypeName => {
      const own = waiting.filter(battery => battery.goodsType === goodsTypeName)
      const scanGoodsNum = own.filter(battery => goodsIds.split(',').includes(battery.goodsId)).length
      return { goodsTypeName, inGoodsNum: own.length, scanGoodsNum }
    }),
  )
})

/** Told from the battery's records as they stand. */
const flowLog = signedIn(({ glGoodsHsNo }, world) => {
  const battery = byCode(world, glGoodsHsNo)
  // An unknown code gives an empty history, not a refusal.
  if (!battery) return ok([])
  const transfer = world.transfers.get(battery.toId ?? '')
  // The shipper comes first for a battery on a transfer; the unit in the battery's own record is
  // used when there is no transfer.
  const holder = transfer?.shipper ?? unitOf(world, battery.goodsRecordId)
  // Each step is a title, a text and a time. The texts are built even without a transfer and would
  // then contain "undefined", but such steps have no time and the filter below removes them.
  const steps = [
    ['回收入库', `${holder?.name ?? ''}回收入库`, battery.goodsReceiverTime],
    ['装车', `装入转运单${transfer?.toNo}`, transfer?.addTime],
    ['运输', `运往${transfer?.factory.name}`, transfer?.startTime],
    ['工厂入库', `${transfer?.factory.name}确认入库`, transfer?.settlement?.time],
  ]
  return ok(
    steps.filter(([, , time]) => time).map(([glInfo, glRemark, glAddTime]) => ({ glInfo, glRemark, glAddTime })),
  )
})

/**
 * Lets the usual handler receive the battery first, because the code needed to find it is in that
 * reply. The details then go onto the world's battery, where goodsRecord picks them up in place of
 * the sample consumer. If the reply has no data, nothing is kept; the reply itself is passed on
 * unchanged.
 */
const keepConsumer: Extension = async ({ fields }, world, next) => {
  const reply = await next<{ data?: { goodsHsNo: string } | null }>()
  const battery = reply.data && byCode(world, reply.data.goodsHsNo)
  const { goodsSaleRecordName = '', goodsSaleRecordMobile = '', goodsSaleRecordAddress = '' } = fields
  if (battery) battery.consumer = { goodsSaleRecordName, goodsSaleRecordMobile, goodsSaleRecordAddress }
  return reply
}

/**
 * The switch has no state on the server: the browser's cookie is the state. Ticking the box sets
 * the cookie for 30 times 86400 seconds, which is 30 days, and clearing it sets an age of 0, which
 * makes the browser delete it. The box is ticked on load only if the complete name and value are
 * found.
 */
const printerSwitch: Handler = () =>
  htmlPage(
    '练习打印机',
    `<main><section><h2>练习打印机</h2>
<p>打开后，这个浏览器里的应用不再找蓝牙设备：标签交给练习打印机，它把收到的指令和字节显示在页面上方。
<p><label><input type="checkbox"> 打开练习打印机</label></section>
<a class="button" href="/practice">返回练习后台</a></main>
<script>
  const cookie = ${scriptValue(printerCookie)}
  const box = document.querySelector('input')
  box.checked = document.cookie.split('; ').includes(cookie)
  box.onchange = () => (document.cookie = cookie + '; path=/; max-age=' + (box.checked ? 30 * 86400 : 0))
</script>`,
  )

const toId = sampleTransfers.toStore
const { pallet, onPallet, singles, otherPallet, onOtherOrder, onNoOrder } = sampleLoad
/**
 * Prepares a scanning session under the transfer's id. The pallet's batteries are listed along
 * with the pallet itself, and further ids stand for batteries scanned one by one.
 */
const run = (...more: string[]) => ({
  storageRuns: { [sampleTransfers.toStore]: { batteries: [...onPallet, ...more], pallets: [pallet] } },
})
/**
 * The page takes both the id and the code made from it, so the two cannot disagree. The mode is a
 * ready query part, such as tp=1.
 */
const details = (goodsId: string, mode: string) =>
  `/recycle/pages/oldBatLibrary/batDetails?goodsId=${goodsId}&goodsHsNo=${batteryCode(goodsId)}&${mode}`

export default {
  title: '旧电转运',
  after: ['oldBatteries', 'transfers/transfers'],
  endpoints: {
    'battery orderAppService/getGoods': signedIn(({ goodsHsNo }, world) => one(world, byCode(world, goodsHsNo))),
    'battery orderAppService/getGoodsListByTpNo': signedIn(({ goodsTpNo }, world) =>
      ok(
        world.stockBatteries
          .filter(battery => goodsTpNo && battery.goodsTpNo === goodsTpNo)
          .map(battery => goodsRecord(world, battery)),
      ),
    ),
    'battery orderAppService/getScanGoodsType': scannedCounts,
    'battery goodsAppController/queryGoodsInfoById': signedIn(({ goodsId }, world) =>
      one(world, byCode(world, batteryCode(goodsId))),
    ),
    'battery goodsAppController/queryGoodsLoglist': flowLog,
    'practice printer': printerSwitch,
  },
  extends: { 'battery goodsAppController/addReceiverGoodsFormConsumer': keepConsumer },
  links: [
    {
      text: '扫码入库：托盘',
      as: 'plant',
      page: `/recycle/pages/oldBatLibrary/tpList?tpNum=${pallet}&toId=${toId}`,
      handOver: run(),
    },
    { text: '扫码入库：电池', as: 'plant', page: details(singles[0], `toId=${toId}`), handOver: run(singles[0]) },
    {
      text: '扫码入库：核对数量',
      as: 'plant',
      page: `/recycle/pages/transAcc/ScanCodeStorage?toId=${toId}`,
      handOver: run(singles[0]),
    },
    { text: '旧电详情：扫码组托盘', as: 'provider', page: details('950009', 'tp=1') },
    { text: '旧电详情：打印条码', as: 'provider', page: details('950009', `dyewm=${batteryCode('950009')}`) },
    { text: '练习打印机：开关', href: '/practice/printer' },
  ],
  codes: [
    { text: '扫码入库：待入库转运单的托盘', code: pallet },
    ...singles.map((id, at) => ({ text: `扫码入库：待入库转运单的电池 ${at + 1}`, code: batteryCode(id) })),
    { text: '扫码入库：不在任何转运单上的电池', code: batteryCode(onNoOrder) },
    { text: '扫码入库：别的转运单的托盘', code: otherPallet },
    { text: '扫码入库：别的转运单的电池', code: batteryCode(onOtherOrder) },
  ],
} satisfies Area
