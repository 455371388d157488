import { done, hoursAgo, refused, timeText, type Area, type Call, type Handler, type World } from '../practice'
import { photoId } from '../cloud/photos'
import { idsOf } from '../users'

interface Inspection {
  qualityId: string
  dealerId: string
  orderNo: string
  qualityStatus: string
  goodsName: string
  goodsCount: string
  addTime: string
  receiverName: string
  receiverMobile: string
  receiverAddress: string
  startTime?: string
  qualityTime?: string
  qualityResult?: string
  needChange?: string
  qualityImgs?: string
  qualityRemark?: string
}

declare module '../practice' {
  interface World {
    /** Batteries that providers look at for the maker, by their job's id. */
    inspections: Map<string, Inspection>
  }
}

const customers = [
  ['罗海峰', '13900000201', '湖北省武汉市江汉区新华路 218 号浦发银行大厦地下车库'],
  ['高雪', '13900000202', '湖北省武汉市洪山区珞喻路 1037 号'],
  ['李成（物业代联系）', '13900000203', '湖北省武汉市黄陂区盘龙城经济开发区巨龙大道 18 号佳海工业园二期 D 区 17 栋'],
]

function sampleInspections() {
  const done = {
    qualityTime: hoursAgo(20),
    qualityResult: '属于质量问题',
    needChange: '1',
    qualityImgs: [photoId('预检图片'), photoId('电池二维码'), photoId('新电池')].join(','),
    qualityRemark: '单格电压偏低，已更换新电池',
  }
  const rows: [state: string, more?: Partial<Inspection>][] = [
    ['2'],
    ['2', { goodsName: 'Karsto启停蓄电池 AGM95-L5 12V95Ah 适配奔驰E级/宝马5系/奥迪A6L', goodsCount: '12' }],
    ['99', { startTime: timeText() }],
    ['1'],
    ['3', done],
    ['4', { ...done, qualityResult: '不属于质量问题', needChange: '-1', qualityRemark: '' }],
    ['5'],
  ]
  return new Map(
    rows.map(([qualityStatus, more], at) => {
      const qualityId = String(600101 + at)
      const [receiverName, receiverMobile, receiverAddress] = customers[at % customers.length]
      const inspection: Inspection = {
        qualityId,
        dealerId: idsOf('100101').dealer,
        orderNo: `ZJ${qualityId}`,
        qualityStatus,
        goodsName: 'Karsto启停蓄电池 AGM60-L2 12V60Ah',
        goodsCount: '1',
        addTime: hoursAgo(at * 9 + 1),
        receiverName,
        receiverMobile,
        receiverAddress,
        ...more,
      }
      return [qualityId, inspection]
    }),
  )
}

/** The states that a tab of the list shows; the last tab shows all. */
const tabs: Record<string, string[]> = { 2: ['2', '99'], 3: ['3', '4'] }

const list: Handler = ({ call }, { inspections }) => {
  const { qualityNo = '', qualityStatus, dealerId } = call!
  return done(
    [...inspections.values()].filter(
      job =>
        job.dealerId === String(dealerId) &&
        job.orderNo.includes(String(qualityNo).trim()) &&
        (tabs[qualityStatus]?.includes(job.qualityStatus) ?? true),
    ),
  )
}

/** A change to a job that still has to be done. */
const change =
  (step: (job: Inspection, call: Call) => void): Handler =>
  ({ call }, { inspections }) => {
    const job = inspections.get(String(call!.qualityId))
    if (!job) return refused('质检单不存在')
    if (!tabs[2].includes(job.qualityStatus)) return refused('质检单状态已变化，请刷新后重试')
    step(job, call!)
    return done()
  }

export default {
  title: '质检单',
  start(world: World) {
    world.inspections ??= sampleInspections()
  },
  endpoints: {
    'order order.base.service/queryTradeQualityList': list,
    'order order.base.service/queryTradeQualityDetail': ({ call }, { inspections }) => {
      const job = inspections.get(String(call!.qualityId))
      return job ? done(job) : refused('质检单不存在')
    },
    'order order.base.service/refuseTradeQuality': change(job => void (job.qualityStatus = '5')),
    'order order.base.service/savaQualityStartTime': change(job => void (job.startTime ??= timeText())),
    'order order.base.service/finishTradeQuality': change((job, { photos, result, needChange, remark }) =>
      Object.assign(job, {
        qualityStatus: '3',
        qualityTime: timeText(),
        qualityResult: result,
        needChange: String(needChange),
        qualityImgs: photos,
        qualityRemark: remark,
      } satisfies Partial<Inspection>),
    ),
  },
  links: [
    { text: '单据列表', as: 'provider', page: '/cloud/pages/QualityISheet/QISlist' },
    { text: '质检中', as: 'provider', page: '/cloud/pages/QualityISheet/QISin?qualityId=600101' },
    { text: '质检单详情', as: 'provider', page: '/cloud/pages/QualityISheet/QISdet?qualityId=600105' },
  ],
} satisfies Area
