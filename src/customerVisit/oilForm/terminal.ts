import { watch } from 'vue'
import { usePage } from '@/app/page'
import type { Check } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { readMaster } from '@/common/trade/masterRecord'
import { unlessRefused } from '@/common/requests/quietly'
import { photosOf, textOf } from '../customerForm/texts'
import { jxsInfo } from '../visits/handOvers'
import type { VisitCustomer, VisitRecord } from '../visits/records'
import { useVisit } from '../visits/visit'
import { useChoices } from './choices'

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
export const restoreTerminal = (open: VisitRecord, known: Superior): Entries => ({
  superior: superiorIn(open.puserId) ?? known,
  replenishmentAmount: textOf(open.replenishmentAmount),
  photos: photosOf(open.replenishmentAttachment),
  visitRemark: textOf(open.visitRemark),
  hasReplenishment: textOf(open.hasReplenishment) || '0',
  monthReplenishmentCount: textOf(open.monthReplenishmentCount),
  monthSaleCount: textOf(open.monthSaleCount),
  goodsProportion: textOf(open.goodsProportion),
  unReplenishmentReason: textOf(open.unReplenishmentReason),
})

export const terminalFields = ({ superior, photos, ...texts }: Entries) => ({
  ...texts,
  replenishmentAttachment: photos.join(','),
  pUserId: `${superior.name},${superior.mobile}`,
})

export const terminalChecks = ({ replenishmentAmount, photos, visitRemark }: Entries): Check[] => [
  [!Number(replenishmentAmount), '当次补货金额(元)不能为零'],
  [photos.length < 2, '当次补货照片必须大于2张'],
  [!visitRemark, '拜访小结不能为空'],
]

/** A visit to a shop that sells oil products: what it bought this time, with photos as proof. */
export function useTerminalVisit(customer: VisitCustomer, label: unknown) {
  const { openPage, onShow, onClose } = usePage()
  const isOutside = sameCode(label, 2)
  const choices = useChoices()
  let known: Superior = { name: '', mobile: '' }

  const visit = useVisit<Entries>({
    kind: 4,
    customer,
    empty: empty(),
    first: choices.read,
    async load() {
      if (isOutside) return
      const master = await unlessRefused(readMaster(String(customer.user_id)))
      known = { name: textOf(master?.oilUpDealer), mobile: textOf(master?.oilUpDealerMobile) }
      if (!form.superior.name) form.superior = known
    },
    restore: open => restoreTerminal(open, known),
    fields: terminalFields,
    checks: (): Check[] => terminalChecks(form),
  })
  const { form, signedIn } = visit

  /** Only a pick replaces the dealer. */
  function takeDealer() {
    const picked = signedIn.value ? jxsInfo.take() : undefined
    if (picked?.user_record_name)
      form.superior = { name: picked.user_record_name, mobile: picked.user_contact_phone ?? '' }
  }
  onShow(takeDealer)
  // After a reload the visit is known later.
  watch(signedIn, takeDealer)
  onClose(() => jxsInfo.clear())

  return {
    ...visit,
    hasSuperior: customer.user_type === 'ZDS' && sameCode(label, 1),
    pickSuperior: () => openPage('/customerVisit/pages/select/select'),
  }
}
