import { computed, ref, watch, watchEffect } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useLostOrder } from '@/common/records/lostOrder'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { placeOrder, readCredit, readTerminal } from './calls'
import { endUserInfo, orderLines, orderSuccess, payInfo, setLines } from './handOvers'
import { lineChecks, totalOf } from './lines'
import { withoutCredit } from './paySplit'
import { pages } from './routes'
import { orderPause } from './sendPause'
import { isSameTerminal } from './terminals'

export function useOrderForm() {
  const { onShow, restartAt } = usePage()
  const action = useAction()
  const lost = useLostOrder('recycler')

  const record = useRecord(
    async () => {
      const row = endUserInfo.get()
      return row && { row, stored: await readTerminal(row) }
    },
    { reloadOnShow: true },
  )
  /** Another terminal may have been chosen since the record came. */
  const isRead = () => isSameTerminal(record.data.value?.row, endUserInfo.get())
  const terminal = computed(() => (isRead() && record.data.value?.stored) || endUserInfo.get())

  onShow(async () => {
    const limitMoney = await quietly(readCredit())
    const choice = payInfo.get()
    if (choice && limitMoney !== undefined && limitMoney <= 0) payInfo.set(withoutCredit(choice, limitMoney))
  })

  /** It outlasts the amounts, which end with every look at a line. */
  const factoryName = ref('')
  watchEffect(() => (factoryName.value = payInfo.get()?.factoryName ?? factoryName.value))
  watch(endUserInfo.get, () => (factoryName.value = payInfo.get()?.factoryName ?? ''))

  async function submit() {
    const [row, lines] = [endUserInfo.get(), orderLines()]
    if (row && !isRead() && !(await action.read({ overlay: '加载中', load: record.read }))) return
    const pay = payInfo.get()
    const isComplete = passes([
      [!row, '请选择回收终端'],
      [!terminal.value?.dgBankNo, '该终端未维护银行信息，无法创建预支的订单'],
      [!lines.length, '请添加旧电'],
      ...lines.flatMap(lineChecks),
      [!pay?.otherPrice && !pay?.selfPayMoney, '请选择支付方式'],
    ])
    if (!isComplete) return
    await action.run({
      ...lost.watching(placeOrder(row!, lines, pay!)),
      before: orderPause.begin,
      overlay: '提交中',
      leaves: true,
      then(receipt) {
        orderSuccess.set(receipt ?? {})
        // The next order may have been begun before the answer came.
        if (orderLines() === lines) setLines([])
        restartAt(`${pages}/submitSuccess`)
      },
    })
  }

  return {
    record,
    terminal,
    batterylist: computed(orderLines),
    orderMoney: computed(() => totalOf(orderLines())),
    factoryName,
    lost,
    busy: computed(() => action.running.value || orderPause.lasts()),
    submit,
  }
}
