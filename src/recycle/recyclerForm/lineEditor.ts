import { reactive, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { passes } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { orderLines, payChoice, setLines } from './handOvers'
import { checkFigure, lineChecks, newLine, tidyLine, type Figure } from './lines'
import { submitPage } from './routes'

export function useLineEditor() {
  const { page, query, onOpen, onClose, leaveTo } = usePage<{ index: string }>()
  onOpen(payChoice.clear)

  const index = query.index ? Number(query.index) : -1
  const held = orderLines()[index]
  const isStored = Boolean(held)
  const line = isStored ? reactive({ ...held }) : useDraft('line', newLine())

  // A line of the order changes as it is typed, also without "保存". Once it is deleted, its place is the next one's.
  if (isStored) {
    const writeBack = () => setLines(orderLines().map((other, at) => (at === index ? { ...line } : other)))
    const stop = watch(line, () => page.finished || writeBack(), { flush: 'sync' })
    onClose(() => {
      tidyLine(line)
      stop()
    })
  }

  function check(figure: Figure) {
    const problem = !page.finished && checkFigure(line, figure)
    if (problem) showToast(problem)
  }

  function finish(message: string) {
    showToast(message, { mask: true, duration: 1000 })
    leaveTo(submitPage, 1000)
  }

  function save() {
    if (page.finished) return
    // A phone's browser may leave the focus in a field when a button is tapped.
    tidyLine(line)
    if (!passes(lineChecks(line))) return
    if (!isStored) setLines([...orderLines(), { ...line }])
    finish('保存成功')
  }

  function remove() {
    if (page.finished) return
    setLines(orderLines().filter((_, at) => at !== index))
    finish('删除成功')
  }

  return { line, isStored, check, save, remove, isOver: () => page.finished }
}
