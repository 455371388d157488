import { computed } from 'vue'
import { useKept } from '@/common/forms/draft'
import { entriesIn } from '@/common/values/codes'
import { defineHandOver } from '@/common/navigation/handOver'
import type { Chip } from '@/components/fields/ChipRow.vue'
import { tickedCodes } from '../shopForm/codes'

/** The brands and series that the provider may deliver to other areas, joined by ","; nothing while not known. */
export const areaBrands = defineHandOver<string>('multiAreaBrand', { kept: true })

/** Stands for the lithium line, for which the shop applies by itself. */
export const lithiumBrand = 'Karsto锂电'

/**
 * The provider's brands as chips, the ticked ones joined by ",", and a hint where there is none to tick.
 *
 * @param linked the brands that are ticked where the user has tapped none
 */
export function useAreaBrands(linked = (): string[] => []) {
  const brands = areaBrands.get()
  const names = entriesIn(brands)
  const taps = useKept<Record<string, boolean>>('brands', {})
  const chips = computed(() =>
    names.map((name): Chip => ({ name, value: name, check: taps[name] ?? linked().includes(name) })),
  )
  const why =
    brands === undefined ? '未能读取您的品牌或系列，请从配送终端商列表重新进入' : '您还没有可跨区域配送的品牌或系列'
  return {
    chips,
    tap: ({ name, check }: Chip) => void (taps[name] = !check),
    ticked: computed(() => tickedCodes(chips.value)),
    hint: names.length ? '' : why,
  }
}
