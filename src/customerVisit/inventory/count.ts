import { computed, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useDraft, useKept } from '@/common/forms/draft'
import { useRecord, type LoadedRecord } from '@/common/records/record'
import { Changed } from '@/common/records/recordChange'
import { customerIn } from '../visits/records'
import { readCount, readStockist, saveCount, type ReadCount, type Stockist } from './calls'
import { countedSeries, countForVisit, openedCount, openedSeries } from './handOvers'
import {
  figuresOf,
  isLocked,
  isStored,
  submitChecks,
  totalOf,
  totalsOf,
  type BatterySeries,
  type Figures,
  type StockCount,
} from './records'

interface Query {
  /** "2" when a visit asks for the count. */
  type: string
  /** The visited customer; without one it is the user's own stock. */
  info: string
  /** The count's id, if it has one already. */
  ckcjId: string
  /** The visit whose form takes the answer. */
  visitNo: string
}

/** A dealer's stock count from the first figure to its submission. */
export function useCount() {
  const { query, openPage, onShow, leave } = usePage<Query>()
  const { type, info, visitNo } = query
  const draft = useDraft('count', { typed: {} as Partial<Figures> })

  // A stored count is read by its id: once it is submitted, the dealer's number leads to the next one.
  const kept = useKept('opened', { id: query.ckcjId ?? '' })
  const record: LoadedRecord<ReadCount & { stockist: Stockist }> = useRecord(
    async () => {
      const stockist = record.data.value?.stockist ?? (await readStockist(info))
      const read = await readCount(kept.id, stockist.dealerNcNo)
      if (read && isStored(read.count)) kept.id = String(read.count.id)
      return read && { ...read, stockist }
    },
    { reloadOnShow: true },
  )
  const count = computed(() => record.data.value?.count ?? {})
  const figures = computed(() => figuresOf(count.value, draft.typed))
  const series = computed(() => totalsOf(count.value, record.data.value?.series ?? []))

  function takeOver(counted?: StockCount) {
    const read = record.data.value
    if (counted && read) record.data.value = { ...read, count: { ...read.count, ...counted } }
  }
  onShow(() => takeOver(countedSeries.take()))
  function openSeries({ name, name1, list }: BatterySeries) {
    openedSeries.set({ name, name1, list })
    openedCount.set(count.value)
    const customer = customerIn(info)
    // The number may have been looked up: the first series would create the count without it.
    const userDealerNcNo = record.data.value?.stockist.dealerNcNo
    openPage('/customerVisit/pages/inventory/addsery', {
      info: customer && JSON.stringify({ ...customer, userDealerNcNo }),
    })
  }

  /** Gives the visit the count that was taken for it. */
  function handBack() {
    if (visitNo && kept.id) countForVisit.set({ id: kept.id, totalCount: totalOf(series.value), for: visitNo })
  }
  // Submitted by a try without an answer, or from another phone: the visit would begin a second one.
  watch(count, () => isLocked(count.value) && handBack())

  /** What was typed since these figures went out stays. */
  function forgetTyped(sent: Partial<Figures>) {
    const names = Object.keys(draft.typed) as (keyof Figures)[]
    const since = names.filter(name => draft.typed[name] !== sent[name])
    draft.typed = Object.fromEntries(since.map(name => [name, draft.typed[name]]))
  }

  const action = useAction(record.reload)

  async function save(submits: boolean) {
    if (submits && !passes(submitChecks(figures.value, series.value))) return
    // It may have been stored by now: the re-read behind its first series, or the answer to a save, can get lost.
    if (!isStored(count.value) && !(await action.read({ load: record.read, overlay: '加载中' }))) return
    const stockist = record.data.value?.stockist
    if (!stockist) return
    const fields = () => ({ ...figures.value, qtNum: figures.value.qtNum || '0' })
    const shown = () => JSON.stringify([figures.value, series.value])
    const stays = !submits && type !== '2'
    const sent = { ...draft.typed }
    await action.run({
      ...saveCount(count.value, stockist, fields, submits),
      ask: submits ? `是否确定提交“${stockist.name ?? ''}”的库存数据？` : undefined,
      overlay: '提交中~',
      async before(now?: StockCount) {
        const seen = shown()
        // What was not typed here stays as a colleague has counted it meanwhile, but nobody submits that unseen.
        takeOver(now)
        if (submits && shown() !== seen) throw new Changed()
        // Already now: the answer can get lost, and the user go back without it.
        handBack()
      },
      async then() {
        // Only the backend knows the id of a count that is new. Until it is read the page stays, or the visit gets none.
        if (!kept.id || stays) await record.read()
        showToast(submits ? '提交成功' : '保存成功,保存后还可修改')
        if (stays) return forgetTyped(sent)
        handBack()
        leave(300)
      },
    })
  }

  return {
    record,
    count,
    values: figures,
    enter: (name: keyof Figures, value = '') => void (draft.typed[name] = value),
    series,
    openSeries,
    save,
    running: action.running,
  }
}
