import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { useLostOrder } from '@/common/records/lostOrder'
import { problemOf, showProblem } from '@/common/forms/checks'
import { fillIn, useDraft } from '@/common/forms/draft'
import { useLookUp } from '@/common/records/lookUp'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import { batteryChecks, knownBattery } from './battery'
import { useBrandIds } from './brandIds'
import { readBatteryCode, readConsumerRule, takeIntoStock, type IntakeRequest } from './calls'
import { consumerFields, consumerProblem, consumerRequest, type ConsumerValues } from './consumer'
import { formChoice, scannedBattery } from './handOvers'
import { noChoice, type Attribute, type IntakeChoice, type ScannedBatteryRecord } from './records'

const pickers = {
  type: '/recycle/pages/batterRecycle/selectType',
  brand: '/recycle/pages/batterRecycle/selectBrand',
  model: '/recycle/pages/batterRecycle/selectModel',
  Ah: '/recycle/pages/batterRecycle/selectAH',
} as const

/** The form by which one battery of a consumer enters the stock, typed or filled from a scanned code. */
export function useIntakeForm() {
  const { openPage, replacePage, onOpen, onClose } = usePage()
  const scanned = scannedBattery.get()
  const scannedCode = scanned ? knownBattery(scanned).code : ''

  const entered = useDraft('battery', {
    goodsXsNo: '',
    /** The code to which the battery's data belongs. */
    ownCode: '',
    choice: noChoice,
    /** What the code's record has settled: no picker changes it. */
    fixed: [] as Attribute[],
    goodsWeight: '',
    damage: '',
    consumer: {} as ConsumerValues,
  })

  // The pickers write into the hand-over, and so does the form; the draft follows it.
  onOpen(() => formChoice.set(noChoice))
  watch(formChoice.get, choice => choice && (entered.choice = choice), { flush: 'sync', immediate: true })
  const choose = (part: Partial<IntakeChoice>) => formChoice.set({ ...entered.choice, ...part })
  onClose(() => {
    formChoice.clear()
    scannedBattery.clear()
  })

  const brandIds = useBrandIds(
    () => (entered.fixed.includes('brand') && !entered.choice.brandId ? entered.choice.brand : ''),
    ids => fillIn(entered, () => choose(ids)),
  )

  /** A weight or plates that were typed while the record was on its way stay. */
  function fill(record: ScannedBatteryRecord) {
    const { code, attributes, weight, plates, damage, brandId, brandImgId } = knownBattery(record)
    entered.goodsXsNo = entered.ownCode = code || entered.goodsXsNo
    entered.fixed = (Object.keys(attributes) as Attribute[]).filter(name => attributes[name])
    for (const name of entered.fixed) choose({ [name]: attributes[name] })
    if (attributes.brand) choose({ brandId, brandImgId })
    choose({ goodsJb: entered.choice.goodsJb || plates })
    entered.goodsWeight ||= weight
    entered.damage = damage || entered.damage
    brandIds.ask()
  }

  onOpen(() => scanned && fill(scanned))

  const action = useAction()
  const codeLookUp = useLookUp({
    input: () => entered.goodsXsNo,
    load: readBatteryCode,
    // What goes out is what was on the screen at the tap.
    then: record => record && !action.running.value && fill(record),
  })

  /** A code that was only touched leaves its battery's data alone; one that was not found is looked up again. */
  function takeCode() {
    if (entered.goodsXsNo !== entered.ownCode) {
      Object.assign(entered, { ownCode: entered.goodsXsNo, fixed: [], goodsWeight: '' })
      choose(noChoice)
    }
    if (entered.goodsXsNo.length > 11 && !entered.fixed.length) void codeLookUp.ask()
  }

  /** On some phones a tap on a button leaves the focus in the code field. */
  const leaveCode = () => entered.goodsXsNo !== entered.ownCode && takeCode()

  function openPicker(attribute: Attribute) {
    leaveCode()
    if (attribute === 'model' && !entered.choice.type) showProblem('请先选择电池类型')
    else openPage(pickers[attribute])
  }

  const rule = useRecord(async () => consumerFields(await readConsumerRule()))
  /** Without the rule nobody knows what must be asked of the consumer. */
  const ruleSide = sideRead(rule, '消费者信息')
  const consumerRows = computed(() => rule.data.value ?? [])

  function request(): IntakeRequest {
    const { goodsXsNo, choice, goodsWeight, damage, consumer } = entered
    return {
      goodsXsNo,
      goodsType: choice.type,
      goodsBrandName: choice.brand,
      goodsBrandId: choice.brandId,
      goodsBrandImgId: choice.brandImgId,
      goodsModel: choice.model,
      goodsWeight,
      goodsAh: choice.Ah,
      goodsJb: choice.goodsJb,
      goodsIsDamage: damage,
      ...consumerRequest(consumerRows.value, consumer),
    }
  }

  const lost = useLostOrder('library')

  function confirmInStore() {
    leaveCode()
    const problem =
      problemOf(batteryChecks(entered.choice, entered.goodsWeight)) ??
      ruleSide.problem() ??
      consumerProblem(consumerRows.value, entered.consumer)
    if (problem) return showProblem(problem)
    return action.run({
      ...takeIntoStock(request),
      before: brandIds.complete,
      overlay: '入库中,请稍等~',
      leaves: true,
      then: stored =>
        replacePage('/recycle/pages/batterRecycle/inStoreSucc', {
          dianchi: stored?.goodsHsNo,
          goodsId: stored?.goodsId,
        }),
    })
  }

  return {
    scannedCode,
    entered,
    choose,
    takeCode,
    openPicker,
    ruleNotice: ruleSide.notice,
    consumerRows,
    lost,
    confirmInStore,
    running: action.running,
  }
}
