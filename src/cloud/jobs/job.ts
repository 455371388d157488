import { computed } from 'vue'
import { showDialog } from '@/app/ui'
import { sameCode } from '@/common/values/codes'
import type { LoadOptions } from '@/common/records/loading'
import { useRecord } from '@/common/records/record'
import { readJob } from './calls'
import type { OrderRescue } from './records'

/** Whoever hands a job on is told when its money is still to be collected; gives false when that ends it. */
export async function mayHandOn(payType: unknown) {
  const text = '该订单支付方式为：货到付款，请注意让配送员在服务完成后向车主收取费用'
  return !sameCode(payType, 1) || showDialog({ title: '提示', text })
}

/** The job of a page, and the parts of its record; each is empty until the job has come. */
export function useJob(dId: string, { isRescue = false, ...options }: LoadOptions & { isRescue?: boolean } = {}) {
  const record = useRecord(() => readJob(dId, isRescue), options)
  const item = computed(() => record.data.value ?? {})
  const info = computed(() => item.value.tradeDistributeInfo ?? {})

  return {
    record,
    item,
    info,
    order: computed(() => item.value.orderInfo ?? {}),
    receiver: computed(() => item.value.orderDeliveryInfo ?? {}),
    rescue: computed(() => item.value.orderRescue ?? {}),
    /** The job is on its way: that stands on the page even if the network goes before the job can be read anew. */
    departed(orderRescue?: OrderRescue) {
      record.data.value = {
        ...item.value,
        tradeDistributeInfo: { ...info.value, dStatus: '60' },
        ...(orderRescue && { orderRescue }),
      }
      return record.reload()
    },
  }
}

export type Job = ReturnType<typeof useJob>
