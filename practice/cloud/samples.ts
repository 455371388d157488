/*
 * Builds the jobs that a practice world starts with. Three tables, for deliveries, rescues and
 * returns, map a job id to a short Sample, and makeJob turns each into a full job. It fills in
 * defaults, passes the job through handOver and assign as the real steps would, and then sets the
 * state and the step times itself. Times are counted back from the present, so the tables are
 * functions that work out their values when sampleJobs calls them.
 */
import type { JobOrder, JobReceiver, OrderRescue } from '@/cloud/jobs/records'
import { serverTime } from '@/common/values/dates'
import { lately, timeText, type World } from '../practice'
import { idsOf } from '../users'
import { goods, type Goods } from './goods'
import type { Job, JobDetail, JobInfo, Refund } from './jobs'
import { photoId } from './photos'
import { assign, handOver } from './steps'

/**
 * Of the ids in each of these, dealer says which firm holds a job and dealerUser which person does
 * it. Mixing them up makes the lookups in handOver and assign miss.
 */
const provider = idsOf('100101')
const employee = idsOf('100102')
const transferPoint = idsOf('100103')
const shop = idsOf('100201')
/** A sub-provider of level 13. */
const subProvider = idsOf('100104')

/**
 * The address is one array of five parts, from province down to street, so that wuhan can fill in
 * the first two. Latitude comes before longitude, both as text.
 */
const at = (
  [receiverName, receiverMobile]: [string, string],
  [receiverState, receiverCity, receiverDistrict, receiverTown, receiverAddress]: string[],
  receiverLat: string,
  receiverLng: string,
): JobReceiver => ({
  receiverName,
  receiverMobile,
  receiverState,
  receiverCity,
  receiverDistrict,
  receiverTown,
  receiverAddress,
  receiverLat,
  receiverLng,
})

const wuhan = (district: string, town: string, address: string) => ['湖北省', '武汉市', district, town, address]

/**
 * A sample without a customer gets one by its id modulo the length: 700106 % 5 is 1, which is 许雅琴.
 * Adding an entry changes who gets which job, and unplaced needs the one at index 4.
 */
const customers = [
  at(
    ['林晓东', '13900000101'],
    wuhan('江岸区', '大智街道', '中山大道 1004 号地下停车场 B2-117'),
    '30.59951',
    '114.29642',
  ),
  at(
    ['许雅琴', '13900000102'],
    wuhan('武昌区', '中南路街道', '武珞路 456 号新时代商务中心东门'),
    '30.53837',
    '114.33201',
  ),
  at(['马俊', '13900000103'], wuhan('江汉区', '民意街道', '建设大道 568 号新世界国贸大厦'), '30.60214', '114.27033'),
  at(
    ['曾国栋', '13900000104'],
    wuhan('洪山区', '珞南街道', '珞喻路 152 号华中师大北门旁停车位'),
    '30.52106',
    '114.36247',
  ),
  at(['谢婷', '13900000105'], wuhan('汉阳区', '晴川街道', '晴川大道 38 号'), '30.55463', '114.28155'),
]

const shanghai = at(
  ['沈佳怡', '13900000106'],
  ['上海市', '上海市', '浦东新区', '陆家嘴街道', '世纪大道 100 号地下三层 C 区'],
  '31.23637',
  '121.50513',
)
const farAway = at(
  ['买买提·阿布都热合曼（车主弟弟代收）', '13900000107'],
  wuhan('黄陂区', '木兰乡', '木兰山风景区南门停车场往东三百米，景区派出所对面农家乐院内，到了请先打电话再进院'),
  '31.10284',
  '114.39126',
)
/** Nobody put it on the map. */
const unplaced = { ...customers[4], receiverLat: '0', receiverLng: '0' }

/**
 * What sets a sample apart from the defaults in makeJob. State and age are required, the rest is
 * optional.
 */
export interface Sample {
  /**
   * Left out in the tables, as sampleJobs sets it by the table that the sample is in.
   */
  kind?: Job['kind']
  /**
   * A number here for comparing, stored as text in dStatus.
   */
  state: number
  /** Minutes since the job was dispatched. */
  age: number
  /**
   * Keys of the goods table with their counts; without it the job has one agm60.
   */
  goods?: [Goods, number][]
  customer?: JobReceiver
  /** The sub-provider it was handed to. */
  handedTo?: string
  /** Who does it. */
  worker?: string
  /**
   * The provider that got the job, the one with id 100101 unless given.
   */
  dealerId?: string
  order?: Partial<JobOrder>
  /**
   * Merged after the handover, the assignment and the step times, so it can overrule what they
   * set.
   */
  info?: Partial<JobInfo>
  /**
   * Used for rescues only, as refund is for returns only.
   */
  rescue?: Partial<OrderRescue>
  refund?: Partial<Refund>
  /**
   * Replaces whole top-level parts of the detail, with no deeper merge: an orderGoodsList given
   * here takes the place of the one made from goods.
   */
  more?: Partial<JobDetail>
}

/** When each step was done, in minutes after the job was dispatched, and the state from which on it has been. */
const steps: [keyof JobInfo, state: number, minute: number][] = [
  ['dAcceptTime', 10, 10],
  ['dDistributeTime', 60, 24],
  ['dArriveTime', 65, 52],
  ['dInstallTime', 65, 53],
  ['dInstallFinishTime', 80, 95],
]

/** The age of a job that was ordered then. */
export const ageOf = (ordered: string) => (Date.now() - serverTime(ordered)) / 60_000 - 18

/**
 * Builds the job as if just dispatched, moves it to its holder and worker, and then overwrites the
 * state and times that those moves left behind.
 */
export function makeJob(world: World, dId: string, sample: Sample): Job {
  const { kind = 'delivery', state, age, goods: ordered = [['agm60', 1]], handedTo, worker } = sample
  // Turns minutes after dispatch into a time: for an age of 33, minute 10 is 23 minutes ago and
  // minute 90 is 57 minutes ahead. Negative minutes lie before the dispatch, such as -18 for the
  // order itself, the same 18 that ageOf subtracts.
  const since = (minute: number) => timeText(Date.now() - (age - minute) * 60_000)
  // In states 0 and 5 nobody has agreed a time with the customer, so contactTime and dServiceTime
  // start out empty.
  const isNew = state <= 5
  const job: Job = {
    dId,
    kind,
    dealerId: sample.dealerId ?? provider.dealer,
    refusedBy: [],
    detail: {
      orderInfo: {
        orderId: `1${dId}`,
        orderNo: `VD${since(0).replace(/\D/g, '').slice(2, 8)}${dId}`,
        orderOutId: `3025${dId}8871`,
        orderPlatform: 'TB',
        storeChannel: 'ZY',
        orderSource: '30',
        orderStatus: '20',
        orderTimeType: '3',
        payType: '2',
        orderPayment: '658',
        orderStartTime: since(-18),
        contactTime: isNew ? '' : since(6),
        deliveryType: '1',
        orderRemark: '',
        storeRemark: '',
        ...sample.order,
      },
      tradeDistributeInfo: {
        dProcessStatus: '1',
        dTransferStatus: '',
        dSubDealerId: '',
        dDistributeUserId: '',
        dServiceTime: isNew ? '' : since(90).slice(0, 17) + '00',
        dAddTime: since(0),
        dShipPrice: '0',
        dExt1: '',
        dExt6: '',
        soSettlementPrice: '85',
        terminalSettlementPrice: '70',
        adjustSettlementPrice: '0',
        distributeSettlementTotalprice: '85',
      },
      orderDeliveryInfo: sample.customer ?? customers[Number(dId) % customers.length],
      TradeDistributeDelivery: null,
      orderGoodsList: ordered.map(([name, count]) => ({
        ...goods[name],
        orderNeedSendSumCount: String(count),
        refundedGoodsNum: '0',
        sdSkuCount: '',
      })),
      orderRefundPayment: '0',
      hhdOrder: null,
      hhdGoods: [],
      settlementOrder: null,
      tradeOrderDistribution: null,
      totalOldPrice: '0',
      ...(kind === 'rescue' && { orderRescue: { orderId: `1${dId}`, ...sample.rescue } }),
      ...sample.more,
    },
    ...(kind === 'return' && {
      refund: {
        refundNo: `TH${dId}`,
        refundReasonInfo: '型号与车辆不匹配',
        refundRemark: '',
        addTime: since(-30),
        refundAmount: '658',
        message: '',
        ...sample.refund,
      },
    }),
  }
  // The handover has to come first. It clears the worker, so after assign it would undo the
  // assignment. In turn, assign keeps the sub-provider only if the worker belongs to it, which is
  // how 700153 can have both.
  if (handedTo) handOver(world, job, handedTo)
  if (worker) assign(world, job, worker)
  const info = job.detail.tradeDistributeInfo
  // This has to follow the moves, since handOver leaves the state at 5 and assign at 50, whatever
  // the sample asks for.
  info.dStatus = String(state)
  // Every step time is written, also the empty ones, which wipes the acceptance time that assign
  // sets to now. In state 60 at age 44, acceptance was 34 minutes ago, distribution 20 minutes
  // ago, and the other three are empty.
  for (const [time, from, minute] of steps) {
    // State 70 is above most of the thresholds, but such a job stopped early, so it keeps just the
    // acceptance time, whose threshold is 10.
    const isDone = state >= from && !(state === 70 && from > 10)
    // The cap at the age keeps steps out of the future: a job of age 8 was accepted now, not two
    // minutes from now.
    Object.assign(info, { [time]: isDone ? since(Math.min(minute, age)) : '' })
  }
  // This comes last so that a sample has the final word: 700153 sets dTransferStatus back to 1
  // after assign made it 2.
  Object.assign(info, sample.info)
  // A finished delivery needs a worker, or a tradeOrderDistribution in more: the field starts as
  // null, and assign is what fills it. Without either, this line throws.
  if (kind === 'delivery' && state === 80)
    job.detail.tradeOrderDistribution!.installPhoto = [
      photoId('预检图片'),
      photoId('电池二维码'),
      photoId('车牌'),
      photoId('安装完成'),
    ]
  return job
}

const ka = { storeChannel: 'KA', orderPlatform: 'OTHER' }
/**
 * Spread into a sample, this makes the provider's own user the worker.
 */
const mine = { worker: provider.dealerUser }
/**
 * In minutes, like the ages: 1440.
 */
const day = 24 * 60

/**
 * From 700110 on, the last two digits start from the state: 700150 to 700154 are in 50, 700165 to
 * 700169 in 65. It is a function because timeText() and ageOf(lately(2)) would otherwise keep the
 * values they had on loading.
 */
const deliveries = (): Record<string, Sample> => ({
  700001: {
    state: 0,
    age: 7,
    dealerId: transferPoint.dealer,
    customer: at(
      ['耿立新', '13900000199'],
      ['河北省', '石家庄市', '裕华区', '', '塔北路 105 号'],
      '38.0213',
      '114.5286',
    ),
  },
  700101: { state: 0, age: 4, order: { orderTimeType: '1', storeRemark: '车主赶时间，请优先安排' } },
  700102: {
    state: 0,
    age: 12,
    customer: shanghai,
    order: { orderSource: '10', orderPlatform: 'JD', orderRemark: 'Zolvar 到了打电话，Zolvar 车停在 C 区' },
  },
  700103: {
    state: 0,
    age: 21,
    goods: [
      ['agm80', 1],
      ['efb', 1],
    ],
    order: { payType: '1', orderPayment: '1358.6', contactTime: timeText(), storeRemark: '货到付款，请带收款码' },
    more: { orderRefundPayment: '100.2' },
  },
  700104: {
    state: 0,
    age: 55,
    customer: farAway,
    goods: [['set', 12]],
    order: {
      orderPayment: '128653.55',
      orderRemark: '车队一次换十二块，周末不方便，请提前一天约时间；开票抬头写武汉木兰湖旅游运输有限责任公司',
    },
    info: {
      soSettlementPrice: '12860.5',
      distributeSettlementTotalprice: '13120.5',
      dShipPrice: '260',
      dExt1: '2',
      dExt6: '超出 30 公里',
    },
  },
  700105: { state: 5, age: 70, handedTo: shop.dealer },
  700106: { state: 5, age: 75, ...mine, info: { dServiceTime: '' } },
  700107: { state: 5, age: 82, worker: employee.dealerUser },
  700108: { state: 0, age: 15, dealerId: subProvider.dealer },
  700110: { state: 10, age: 90, ...mine },
  700120: { state: 20, age: 95, worker: employee.dealerUser },
  700130: { state: 30, age: 100, handedTo: shop.dealer },
  700150: { state: 50, age: 33, ...mine, order: { orderPlatform: 'SN' } },
  700151: { state: 50, age: 100, worker: employee.dealerUser },
  700152: {
    state: 50,
    age: 47,
    ...mine,
    order: ka,
    more: { totalOldPrice: '45' },
    info: { distributeSettlementTotalprice: '130' },
  },
  700153: { state: 50, age: 61, handedTo: shop.dealer, worker: shop.dealerUser, info: { dTransferStatus: '1' } },
  700154: { state: 50, age: 52, ...mine, customer: unplaced },
  700160: {
    state: 60,
    age: 44,
    ...mine,
    more: {
      TradeDistributeDelivery: {
        deliveryId: '610160',
        receiverAddress: '湖北省武汉市江岸区沿江大道 160 号江滩二期停车场',
        receiverLat: '30.59312',
        receiverLng: '114.30287',
      },
    },
  },
  700161: { state: 60, age: 50, worker: employee.dealerUser },
  700162: { state: 60, age: 240, ...mine, info: { dProcessStatus: '2' } },
  700165: { state: 65, age: 66, ...mine, order: { lpOrderId: 'LP20260165' } },
  700166: { state: 65, age: 71, ...mine, order: { ...ka, orderSource: '138' }, goods: [['efb', 1]] },
  700167: {
    state: 65,
    age: 84,
    ...mine,
    order: { storeRemark: '三块中退了一块' },
    more: {
      orderRefundPayment: '658',
      orderGoodsList: [{ ...goods.agm60, orderNeedSendSumCount: '3', refundedGoodsNum: '1', sdSkuCount: '2' }],
    },
  },
  700168: { state: 65, age: 88, worker: employee.dealerUser },
  700169: { state: 65, age: 2 * day, ...mine, order: { orderStatus: '50' } },
  700170: { state: 70, age: 3 * day },
  700180: {
    state: 80,
    age: ageOf(lately(2)),
    ...mine,
    more: { settlementOrder: { soShipType: '4', soShipPrice: '30', sxbtPrice: '10' }, totalOldPrice: '62.5' },
    info: { adjustSettlementPrice: '-5', distributeSettlementTotalprice: '182.5' },
  },
  700181: {
    state: 80,
    age: 6 * day,
    worker: employee.dealerUser,
    info: { dHhJxsId: provider.dealer, soSettlementPrice: '0' },
    more: {
      hhdOrder: { fw_amount: '30', price1: 5, price2: 0, price6: -10, goods_num: 2, hh_status_name: '待还货' },
      hhdGoods: ['agm60', 'agm60', 'efb'].map(name => ({
        fgk_goods_name: goods[name as Goods].goodsName,
        fgk_goods_sku: goods[name as Goods].sku,
      })),
    },
  },
  700182: { state: 80, age: 9 * day, handedTo: shop.dealer, worker: shop.dealerUser, order: { orderStatus: '0' } },
})

/**
 * The price is a default too, since later keys in a rescue win: 800181 puts 12860.5 in its place.
 */
const car = (vehicleNo: string, vin: string, adapterGoodsName = 'Karsto启停蓄电池 AGM60-L2 12V60Ah') => ({
  vehicleNo,
  vin,
  adapterGoodsName,
  adapterGoodsPrice: '758',
})
/**
 * Several rescues share a car. That works because makeJob spreads it into a new orderRescue, so
 * the rescueName that assign writes stays with one job.
 */
const cars = [
  car('鄂A·5K782', 'LSVNV2182E2100078'),
  car('鄂A·D19306', 'LFV3A23C5J3019306', 'Orvel免维护蓄电池 55D23L 12V65Ah'),
  car('鄂K·72Q15', 'LGBH52E04KY725150'),
]
/**
 * Goes into the rescues in states 60, 65 and 80, where somebody has set out.
 */
const rescuer = { rescueVehicleNo: '鄂A·JY119' }
/**
 * Every finished rescue has these six pictures, whatever its completeType.
 */
const jumpStart = {
  imgBill: photoId('服务确认单'),
  imgVehicle: photoId('车牌号'),
  imgVin: photoId('车架号'),
  imgPart: photoId('局部搭电'),
  imgWhole: photoId('全车搭电'),
  imgBoard: photoId('仪表盘亮起'),
}
/**
 * Used whole by 800181; 800182 sets only imgBattery of these, next to its second set of pictures.
 */
const newBattery = {
  imgCard: photoId('质保卡'),
  imgPayment: photoId('付款凭证'),
  imgBattery: photoId('新电池'),
}

/**
 * New jobs have no service time by default, so 800102 brings one through info, 40 minutes ahead
 * with the seconds set to 00. The battery change of 800182 began 7 days ago and ended 40 minutes
 * later, about a day after the job's dispatch 8 days ago.
 */
const rescues = (): Record<string, Sample> => ({
  800101: { state: 0, age: 3, rescue: cars[0], order: { orderRemark: '车灯忘关，打不着火' } },
  800102: {
    state: 0,
    age: 9,
    rescue: cars[1],
    customer: farAway,
    order: { payType: '1', contactTime: timeText() },
    info: { dServiceTime: timeText(Date.now() + 40 * 60_000).slice(0, 17) + '00' },
  },
  800105: { state: 5, age: 16, rescue: cars[2], handedTo: shop.dealer },
  800106: { state: 5, age: 18, rescue: cars[1], worker: employee.dealerUser },
  800110: { state: 10, age: 60, rescue: cars[2], ...mine },
  800120: { state: 20, age: 62, rescue: cars[1], worker: employee.dealerUser },
  800130: { state: 30, age: 64, rescue: cars[0], handedTo: shop.dealer, worker: shop.dealerUser },
  800150: { state: 50, age: 14, rescue: cars[0], ...mine },
  800151: { state: 50, age: 19, rescue: cars[1], worker: employee.dealerUser },
  800152: {
    state: 50,
    age: 22,
    rescue: cars[2],
    handedTo: shop.dealer,
    worker: shop.dealerUser,
    info: { dTransferStatus: '1' },
  },
  800160: { state: 60, age: 31, rescue: { ...cars[2], ...rescuer }, ...mine },
  800161: { state: 60, age: 35, rescue: { ...cars[0], ...rescuer }, worker: employee.dealerUser },
  800162: { state: 60, age: 300, rescue: { ...cars[1], ...rescuer }, ...mine, info: { dProcessStatus: '2' } },
  800165: { state: 65, age: 58, rescue: { ...cars[1], ...rescuer }, ...mine },
  800166: {
    state: 65,
    age: 63,
    rescue: { ...cars[0], ...rescuer, payStatus: '10', imgBill: photoId('服务确认单') },
    ...mine,
  },
  800167: { state: 65, age: 67, rescue: { ...cars[2], ...rescuer }, worker: employee.dealerUser },
  800170: { state: 70, age: day, rescue: { ...cars[0], cancleReson: '车主已自行处理' }, ...mine },
  800180: { state: 80, age: 2 * day, rescue: { ...cars[0], ...rescuer, ...jumpStart, completeType: '1' }, ...mine },
  800181: {
    state: 80,
    age: 5 * day,
    rescue: {
      ...cars[1],
      ...rescuer,
      ...jumpStart,
      ...newBattery,
      imgOther: `${photoId('其他补充')},${photoId('安装完成')}`,
      completeType: '4',
      adapterGoodsPrice: '12860.5',
    },
    worker: employee.dealerUser,
  },
  800182: {
    state: 80,
    age: 8 * day,
    rescue: {
      ...cars[2],
      ...rescuer,
      ...jumpStart,
      completeType: '5',
      changeBatteryStartTime: timeText(Date.now() - 7 * day * 60_000),
      changeBatteryFinishTime: timeText(Date.now() - (7 * day - 40) * 60_000),
      imgBattery: photoId('新电池'),
      imgBillr: photoId('服务确认单'),
      imgVehicler: photoId('车牌号'),
      imgWholer: photoId('全车搭电'),
      imgOtherr: photoId('其他补充'),
    },
    ...mine,
  },
  // Too old for a battery change.
  800183: { state: 80, age: 40 * day, rescue: { ...cars[1], ...rescuer, ...jumpStart, completeType: '2' }, ...mine },
})

/**
 * Returns come in states 50 and 80 only, the two that returnTabs has a tab of its own for.
 */
const returns = (): Record<string, Sample> => ({
  900101: {
    state: 50,
    age: 5 * 60,
    ...mine,
    order: { orderPlatform: 'JD' },
    refund: { refundRemark: '买错型号，电池没有拆封', message: '请下午三点以后来取，谢谢' },
  },
  900102: {
    state: 50,
    age: 8 * 60,
    worker: employee.dealerUser,
    customer: farAway,
    goods: [
      ['set', 2],
      ['efb', 1],
    ],
    order: { payType: '1' },
    refund: { refundAmount: '12860.5', refundReasonInfo: '商品与描述不符' },
  },
  900103: { state: 50, age: day, handedTo: shop.dealer },
  900104: { state: 50, age: 2 * day, ...mine, info: { dProcessStatus: '2' }, order: { orderPlatform: 'SELF' } },
  900180: { state: 80, age: 4 * day, ...mine, order: { orderPlatform: 'SN', storeChannel: 'DS' } },
  900181: { state: 80, age: 9 * day, ...mine, order: { orderPlatform: 'orderCloud' } },
})

/** Jobs of every kind in every state, made anew so that their times are recent. */
export function sampleJobs(world: World) {
  // The kind is put after the sample's own keys, so the table decides it. Ids that look like
  // integers come out of Object.entries in ascending order, however the table is written. The
  // const assertion makes each pair a tuple, which the Map constructor needs for its types.
  const jobs = (samples: Record<string, Sample>, kind: Job['kind']) =>
    Object.entries(samples).map(([dId, sample]) => [dId, makeJob(world, dId, { ...sample, kind })] as const)
  // Ids must differ across the three tables, since a later entry would replace an earlier one; the
  // first digits 7, 8 and 9 keep them apart.
  return new Map([...jobs(deliveries(), 'delivery'), ...jobs(rescues(), 'rescue'), ...jobs(returns(), 'return')])
}
