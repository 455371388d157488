import { computed } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { needBatteryCode } from '@/common/trade/batteryScan'
import { readBatteryGoods, type BatteryGoods } from '@/common/trade/batteryGoods'
import { passes } from '@/common/forms/checks'
import { isSet, sameCode, splitCodes } from '@/common/values/codes'
import { useDraft, useKept } from '@/common/forms/draft'
import { useLookUp } from '@/common/records/lookUp'
import { sameBarcode } from '@/common/trade/batteryCode'
import { enteredBattery, editedPlace, codeOf, listedBatteries, type RepairOrderLine } from '../repairs/records'

interface Entry {
  barCode: string
  /** What was found, and for which code; without a model the code belongs to no product. */
  found: BatteryGoods & { code: string }
  goodsVoltage: string
  goodsConductance: string
  label: string[]
  measurement: string[]
}

const photosIn = (ids?: string) => splitCodes(ids).filter(isSet)

function entryOf(line: RepairOrderLine): Entry {
  const { goodsBarCode, goodsVoltage, goodsConductance, ckCustomer, ckTime, scZBK } = line
  return {
    barCode: String(goodsBarCode),
    found: {
      // One without a product is looked up again.
      code: line.goodsModelBrand ? codeOf(line) : '',
      goods_model_brand: line.goodsModelBrand,
      goods_kvah: line.goodsKvah,
      goods_weight: line.goodsWeight,
      goods_sku: line.goodsSku,
      ckCustomer,
      ckTime,
      scZBK,
    },
    goodsVoltage: goodsVoltage ?? '',
    goodsConductance: goodsConductance ?? '',
    label: photosIn(line.goodAttachment1),
    measurement: photosIn(line.goodAttachment2),
  }
}

const lineOf = ({ barCode, found, goodsVoltage, goodsConductance, label, measurement }: Entry): RepairOrderLine => ({
  goodsSku: found.goods_sku,
  goodsModelBrand: found.goods_model_brand,
  goodsKvah: found.goods_kvah,
  goodsWeight: found.goods_weight,
  goodsBarCode: barCode,
  goodsCount: 1,
  cancelCount: 1,
  goodsVoltage,
  goodsConductance,
  goodAttachment1: label.join(),
  goodAttachment2: measurement.join(),
  goodAttachment3: '',
  goodAttachment4: '',
  goodAttachment5: '',
})

/** The code on a label, as it stands there. */
const labelled = (text: string) => text.split('?s=')[1]?.split('&')[0] ?? ''

/** One battery of a repair order: a new one, or one that is listed already. */
export function useBatteryEntry() {
  const { query, leave } = usePage<{ type: string; goodsBarCode: string; changeIndex: string }>()
  const { listed } = useKept('opened with', { listed: listedBatteries.take() ?? [] })
  const former = listed.find(({ goodsBarCode }) => sameCode(goodsBarCode, query.goodsBarCode))
  const entered = useDraft('battery', entryOf(former ?? { goodsBarCode: '' }))

  const code = () => entered.barCode.trim()
  const isKnown = () => entered.found.code === code()
  const noProduct = { code: '' }

  /** The product of another code goes, and what was measured at that battery with it. */
  function forget() {
    if (entered.found.goods_model_brand) Object.assign(entered, { goodsVoltage: '', goodsConductance: '' })
    entered.found = noProduct
  }

  const lookUp = useLookUp({
    input: code,
    load: readBatteryGoods,
    then(product, input) {
      entered.found = { ...product, code: input }
      if (!product) showToast('该条码匹配不到产品')
    },
  })

  function findProduct() {
    if (!code() || (isKnown() && entered.found.goods_model_brand)) return
    forget()
    void lookUp.ask()
  }

  const action = useAction()

  const scan = () =>
    action.read({
      load: () => needBatteryCode('不支持扫描此二维码', labelled).catch(() => void showToast('请确认图片是否为二维码')),
      then(scanned) {
        if (!scanned) return
        const isListed = listed.some(line => sameBarcode(codeOf(line), scanned))
        if (isListed) showToast('此电池已录入')
        entered.barCode = isListed ? '' : scanned
        findProduct()
      },
    })

  function finish() {
    if (!passes([[!entered.found.goods_model_brand, '条码错误请重新输入']])) return
    editedPlace.set(query.changeIndex)
    enteredBattery.set(lineOf(entered))
    leave()
  }

  function save() {
    if (!passes([[!code(), '请输入电池条码']])) return
    if (isKnown()) return finish()
    // The button may come before the answer, and on some phones the field keeps the focus.
    forget()
    return action.read({ load: lookUp.read, overlay: '加载中', then: finish })
  }

  return {
    entered,
    /** What belongs to the code in the field. */
    product: computed(() => (isKnown() ? entered.found : noProduct) as BatteryGoods),
    isUpdate: query.type === 'update',
    findProduct,
    scan,
    save,
    running: action.running,
  }
}
