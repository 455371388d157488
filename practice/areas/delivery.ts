import { cutPage, done, ok, no, refused, type Area, type Handler, type Link } from '../practice'
import { changes } from '../cloud/changes'
import { labelAddress, labelled } from '../cloud/goods'
import { shopPage, workerPage } from '../cloud/handOverPages'
import { holds, jobDetail, jobRow, listJobs, returnDetail, type Job } from '../cloud/jobs'
import { cloudPeople, dealerById, personById, personRow, subProviderRow, subProvidersOf } from '../cloud/people'
import { addPhotos } from '../cloud/photos'
import { reasons } from '../cloud/reasons'
import { sampleJobs } from '../cloud/samples'

const list =
  (kind: Job['kind']): Handler =>
  ({ call }, world) =>
    done({ dataKey: cutPage(listJobs(world, kind, call!), call!).map(jobRow) })

const read =
  (detail: (job: Job) => unknown): Handler =>
  ({ call }, { jobs }) => {
    const job = jobs.get(String(call!.dId))
    return job ? done(detail(job)) : refused('订单不存在')
  }

/** Jobs that still have to be done. */
const countOpen: Handler = ({ call }, { jobs }) => {
  const open = [...jobs.values()].filter(
    job =>
      job.kind === 'delivery' && holds(job, call!) && !['70', '80'].includes(job.detail.tradeDistributeInfo.dStatus!),
  )
  return done({ c_peisong: String(open.length) })
}

const matches = (words: unknown) => (row: object) =>
  Object.values(row).some(value => String(value).includes(String(words ?? '').trim()))

const person: Handler = ({ call }, world) => {
  const user = personById(world, call!.userId)
  return user ? done(personRow(world, user)) : refused('用户不存在')
}

const findBattery: Handler = ({ call }) =>
  done({ Data: labelled.find(({ QrCode }) => QrCode === call!.qrCode) ?? '没有查询到该电池，请核对电池码' })

/** What a sub-provider needs to get the order anew. */
const order: Handler = ({ call }, { jobs }) => {
  const found = [...jobs.values()].find(({ detail }) => detail.orderInfo.orderId === String(call!.orderId))
  if (!found) return refused('订单不存在')
  const { orderInfo, tradeDistributeInfo, orderDeliveryInfo, orderGoodsList } = found.detail
  return done({
    orderdto: orderInfo,
    orderGoods: orderGoodsList.map(({ sku }) => ({ orderCarMatchGoodsSku: sku })),
    tradeDistribute: tradeDistributeInfo,
    delivery: { orderDeliveryId: `2${found.dId}`, ...orderDeliveryInfo },
    settlementTemplateId: '31',
  })
}

/** Keeps the signature of an agreement with the provider's account. */
const sign =
  (photo: 'd_qz_img' | 'd_hh_img', field: string): Handler =>
  ({ call }, world) => {
    const account = dealerById(world, call!.dId)?.accounts.qorda
    if (!account) return refused('服务商不存在')
    account[photo] = String(call![field])
    return done({ id: account[photo] })
  }

const job = (text: string, path: string, as = 'provider'): Link => ({ text, as, page: `/cloud/pages/${path}` })

export default {
  title: '配送与救援',
  accounts: cloudPeople,
  dictionaries: {
    'order ORDER_SOURCE': ['京东', '天猫', '苏宁', '拼多多', '抖音'],
    'order CAR_USE_TYPE': ['家用', '营运', '出租', '网约车', '货运', '工程', '农用', '公务', '其他'],
    'order CAR_SIMPLE_AREA': [...'京津冀晋蒙辽吉黑沪苏浙皖闽赣鲁豫鄂湘粤桂琼渝川贵云藏陕甘青宁新'],
    'order MODEL_MATCH_ERROR': [
      ['0', '车型适配有问题'],
      ['1', '型号适配有问题'],
      ['2', '排量错误'],
      ['3', '图片与实物不符'],
    ],
  },
  start(world) {
    addPhotos(world)
    world.jobs ??= sampleJobs(world)
  },
  endpoints: {
    'order distribute.frame.service/queryTradeDistributeListByKeyWordsForNewVersionMini': list('delivery'),
    'order distribute.frame.service/queryTradeDistributeListForCPICMini': list('rescue'),
    'order distribute.frame.service/queryTradeDistributeListByKeyWordsForNewVersion': list('return'),
    'order distribute.frame.service/queryDistributeOrderDetailMini': read(jobDetail),
    'order distribute.frame.service/queryDistributeOrderCPICMini': read(jobDetail),
    'order distribute.frame.service/queryDistributeRefundOrderDetail': read(returnDetail),
    'order distribute.frame.service/queryDistributeTotalNumByCategory': countOpen,
    'order distribute.frame.service/queryRescueOptionList': () => done(reasons),
    'order distribute.frame.service/dealerRefusedOrderList': read(({ refusedBy }) =>
      refusedBy.map(toDistributeUserId => ({ toDistributeUserId })),
    ),
    'battery userIntegralService/checkOrder': ({ fields }, { jobs }) => {
      const found = jobs.get(fields.dId)
      return found ? ok({ urlType: found.kind === 'rescue' ? '8' : '7' }) : no('订单不存在')
    },

    'order dealer.frame.dealer/queryDealerListBydPid': ({ call }, world) =>
      done(subProvidersOf(world, call!.dPid).map(subProviderRow).filter(matches(call!.searchValue))),
    'order auto.frame.base/getBaseUserByUserId': person,
    'order electronicWarranty.service/queryBarcodeSku': findBattery,
    'order order.base.service/queryTradeOrderByOrderIdForDistribute': order,
    'order dealer.frame.dealer/addDealerQzImg': sign('d_qz_img', 'qzImg'),
    'order dealer.frame.dealer/addDealerHHimg': sign('d_hh_img', 'hhImg'),
    ...changes,

    'order app/delivery/delivery.zds.jsp': shopPage,
    'order app/delivery/delivery.psy.jsp': workerPage,
  },
  links: [
    job('救援单', 'rescueList/rescueList'),
    job('救援单（员工）', 'rescueList/rescueList', 'employee'),
    job('配送单（终端商）', 'DistributionList/DistributionList', 'shop'),
    job('线上订单服务商须知', 'deliver/agreement'),
    job('服务商协议', 'deliver/agreementFWS'),
    job('配送：新订单', 'DistributionList/Distrlidet?dId=700101'),
    job('配送：待出发', 'DistributionList/Distrlidet?dId=700150'),
    job('配送：安装中', 'DistributionList/Distrlidet?dId=700165'),
    job('配送：派单', 'DistributionList/staffList?dealerid=500101&dId=700101&dStatus=0'),
    job('配送：转单', 'DistributionList/selectZDS?dealerId=500101&orderId=1700103&dId=700103&dStatus=0'),
    job('配送：出发', 'DistributionList/deliveryin?dId=700150'),
    job('配送：安装', 'DistributionList/instain?dId=700165&orderId=1700165&order_source=30'),
    job('救援：新订单', 'rescueList/rescueDet?dId=800101'),
    job('救援：待出发', 'rescueList/rescueDet?dId=800150'),
    job('救援：已到达', 'rescueList/rescueDet?dId=800165'),
    job('救援：出发', 'rescueList/rescueStart?dId=800150'),
    job('救援：途中', 'rescueList/rescueStart?dId=800160'),
    job('救援：施救', 'rescueList/rescueIng?dId=800165'),
    job('售后退货', 'afterSale/index'),
    job('搜索退货单', 'afterSale/search'),
    job('订单系统的网页', 'psH5/psd?url=app/carModels/carSearch.html'),
    job('退货单', 'afterSale/detail?dId=900101'),
  ],
  codes: labelled.map(({ QrCode, InvType }) => ({ text: `${InvType}，电池码 ${QrCode}`, code: labelAddress(QrCode) })),
} satisfies Area
