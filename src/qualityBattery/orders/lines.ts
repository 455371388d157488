import { hasFields } from '@/common/records/recordChange'
import { sameCode } from '@/common/values/codes'
import { isKnown } from '@/common/values/figures'
import { listIn } from '@/common/requests/reply'
import { checkResults, codeOf, type RepairOrder, type RepairOrderLine, type UnsentTest } from '../repairs/records'

/** What a test enters for a battery. */
export interface BatteryTest {
  goodsVoltage2: string
  goodsConductance2: string
  checkResult: string
  hasChange: number | undefined
  goodAttachment3: string
  goodAttachment4: string
  goodAttachment5: string
}

const onVisit = '待现场检测'
/** Then it is open whether the battery is replaced. */
export const waitsForVisit = ({ checkResult }: BatteryTest) => checkResult === onVisit

/** A stored "no" is the number 0, which is an answer. */
const changeOf = ({ hasChange }: RepairOrderLine) => (isKnown(hasChange) ? Number(hasChange) : undefined)

/** The test as the battery carries it. */
export const storedTest = (line: RepairOrderLine): BatteryTest => ({
  goodsVoltage2: line.goodsVoltage2 ?? '',
  goodsConductance2: line.goodsConductance2 ?? '',
  checkResult: line.checkResult ?? '',
  hasChange: changeOf(line),
  goodAttachment3: line.goodAttachment3 ?? '',
  goodAttachment4: line.goodAttachment4 ?? '',
  goodAttachment5: line.goodAttachment5 ?? '',
})

/** Where the entry of a test begins. */
export const firstTest = (line: RepairOrderLine): BatteryTest => ({
  ...storedTest(line),
  checkResult: line.checkResult || checkResults[0].text,
  hasChange: changeOf(line) ?? 1,
})

const isMeasured = (line: RepairOrderLine) => Boolean(line.goodsVoltage2 && line.goodsConductance2)

/** The tests with that of one more battery, or with a newer one. */
export function withTest(tests: UnsentTest[], line: UnsentTest) {
  const isSame = (other: RepairOrderLine) => codeOf(other) === codeOf(line)
  return tests.some(isSame) ? tests.map(other => (isSame(other) ? line : other)) : [...tests, line]
}

/** The order's batteries with what was tested and not sent yet. */
export function mergedLines(order: RepairOrder, unsent: RepairOrderLine[]): RepairOrderLine[] {
  const edits = new Map(unsent.map(line => [codeOf(line), line]))
  return listIn(order.goodsList).map(line => {
    const edit = edits.get(codeOf(line))
    return edit ? { ...line, ...storedTest(edit) } : line
  })
}

/** The batteries that count as tested, the unsent ones last. */
export function testedLines(order: RepairOrder, unsent: RepairOrderLine[]): RepairOrderLine[] {
  const isTested = (line: RepairOrderLine) =>
    line.checkResult && (isMeasured(line) || (line.goodsVoltage && line.goodsConductance))
  const stored = listIn(order.goodsList).filter(isTested).map(codeOf)
  const codes = new Set([...stored, ...unsent.map(codeOf)])
  const lines = new Map(mergedLines(order, unsent).map(line => [codeOf(line), line]))
  return [...codes].flatMap(code => lines.get(code) ?? [])
}

/** Why a test can't be submitted yet. */
export function testProblem(order: RepairOrder, unsent: RepairOrderLine[]) {
  const tested = new Set(testedLines(order, unsent).map(codeOf))
  const lines = mergedLines(order, unsent)
  const untested = lines.find(line => !tested.has(codeOf(line)))
  if (untested) return `电池条码为${untested.goodsBarCode}的电池未检测，请检测完成再提交`
  const incomplete = lines.find(line => !isMeasured(line))
  return incomplete && `电池条码为${incomplete.goodsBarCode}的电池未填写完整`
}

/** Why an audit can't be decided yet. */
export function auditProblem(order: RepairOrder, unsent: RepairOrderLine[]) {
  const incomplete = mergedLines(order, unsent).find(line => !isMeasured(line))
  return incomplete && `电池编号${incomplete.goodsBarCode}电压或电导未填写`
}

const lineIn = (order: RepairOrder, { goodsBarCode }: RepairOrderLine) =>
  listIn(order.goodsList).find(line => sameCode(line.goodsBarCode, goodsBarCode))

/** Whether a battery carries the same test as another record of it. */
function saysSame(line: RepairOrderLine, other: RepairOrderLine) {
  const values = Object.values(storedTest(line))
  return Object.values(storedTest(other)).every((value, at) => hasFields(values[at], value))
}

/** Whether the order has taken over these tests. */
export const holds = (order: RepairOrder, tests: RepairOrderLine[]) =>
  tests.every(test => {
    const stored = lineIn(order, test)
    return stored && saysSame(stored, test)
  })

/**
 * Whether these tests would replace only what their user has seen.
 *
 * @param shown the order on the screen: it shows the stored tests beside the unsent ones
 */
export const replaceSeen = (order: RepairOrder, tests: UnsentTest[], shown: RepairOrder) =>
  tests.every(test => {
    const stored = lineIn(order, test)
    const seen = test.seen ?? lineIn(shown, test)
    return !stored || !seen || saysSame(stored, seen) || saysSame(stored, test)
  })

/** The stored test that lies beneath the unsent one of a battery: "12.6 / 640 / 电池良好". */
export function replacedTest(order: RepairOrder, line: RepairOrderLine) {
  const stored = lineIn(order, line)
  if (!stored || saysSame(stored, line)) return ''
  return [stored.goodsVoltage2, stored.goodsConductance2, stored.checkResult].filter(Boolean).join(' / ')
}
