/*
 * Handles the calls that move a job along, keyed by service and method name. Most go through
 * change, which finds the job, turns down held or closed ones, checks the state and only then runs
 * the step. A step writes straight into the job; a text that it returns becomes the refusal, and
 * returning nothing means success. The state is dStatus, a number kept as text: a started job goes
 * from 50 through 60 and 65 to 80, and close sets 70.
 */
import type { OrderRescue } from '@/cloud/jobs/records'
import { isClosed, isHeld } from '@/cloud/jobs/states'
import { timeText, done, refused, type Handler, type World, type Call } from '../practice'
import { rescueOf, type Job } from './jobs'
import { assign, giveBack, handOver } from './steps'

/** Changes the job or tells why it can't. */
type Step = (job: Job, call: Call, world: World) => string | void

/**
 * The job's id comes first, under either of its two names. If it finds nothing, the first job with
 * the given order id is taken.
 */
const find = ({ jobs }: World, { dId, dIds, orderId }: Call) =>
  jobs.get(String(dId ?? dIds)) ?? [...jobs.values()].find(({ detail }) => detail.orderInfo.orderId === orderId)

/** A change that a job takes from one state up to another. */
const change =
  (from: number, to: number, step: Step): Handler =>
  ({ call }, world) => {
    const job = find(world, call!)
    if (!job) return refused('订单不存在')
    const { tradeDistributeInfo: info, orderInfo } = job.detail
    if (isHeld(info)) return refused('订单已挂起，暂时不能操作')
    if (isClosed(orderInfo)) return refused('交易已关闭')
    // Converted to a number because the range is compared by size; both ends belong to it.
    const state = Number(info.dStatus)
    // Nothing is undone after a refusal, so a step has to decide whether to refuse before it
    // writes anything.
    const refusal = state < from || state > to ? '订单状态已变化，请刷新后重试' : step(job, call!, world)
    return refusal ? refused(refusal) : done()
  }

/**
 * Only a rescue job keeps the reason given.
 */
const close: Step = (job, { refuseReason }) => {
  job.detail.tradeDistributeInfo.dStatus = '70'
  if (job.kind === 'rescue') rescueOf(job).cancleReson = refuseReason
}

/**
 * The void matters: Object.assign returns the object, which change would take for a refusal if it
 * were passed on.
 */
const depart = ({ detail }: Job) =>
  void Object.assign(detail.tradeDistributeInfo, { dStatus: '60', dDistributeTime: timeText() })
const finish = ({ detail }: Job) =>
  void Object.assign(detail.tradeDistributeInfo, { dStatus: '80', dInstallFinishTime: timeText() })

const rescuePhotos = 'imgBill imgVehicle imgVin imgPart imgWhole imgBoard imgCard imgPayment imgBattery imgOther'.split(
  ' ',
)

/**
 * Serves two calls. The first, before state 80, stores the photos and the type and finishes the
 * job. A later one records a battery change: it needs a stored type of at most 2 and a sent type
 * of at least 3, and stores the sent type plus 2. So 1 followed by 3 ends as 5, and a third call
 * is refused.
 */
const finishRescue: Step = (job, call) => {
  const rescue = rescueOf(job)
  // Takes only the photos that were sent, so merging them doesn't blank those stored earlier.
  const photos = Object.fromEntries(rescuePhotos.flatMap(name => (call[name] ? [[name, call[name]]] : [])))
  if (job.detail.tradeDistributeInfo.dStatus !== '80') {
    Object.assign(rescue, photos, { completeType: String(call.completeType) })
    return finish(job)
  }
  // The battery is changed some days after the car was started.
  if (Number(rescue.completeType) > 2 || Number(call.completeType) < 3) return '该救援单不能再换电'
  // The later photo goes under imgOtherr, so the imgOther of the first call stays beside it. The
  // other photos replace their earlier versions.
  const { imgOther: imgOtherr, ...others } = photos
  Object.assign(rescue, others, {
    imgOtherr,
    completeType: String(Number(call.completeType) + 2),
    changeBatteryStartTime: timeText(Number(call.changeBatteryStartTime)),
    changeBatteryFinishTime: timeText(),
  } satisfies OrderRescue)
}

const service = 'order distribute.frame.service'

/** What moves a job on, each step only from its own state. */
export const changes: Record<string, Handler> = {
  // Doesn't go through change, so it works in any state, even for a held or closed job. Only the
  // first contact sets the time.
  [`${service}/callReceiver`]: ({ call }, world) => {
    const job = find(world, call!)
    if (!job) return refused('订单不存在')
    job.detail.orderInfo.contactTime ||= timeText()
    return done()
  },
  [`${service}/updateServiceTime`]: change(0, 65, ({ detail }, { serviceTime }) => {
    detail.tradeDistributeInfo.dServiceTime = serviceTime
  }),
  [`${service}/updateTradeDistributeDelivery`]: change(0, 65, ({ dId, detail }, call) => {
    // Without a delivery id, one is made from the job's id by putting 6 in place of its first
    // character: 51234 becomes 61234.
    const { receiverAddress, receiverLat, receiverLng } = call
    const deliveryId = call.deliveryId || `6${dId.slice(1)}`
    detail.TradeDistributeDelivery = { deliveryId, receiverAddress, receiverLat, receiverLng }
  }),

  [`${service}/dealerRefusedOrder`]: change(0, 65, close),
  [`${service}/deliverRefusedOrder`]: change(0, 65, (job, call, world) =>
    job.kind === 'delivery' && Number(job.detail.tradeDistributeInfo.dStatus) <= 50
      ? giveBack(job, String(call.userId))
      : close(job, call, world),
  ),
  [`${service}/dealerDistributeOrder`]: change(0, 60, (job, { distributeUserId }, world) =>
    assign(world, job, String(distributeUserId)),
  ),
  [`${service}/dealerTransferOrder`]: change(0, 50, (job, { transferDealerId }, world) =>
    handOver(world, job, String(transferDealerId)),
  ),
  'order order.base.service/doTradeDistribute': change(0, 50, (job, { dealerId }, world) =>
    handOver(world, job, String(dealerId)),
  ),

  [`${service}/deliverStartDistributeOrder`]: change(50, 50, depart),
  [`${service}/deliverStartRescueOrder`]: change(50, 50, (job, { vehicleNo }) => {
    rescueOf(job).rescueVehicleNo = vehicleNo
    depart(job)
  }),
  [`${service}/beginInstallMini`]: change(60, 60, ({ detail }) => {
    // Read once, so that arrival and start of installation carry exactly the same time.
    const now = timeText()
    Object.assign(detail.tradeDistributeInfo, { dStatus: '65', dArriveTime: now, dInstallTime: now })
  }),
  // Positions are accepted but not stored, and no job is looked up.
  [`${service}/saveDistributeOrderTrackPositioning`]: () => done(),
  [`${service}/rescueDistributeTrail`]: () => done(),

  [`${service}/cancelInstallMini`]: change(65, 65, close),
  [`${service}/deliverFinishDistributeOrder`]: change(65, 65, (job, { installPhoto }) => {
    // Copies what is already there, so only the photo is replaced.
    job.detail.tradeOrderDistribution = { ...job.detail.tradeOrderDistribution, installPhoto }
    finish(job)
  }),
  [`${service}/psBarcodeSC`]: change(80, 80, (job, { goodsArray }) => {
    // The batteries arrive as JSON text and replace the whole earlier list.
    job.batteries = JSON.parse(goodsArray)
  }),
  [`${service}/confirmRescueCompleteConnect`]: change(65, 80, finishRescue),
  [`${service}/deliverFinishDistributeRefundOrder`]: change(50, 50, finish),
}
