import { useLookUp } from '@/common/records/lookUp'
import { unlessRefused } from '@/common/requests/quietly'
import { readBrands } from './calls'
import { textOf } from './records'

/**
 * A product record names its brand only; the catalogue has the brand's id and picture.
 *
 * @param brand the name whose ids are still missing, else empty
 */
export function useBrandIds(brand: () => string, take: (ids: { brandId: string; brandImgId: string }) => void) {
  const lookUp = useLookUp({
    input: brand,
    load: readBrands,
    then: ([row]) => row && take({ brandId: textOf(row.brandId), brandImgId: textOf(row.brandImgId) }),
  })
  return {
    ask: () => void (brand() && lookUp.ask()),
    /** Before a save: waits for the answer, or asks again. A brand that the catalogue won't give goes without ids. */
    async complete() {
      if (brand()) await unlessRefused(lookUp.read())
    },
  }
}
