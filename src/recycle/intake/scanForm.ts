import { computed, shallowRef } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { useLostOrder } from '@/common/records/lostOrder'
import { useDraft } from '@/common/forms/draft'
import { knownBattery } from './battery'
import { useBrandIds } from './brandIds'
import { takeIntoStock, type IntakeRequest } from './calls'
import { scanFormChoice, scannedBattery } from './handOvers'
import { noChoice, type Attribute } from './records'

/** The short intake form for a battery that the production system knows. The backend does its checks. */
export function useScanForm() {
  const { openPage } = usePage()
  const product = knownBattery(scannedBattery.get() ?? {})

  const empty = { weight: product.weight, goodsJb: '', damage: '', goodsSaleRecordName: '', goodsSaleRecordMobile: '' }
  const entered = useDraft('battery', empty)

  const attributes = computed(() => {
    const { type, model } = scanFormChoice.get() ?? noChoice
    return { ...product.attributes, type, model }
  })

  const ids = shallowRef({ brandId: '', brandImgId: '' })
  const brandIds = useBrandIds(
    () => (ids.value.brandId ? '' : product.attributes.brand),
    found => (ids.value = found),
  )
  brandIds.ask()

  const openPicker = (attribute: Attribute) =>
    openPage(
      attribute === 'type' ? '/recycle/pages/batterRecycle/selectType' : '/recycle/pages/batterRecycle/selectModel',
      { scanParms: 1 },
    )

  const request = (): IntakeRequest => ({
    goodsXsNo: product.code,
    goodsType: attributes.value.type,
    goodsBrandName: attributes.value.brand,
    goodsBrandId: ids.value.brandId,
    goodsBrandImgId: ids.value.brandImgId,
    goodsModel: attributes.value.model,
    goodsWeight: entered.weight,
    goodsAh: attributes.value.Ah,
    goodsJb: entered.goodsJb,
    goodsIsDamage: entered.damage,
    goodsSaleRecordName: entered.goodsSaleRecordName,
    goodsSaleRecordMobile: entered.goodsSaleRecordMobile,
  })

  const action = useAction()
  const lost = useLostOrder('library')

  const confirmInStore = () =>
    action.run({
      ...takeIntoStock(request),
      before: brandIds.complete,
      overlay: '入库中,请稍等~',
      then(stored) {
        // The form stays below the result, but not with the entries of a battery that is in stock now.
        Object.assign(entered, empty)
        openPage('/recycle/pages/batterRecycle/inStoreSucc', { dianchi: stored?.goodsHsNo, goodsId: stored?.goodsId })
      },
    })

  return { code: product.code, entered, attributes, openPicker, lost, confirmInStore, running: action.running }
}
