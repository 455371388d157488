import { computed, toRef } from 'vue'
import { useKept } from '@/common/forms/draft'
import { splitCodes } from '@/common/values/codes'
import { defineHandOver } from '@/common/navigation/handOver'
import type { Chip } from '@/components/fields/ChipRow.vue'
import { tickedCodes } from '../shopForm/codes'

/** The brands and series that the provider may deliver to other areas, joined by ","; nothing while not known. */
export const areaBrands = defineHandOver<string>('multiAreaBrand', { kept: true })

/** Stands for the lithium line, for which the shop applies by itself. */
export const lithiumBrand = 'Karsto锂电'

/** The provider's brands as chips, the ticked ones joined by ",", and a hint where there is none to tick. */
export function useAreaBrands() {
  const brands = areaBrands.get()
  const names = splitCodes(brands).filter(Boolean)
  const kept = useKept('brands', { chips: names.map((name): Chip => ({ name, value: name, check: false })) })
  const why =
    brands === undefined ? '未能读取您的品牌或系列，请从配送终端商列表重新进入' : '您还没有可跨区域配送的品牌或系列'
  return { chips: toRef(kept, 'chips'), ticked: computed(() => tickedCodes(kept.chips)), hint: names.length ? '' : why }
}
