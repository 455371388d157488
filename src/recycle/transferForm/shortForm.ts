import { usePage } from '@/app/page'
import { checkOf, passes, showProblem, type Check } from '@/common/forms/checks'
import { shortEntry } from './calls'
import { useDayPrices } from './dayPrices'
import { useEntries } from './entries'
import { chooserPage, noFactory, noLines, noTransferPoint, typePickerPage, useSaving, vehicleChecks } from './form'
import { heldCards, pickedLines, shortFormLines, transferPointPrices } from './handOvers'
import { useOrderLines } from './orderLines'

/** A transfer order with nothing but lines, plate and payee. Its receiver is headed as a transfer point, but is a factory. */
export function useShortForm() {
  const { openPage } = usePage()
  const entries = useEntries(false)
  const { entered, recordId } = entries
  const orderLines = useOrderLines(entries, {
    rules: () => ({ short: true }),
    from: [shortFormLines, pickedLines],
  })
  const prices = useDayPrices(entries, orderLines)
  const { action, lost, save } = useSaving(entries, orderLines)

  function addLines() {
    if (!recordId.value) return showProblem(noTransferPoint)
    void action.read({
      overlay: '加载中',
      load: prices.published,
      then(rows) {
        transferPointPrices.set(rows)
        heldCards.clear()
        openPage(typePickerPage, { jzzyd: true })
      },
    })
  }

  function submit() {
    const checks: Check[] = [
      [!recordId.value, noFactory],
      checkOf(orderLines.problem()),
      ...vehicleChecks(entered),
      [!orderLines.lines.value.length, noLines],
      checkOf(prices.problem()),
    ]
    if (!passes(checks)) return
    const { carNo, receiver, toExceptDate, toZyNo } = entered
    const toGoodsList = orderLines.lines.value.map(shortEntry)
    void save({ carNo, receiver, recordId: recordId.value, toExceptDate, toZyNo, toGoodsList })
  }

  const chooseReceiver = () => openPage(chooserPage, { change: true })

  return { entries, orderLines, prices, action, lost, chooseReceiver, addLines, submit }
}
