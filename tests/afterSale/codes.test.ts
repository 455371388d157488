import { reactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { ui } from '@/app/ui'
import { Refusal } from '@/common/requests/reply'
import { codeRules, useCodeEntry } from '@/afterSale/parts/codeEntry'
import { refill, type PartRow } from '@/afterSale/parts/rows'
import { NetworkError } from '@/platform/http'

const scanned = vi.hoisted(() => ({ text: '' }))
vi.mock('@/platform/scanner', () => ({ scanCode: async () => ({ ...scanned, typed: false }) }))

type Page = keyof typeof codeRules
interface Row extends PartRow {
  [field: string]: unknown
}

const settled = () => new Promise(resolve => setTimeout(resolve))
beforeEach(() => {
  ui.toast = undefined
  ui.dialogs = []
})

/** Two rows: the first has the code "AB1", the second is entered. */
function entry(page: Page) {
  const { field } = codeRules[page]
  const rows = reactive<Row[]>([
    { key: '1', [field]: 'AB1', codeState: 'known' },
    { key: '2', [field]: '', price: '80' },
  ])
  const asked: string[] = []
  const codes = useCodeEntry<Row, { type: string }>(page, {
    rows: () => rows,
    async load(code) {
      asked.push(code)
      if (code === 'LOST') throw new NetworkError()
      if (code === 'BARRED') throw new Refusal({ status: -1, message: '属于周转件' })
      if (code === 'BUSY') throw new Refusal({ status: -1, message: '系统忙' })
      return code === 'NONE' ? undefined : { type: 'AGM' }
    },
    fill: (row, { type }) => void (row.type = type),
    empty: row => refill(row, { [field]: '' }),
    forget: row => void (row.type = ''),
  })
  const [, row] = rows
  return {
    rows,
    row,
    codes,
    asked,
    code: () => row[field],
    async type(text: string) {
      codes.typed(row, text)
      void codes.left(row)
      await settled()
    },
    async scan(code: string, into = row) {
      scanned.text = `http://label.example.com/b?s=${code}&p=M`
      void codes.scan(into)
      await settled()
    },
    async told() {
      const [dialog] = ui.dialogs
      dialog?.answer(true)
      await settled()
      return dialog?.text ?? ui.toast?.text
    },
  }
}

const listed = '该电池已录入'
const listedToast = '该电池条码已录入'
const unknown = '该条码匹配不到产品!'
const barred = '该条码不可提报周转件/小循环申请单'

test.each<[Page, string, string | undefined, string]>([
  ['delivered', 'ab1', listed, ''],
  ['delivered', 'A-B 2_电', undefined, 'AB2_'],
  ['delivered', 'NONE', unknown, ''],
  ['delivered', 'BARRED', barred, ''],
  ['delivered', 'BUSY', '获取电池信息失败', ''],
  ['delivered', 'LOST', '网络异常', 'LOST'],
  ['byHand', 'BUSY', undefined, 'BUSY'],
  ['byHand', 'LOST', undefined, 'LOST'],
  ['oldSmallCycle', 'ab1', listed, ''],
  ['oldSmallCycle', 'N-1', undefined, 'N-1'],
  ['oldTurnover', 'ab1', listed, ''],
  ['oldTurnover', 'NONE', undefined, 'NONE'],
  ['report', 'ab1', listedToast, ''],
  ['detection', 'NONE', unknown, 'NONE'],
])('%s: "%s" is typed', async (page, text, told, left) => {
  const { type, told: tells, code } = entry(page)
  await type(text)
  expect([await tells(), code()]).toEqual([told, left])
})

test.each<[Page, string, string | undefined, string]>([
  ['delivered', 'AB1', listed, 'OLD'],
  ['delivered', ' ab1 ', listed, 'OLD'],
  ['delivered', 'OLD', listed, 'OLD'],
  ['delivered', 'NONE', unknown, ''],
  ['oldSmallCycle', 'ab1', listed, 'OLD'],
  ['oldSmallCycle', 'OLD', undefined, 'OLD'],
  ['oldSmallCycle', 'NONE', unknown, 'OLD'],
  ['oldSmallCycle', 'BUSY', '系统忙', 'OLD'],
  ['oldTurnover', 'ab1', listed, ''],
  ['oldTurnover', 'BUSY', '系统异常', 'OLD'],
  ['report', 'AB1', listedToast, 'OLD'],
  ['detection', 'AB1', listedToast, 'OLD'],
  ['detection', 'NONE', unknown, 'OLD'],
])('%s: "%s" is scanned into a row that has a code', async (page, text, told, left) => {
  const { row, scan, told: tells, code } = entry(page)
  row[codeRules[page].field] = 'OLD'
  await scan(text)
  expect([await tells(), code()]).toEqual([told, left])
})

test('a scanned text without a code says so', async () => {
  const { codes, row, told, asked } = entry('delivered')
  scanned.text = 'AB7'
  await codes.scan(row)
  expect([await told(), asked]).toEqual(['请扫描正确的条码', []])
})

test('a code is looked up once, and its product goes with it', async () => {
  const { type, row, asked } = entry('delivered')
  await type('N1')
  row.type = 'chosen by hand'
  await type('N1')
  expect([asked, row.type]).toEqual([['N1'], 'chosen by hand'])
  await type('N')
  expect([asked, row.type]).toEqual([['N1', 'N'], 'AGM'])
})

test('the button waits for the look-up, asks again for a lost one, and stays for an unknown code', async () => {
  const { codes, rows, row, type, asked, told } = entry('delivered')
  const goOn = vi.fn()
  codes.typed(row, 'N1')
  await codes.finish(goOn)
  expect([asked, row.type, goOn.mock.calls.length]).toEqual([['N1'], 'AGM', 1])

  await type('LOST')
  await codes.finish(goOn)
  expect(asked).toEqual(['N1', 'LOST', 'LOST'])
  codes.typed(row, 'NONE')
  await codes.finish(goOn)
  codes.typed(row, 'ab1')
  void codes.finish(goOn)
  // The tap that ended the typing arrives while the notice stands.
  void codes.finish(goOn)
  expect(await told()).toBe(listed)
  expect(rows.map(({ barCode }) => barCode)).toEqual(['AB1', ''])
  expect(goOn).toHaveBeenCalledOnce()
})

test('a refused code is refused again, however often it is typed', async () => {
  const { codes, row, type, told, asked } = entry('delivered')
  const goOn = vi.fn()
  for (const _ of [1, 2]) {
    await type('BARRED')
    expect([await told(), row.barCode]).toEqual([barred, ''])
  }
  codes.typed(row, 'BARRED')
  await codes.finish(goOn)
  expect([asked.length, goOn.mock.calls.length]).toEqual([3, 0])
})

test.each<[Page, number]>([
  ['delivered', 0],
  ['byHand', 1],
  ['detection', 1],
])('%s: a typed code whose look-up is lost goes on %i times', async (page, times) => {
  const { codes, row } = entry(page)
  const goOn = vi.fn()
  codes.typed(row, 'LOST')
  await codes.finish(goOn)
  expect(goOn).toHaveBeenCalledTimes(times)
})
