import { listIn, type Maybe } from '@/common/requests/reply'

interface CarBrand {
  cm_brand: string
  cm_brand_letter?: string
  cm_brand_image_url?: string
}

export interface BrandGroup {
  key: string
  list?: Maybe<CarBrand[]>
}

/** A popular brand stands in the index twice; `id` tells the two apart. */
export type IndexedBrand = CarBrand & { id: string }

/** The popular brands, then the others by their letter. */
export function brandIndex(groups: BrandGroup[]) {
  const brandsOf = (key: string) => listIn(groups.find(group => group.key === key)?.list)
  const popular = brandsOf('热门').map((brand, at): IndexedBrand => ({ ...brand, id: `popular ${at}` }))
  const all = brandsOf('全部').map((brand, at): IndexedBrand => ({ ...brand, id: `${brand.cm_brand_letter}${at}` }))
  return [
    { key: 'popular', title: '热门', brands: popular },
    ...[...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map(key => ({
      key,
      title: key,
      brands: all.filter(brand => brand.cm_brand_letter === key),
    })),
  ].filter(group => group.brands.length)
}

export type BrandIndex = ReturnType<typeof brandIndex>
