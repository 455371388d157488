import { computed } from 'vue'
import { useRecord } from '@/common/record'
import { readJob } from './calls'
import type { OrderRescue } from './records'

/** The job of a page, and the parts of its record; each is empty until the job has come. */
export function useJob(dId: string, isRescue = false) {
  const record = useRecord(() => readJob(dId, isRescue))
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
