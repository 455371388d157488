import { computed, ref, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { fillIn } from '@/common/forms/draft'
import type { Action } from '@/common/records/action'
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

/**
 * Where the batteries come back to: one of the addresses of the user, or of the shop that a provider reports for.
 *
 * @param forShop the addresses are those of `entered.shop`
 */
export function useReturnAddress(entered: Application, forShop: boolean, action: Action) {
  const page = usePage()
  const addresses = shallowRef<DeliveryAddress[]>([])
  const choosing = ref(false)

  function take({ dealerAddress, dealerAreaId }: DeliveryAddress) {
    entered.address = salesText(dealerAddress)
    entered.areaId = salesText(dealerAreaId)
  }

  async function takeRegistered() {
    const dealer: (DealerRecord & { areaId?: string | number }) | undefined =
      (ownDealerId() && (await readDealer(ownDealerId()))) || undefined
    // The user may have picked one in the meantime.
    if (dealer && !entered.address)
      fillIn(entered, () => take({ ...dealer, dealerAreaId: dealer.areaId || dealer.dealerAreaId }))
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
        if (forShop) take(rows[0])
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
    takeShopAddress: () => take(shopAddress()),
    pick(address: DeliveryAddress) {
      take(address)
      choosing.value = false
    },
    edit: (address: DeliveryAddress) => toEditor(() => editAddress(page, address)),
    add: () => toEditor(() => addAddress(page, addressId())),
  }
}
