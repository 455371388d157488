import type { Check } from '@/common/forms/checks'
import { fileIds } from '@/common/values/codes'
import { useVisit } from '../visits/visit'
import type { VisitCustomer, VisitRecord } from '../visits/records'
import { photoOf, textOf } from '../visits/texts'

const empty = () => ({
  photos: { bannerPics: '', storeDisplayPics: '', packBoxCodePics: '' },
  /** Photos of the gifts that were handed out. */
  gifts: [] as string[],
  goodsSaleCount: '',
  purchaseCount: '',
  supplyPrice: '',
  visitRemark: '',
})

type Entries = ReturnType<typeof empty>

export const restoreShop = (open: VisitRecord): Entries => ({
  photos: {
    bannerPics: photoOf(open.bannerPics),
    storeDisplayPics: photoOf(open.storeDisplayPics),
    packBoxCodePics: photoOf(open.packBoxCodePics),
  },
  gifts: fileIds(open.visitGiftIssuePics),
  goodsSaleCount: textOf(open.goodsSaleCount),
  purchaseCount: textOf(open.purchaseCount),
  supplyPrice: textOf(open.supplyPrice),
  visitRemark: textOf(open.visitRemark),
})

/** A provider's visit to a shop: photos, what it sells, and a summary. */
export function useShopVisit(customer: VisitCustomer) {
  const visit = useVisit({
    kind: 1,
    customer,
    empty: empty(),
    restore: restoreShop,
    fields: ({ photos, gifts, visitRemark, ...figures }, leaving) => ({
      ...photos,
      ...figures,
      visitRemark: visitRemark + (leaving ? ' ' : ''),
      visitGiftIssuePics: gifts.join(','),
    }),
    checks(): Check[] {
      const { photos, goodsSaleCount, purchaseCount, supplyPrice, visitRemark } = visit.form
      return [
        [!photos.bannerPics, '请先上传门头照片！'],
        [!photos.storeDisplayPics, '请先上传门店陈列照片！'],
        [!goodsSaleCount, '电池月销售量不能为空'],
        [!purchaseCount, '采购电池量不能为空'],
        [!supplyPrice, '供货价格不能为空'],
        [!visitRemark, '请填写拜访小结！'],
      ]
    },
  })
  return visit
}
