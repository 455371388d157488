import { computed, ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import type { Check } from '@/common/forms/checks'
import { isSet, sameCode } from '@/common/values/codes'
import { useRecord } from '@/common/records/record'
import { buyerUserId } from '../cart/buyer'
import { ownAddress, readAddresses, readDealer, type DeliveryAddress } from './calls'
import { addAddress, editAddress, type AddressOwner } from './editor'

interface Whose {
  /** Whose own and saved addresses are offered. */
  dealer: string
  /** Their owner, where that is a shop which only the page's address names. */
  namedShop?: string
}

/**
 * Where an order goes. Only the id is remembered, in the form's draft; the text always comes from the backend's list, so
 * that the page shows the address that the id will deliver to.
 */
export function useAddressChoice(entered: { deliverId: string }, whose: () => Whose) {
  const page = usePage()
  const dealer = useRecord(async () => (whose().dealer ? readDealer(whose().dealer) : undefined), {
    reloadOnShow: true,
  })
  const saved = useRecord(async () => (whose().dealer ? readAddresses(whose().dealer) : []), { lazy: true })
  const choosing = ref(false)
  const action = useAction()

  const own = computed(() => ownAddress(dealer.data.value))
  const chosen = computed(() => saved.data.value?.find(address => sameCode(address.deliverId, entered.deliverId)))
  /** Nothing while the address has not been read: no order goes where its user has not seen. */
  const current = computed(() => {
    if (entered.deliverId) return chosen.value
    return ['waiting', 'lost'].includes(dealer.state.value) ? undefined : own.value
  })

  // The chosen address has been deleted.
  watch(saved.data, rows => rows && !chosen.value && (entered.deliverId = ''), { flush: 'sync' })

  page.onShow(() => void (entered.deliverId && saved.reload()))

  function openEditor(open: (owner: AddressOwner) => void) {
    if (!choosing.value) return
    choosing.value = false
    // Whatever the editor does, these texts can't be trusted afterwards.
    saved.data.value = undefined
    const { namedShop: shop } = whose()
    open(shop ? { shop } : {})
  }

  return {
    dealer,
    /** The record that the shown address comes from. */
    source: computed(() => (entered.deliverId ? saved : dealer)),
    current,
    addresses: computed(() => [own.value, ...(saved.data.value ?? [])]),
    choosing,
    check: (): Check => [!current.value, '收货地址尚未读取，请重试'],
    open: () => action.read({ load: saved.read, overlay: '加载中', then: () => (choosing.value = true) }),
    pick({ deliverId }: DeliveryAddress) {
      entered.deliverId = isSet(deliverId) ? String(deliverId) : ''
      choosing.value = false
    },
    edit: (address: DeliveryAddress) => openEditor(owner => editAddress(page, address, owner)),
    add: () => openEditor(owner => addAddress(page, owner.shop ?? buyerUserId(), owner)),
  }
}

export type AddressChoice = ReturnType<typeof useAddressChoice>
