import { computed, ref, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { fillIn } from '@/common/forms/draft'
import type { Action } from '@/common/records/action'
import { unlessRefused } from '@/common/requests/quietly'
import { buyingShopId } from '@/common/trade/purchase'
import { useRecord } from '@/common/records/record'
import {
  ownAddress,
  readAddresses,
  readAllAddresses,
  readDealer,
  type DealerRecord,
  type DeliveryAddress,
} from '@/sfa/addresses/calls'
import { addAddress, editAddress } from '@/sfa/addresses/editor'
import { ownDealerId } from '@/sfa/cart/buyer'
import { salesText } from '@/sfa/customers/texts'
import type { Application } from './fields'

/** The user's own dealer record. */
async function readOwnDealer() {
  const dealer: (DealerRecord & { areaId?: string | number }) | undefined =
    (ownDealerId() && (await readDealer(ownDealerId()))) || undefined
  return dealer && { ...dealer, dealerAreaId: dealer.areaId || dealer.dealerAreaId }
}

/**
 * Where the batteries come back to: one of the addresses of the user, or of the shop that a provider reports for.
 *
 * @param edits the draft behind `entered`
 * @param forShop the addresses are those of `entered.shop`
 */
export function useReturnAddress(entered: Application, edits: Partial<Application>, forShop: boolean, action: Action) {
  const page = usePage()
  const addresses = shallowRef<DeliveryAddress[]>([])
  const choosing = ref(false)

  function take({ dealerAddress, dealerAreaId }: DeliveryAddress) {
    entered.address = salesText(dealerAddress)
    entered.areaId = salesText(dealerAreaId)
  }

  async function takeRegistered() {
    const dealer = await readOwnDealer()
    // The user may have picked one in the meantime.
    if (dealer && !entered.address) fillIn(edits, () => take(dealer))
    return dealer
  }
  useRecord(takeRegistered, { lazy: forShop || Boolean(entered.orderNo || entered.address) })

  const shopAddress = () => {
    const { user_record_name, user_contact_phone, user_address, areaId } = entered.shop
    return ownAddress({
      dealerContactName: user_record_name,
      dealerContactMobile: user_contact_phone,
      dealerAddress: user_address,
      dealerAreaId: areaId,
    })
  }
  const addressId = () => (forShop ? entered.shop.sfa_user_id || entered.shop.user_id || '' : ownDealerId())
  const readBook = async () =>
    forShop ? [shopAddress(), ...(await readAddresses(addressId()))] : readAllAddresses(addressId())

  function choose() {
    if (forShop && !entered.shop.user_record_name) return showToast('请选择终端商')
    return action.read({
      load: readBook,
      overlay: '加载中',
      then(rows) {
        addresses.value = rows
        choosing.value = true
      },
    })
  }

  // The editor saves for whoever stands in this key, and so would the next purchase.
  page.onShow(() => buyingShopId.clear())
  page.onClose(() => buyingShopId.clear())
  function toEditor(open: () => void) {
    if (!choosing.value) return
    choosing.value = false
    buyingShopId.set(addressId())
    open()
  }

  return {
    addresses,
    choosing,
    current: computed(() =>
      addresses.value.find(
        ({ dealerAddress, dealerAreaId }) =>
          dealerAddress === entered.address && salesText(dealerAreaId) === entered.areaId,
      ),
    ),
    choose,
    /** That of the address. One without an area, such as a shop's own, counts to the user's. */
    readAreaId: async () => entered.areaId || salesText((await unlessRefused(readOwnDealer()))?.dealerAreaId),
    takeShopAddress: () => take(shopAddress()),
    pick(address: DeliveryAddress) {
      take(address)
      choosing.value = false
    },
    edit: (address: DeliveryAddress) => toEditor(() => editAddress(page, address)),
    add: () => toEditor(() => addAddress(page, addressId())),
  }
}
