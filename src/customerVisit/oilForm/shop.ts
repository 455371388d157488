import { watch } from 'vue'
import { usePage } from '@/app/page'
import type { Check } from '@/common/forms/checks'
import { fillIn } from '@/common/forms/draft'
import { fileIds, sameCode } from '@/common/values/codes'
import { pickedDealer } from '../visits/handOvers'
import { useMaster } from '../visits/master'
import type { VisitCustomer, VisitRecord } from '../visits/records'
import { textOf } from '../visits/texts'
import { useVisit } from '../visits/visit'

/** The dealer from whom a shop buys. */
interface Superior {
  name: string
  mobile: string
}

const empty = () => ({
  superior: { name: '', mobile: '' } as Superior,
  replenishmentAmount: '',
  photos: [] as string[],
  visitRemark: '',
  // These have no field and go back as they came.
  hasReplenishment: '0',
  monthReplenishmentCount: '',
  monthSaleCount: '',
  goodsProportion: '',
  unReplenishmentReason: '',
})

type Entries = ReturnType<typeof empty>

/** A visit stores the dealer as its name, a comma and its mobile; names may have commas too. */
export function superiorIn(text: unknown): Superior | undefined {
  const [, name = '', mobile = ''] = textOf(text).match(/^(.*),(.*)$/s) ?? []
  return name || mobile ? { name, mobile } : undefined
}

/** @param known the dealer that counts when the visit has none */
export const restoreShop = (open: VisitRecord, known: Superior): Entries => ({
  superior: superiorIn(open.puserId) ?? known,
  replenishmentAmount: textOf(open.replenishmentAmount),
  photos: fileIds(open.replenishmentAttachment),
  visitRemark: textOf(open.visitRemark),
  hasReplenishment: textOf(open.hasReplenishment) || '0',
  monthReplenishmentCount: textOf(open.monthReplenishmentCount),
  monthSaleCount: textOf(open.monthSaleCount),
  goodsProportion: textOf(open.goodsProportion),
  unReplenishmentReason: textOf(open.unReplenishmentReason),
})

/** @param isKnown whether a missing dealer means that there is none */
export const shopFields = ({ superior, photos, ...texts }: Entries, isKnown = true) => ({
  ...texts,
  replenishmentAttachment: photos.join(','),
  ...((superior.name || isKnown) && { pUserId: `${superior.name},${superior.mobile}` }),
})

export const shopChecks = ({ replenishmentAmount, photos, visitRemark }: Entries): Check[] => [
  [!Number(replenishmentAmount), '当次补货金额(元)不能为零'],
  [photos.length < 2, '当次补货照片必须大于2张'],
  [!visitRemark, '拜访小结不能为空'],
]

/** A visit to a shop that sells oil products: what it bought this time, with photos as proof. */
export function useShopVisit(customer: VisitCustomer, origin: unknown) {
  const { openPage, onShow, onClose } = usePage()
  const master = useMaster(customer, origin)
  const known = (): Superior => ({
    name: textOf(master.data.value?.oilUpDealer),
    mobile: textOf(master.data.value?.oilUpDealerMobile),
  })

  const visit = useVisit<Entries>({
    kind: 4,
    customer,
    empty: empty(),
    restore: open => restoreShop(open, known()),
    fields: entries => shopFields(entries, master.isKnown()),
    mayStore: async () => master.isSettled(),
    checks: (): Check[] => shopChecks(form),
  })
  const { form, signedIn } = visit
  watch([master.data, visit.openVisit.data], () => {
    if (!form.superior.name) fillIn(form, () => (form.superior = known()))
  })

  /** Only a pick replaces the dealer. */
  function takeDealer() {
    const picked = signedIn.value ? pickedDealer.take() : undefined
    if (picked?.user_record_name)
      form.superior = { name: picked.user_record_name, mobile: picked.user_contact_phone ?? '' }
  }
  onShow(takeDealer)
  // After a reload the visit is known later.
  watch(signedIn, takeDealer)
  onClose(() => pickedDealer.clear())

  return {
    ...visit,
    master,
    hasSuperior: customer.user_type === 'ZDS' && sameCode(origin, 1),
    pickSuperior: () => openPage('/customerVisit/pages/select/select'),
  }
}
