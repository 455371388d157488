/*
 * Lists the reasons to refuse or cancel a rescue, each name wrapped in a d_name record and grouped
 * under the key it is looked up by.
 */
import type { RescueReasons } from '@/cloud/jobs/records'

const options = (...names: string[]) => names.map(d_name => ({ d_name }))

export const reasons: RescueReasons = {
  RESCUE_REFUSE_OPT1: options('救援人员不足', '距离太远，无法按时到达', '没有适配的电池', '该地区不支持救援'),
  RESCUE_REFUSE_OPT2: options('正在处理其他订单', '距离太远，无法按时到达', '车辆故障'),
  RESCUE_CANCLE_OPT2: options('车主取消救援', '联系不上车主', '车主已自行处理'),
  RESCUE_CANCLE_OPT3: options('车主取消救援', '途中车辆故障', '道路封闭，无法到达'),
  RESCUE_CANCLE_OPT4: options('车主取消救援', '非电池故障，需要拖车', '车主拒绝支付费用'),
}
