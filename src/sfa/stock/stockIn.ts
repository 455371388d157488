import { computed } from 'vue'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { batteryCodeFromQuery, hasBarcode, sameBarcode } from '@/common/trade/batteryCode'
import { sameCode, splitCodes } from '@/common/values/codes'
import { brokenText, payloadOf, type Refusal } from '@/common/requests/reply'
import { useTaps } from '@/common/navigation/taps'
import { scanCodes, type Scan } from '@/platform/scanner'
import { readBattery, readCarton, saveStockIn, type StockInOutcome } from './calls'
import { scannedBatteries, type StockInRow } from './pending'

const acknowledged = { confirmText: '我知道了', showCancel: false }
const notice = (text: string) => showDialog({ ...acknowledged, title: '提示', text })

/** Collects scanned batteries and takes them into the user's stock. */
export function useStockIn() {
  const { openPage } = usePage()
  const batteries = computed(() => scannedBatteries.get() ?? [])
  const action = useAction()
  const taps = useTaps()

  /** All of them, or none. Gives whether the scanner goes on. */
  async function add(found: StockInRow[]) {
    const known = batteries.value.find(row => found.some(({ barCode }) => sameBarcode(barCode, row.barCode)))
    if (known || !found.length) {
      void notice(known ? `${known.barCode}条码已添加` : '未查询到该条码')
      return false
    }
    scannedBatteries.set([...found.reverse(), ...batteries.value])
    return showDialog({ ...acknowledged, text: '添加成功' })
  }

  /** A label names one battery; any other text is the code of a carton. */
  async function take({ text }: Scan) {
    const isLabel = text.includes('s=')
    const code = isLabel ? batteryCodeFromQuery(text) : text
    if (!code) {
      showToast('无法识别该条码')
      return false
    }
    if (isLabel && batteries.value.some(row => sameBarcode(row.barCode, code))) return notice('该条码已添加')
    let goesOn = false
    await action.read({
      overlay: '加载中~',
      load: () => (isLabel ? readBattery(code) : readCarton(code)),
      refused: ({ message }) => void (isLabel ? notice(message) : showToast(message)),
      then: async found => (goesOn = await add(found)),
    })
    return goesOn
  }

  const scan = () => taps.counts() && scanCodes(take, () => [batteries.value.length])

  async function remove({ barCode }: StockInRow) {
    if (await showDialog({ title: '提示', text: '确定移除该条码吗?确定后移除' }))
      scannedBatteries.set(batteries.value.filter(row => row.barCode !== barCode))
  }

  async function clear() {
    if (await showDialog({ title: '提示', text: '确定清空条码,确定后清空' })) scannedBatteries.set([])
  }

  function markRefused({ barcodeList, msg }: StockInOutcome) {
    const refused = splitCodes(barcodeList)
    scannedBatteries.set(batteries.value.map(row => (hasBarcode(refused, row.barCode) ? { ...row, color: true } : row)))
    void showDialog({ title: '提示', text: msg || brokenText, showCancel: false })
  }

  const messageIn = ({ reply, message }: Refusal) => (payloadOf(reply) as StockInOutcome | undefined)?.msg || message

  function save() {
    const rows = batteries.value
    return action.run({
      ...saveStockIn(rows),
      overlay: '加载中',
      refused: refusal => showToast(messageIn(refusal)),
      then(outcome = {}) {
        if (sameCode(outcome.code, -1)) return markRefused(outcome)
        scannedBatteries.set([])
        const { inStorageCount = rows.length, inStorageTime, inStorageNo } = outcome
        openPage('/sfa/pages/uniqueCode/enterLibrary', { inStorageCount, inStorageTime, inStorageNo })
      },
    })
  }

  return { batteries, scan, remove, clear, save, running: action.running }
}
