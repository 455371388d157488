import { computed, shallowRef, type Ref } from 'vue'
import { quietly } from '@/common/requests/quietly'
import { readBrandsAndSeries } from './calls'

export const filterLabels = { category: '分类', model: '型号', brand: '品牌', series: '系列' }
export type FilterName = keyof typeof filterLabels

/** The chosen texts; an empty one stands for "全部". */
export type GoodsChoice = Record<FilterName, string>
/** What a page's filters offer, in the order of their buttons. */
export type FilterOptions = Partial<Record<FilterName, string[]>>

export const noChoice: GoodsChoice = { category: '', model: '', brand: '', series: '' }

/** A series belongs to its brand, and both to their category. */
export const withChoice = (choice: GoodsChoice, name: FilterName, value: string): GoodsChoice => ({
  ...choice,
  ...(name === 'category' && { brand: '', series: '' }),
  ...(name === 'brand' && { series: '' }),
  [name]: value,
})

const categories: Record<string, string> = { 蓄电池: 'battery', 冷却液: 'refrigerant', 润滑油: 'lube', 变速油箱: 'mro' }

/** What the filters of the sales force’s catalogue offer: brands and series follow what is chosen. Call `reload` after a choice. */
export function useCategoryFilter(choice: Ref<GoodsChoice>) {
  const brand = shallowRef<string[]>([])
  const series = shallowRef<string[]>([])
  /** The category as the backend names it. */
  const type = computed(() => categories[choice.value.category] ?? '')
  let latest = 0

  async function reload() {
    const mine = ++latest
    const offersBrands = type.value && !choice.value.brand
    const found = await quietly(readBrandsAndSeries(type.value, choice.value.brand))
    if (!found || mine !== latest) return
    series.value = found.series
    if (offersBrands) brand.value = found.brands
  }
  void reload()

  const options = computed<FilterOptions>(() => ({
    category: Object.keys(categories),
    brand: brand.value,
    series: series.value,
  }))
  return { type, options, reload }
}
