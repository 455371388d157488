/*
 * Runs the list of one battery type or pallet and the changes to a pallet's content. A pick
 * brought back from the picker waits among the loaded rows until a change sends it along: `merge`
 * starts once the list has reached its end, while a scan or a removal takes the same rows with it.
 * A successful change drops the waiting pick.
 */
import { ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { useKept } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { useTicks } from '@/common/records/ticks'
import { allPicked, pickedForPallet, picksByGroup, type SelectedBattery } from '../stock/selection'
import { editPallet, idsOf, readGoods } from './calls'
import { byPallet, isInStock, type GoodsRecord } from './goods'

/**
 * Status 10 makes `isInStock` true for a picked row, so a pallet that shows nothing but a waiting
 * pick counts as editable.
 */
const rowOf = ({ goodsId, goodsHsNo, goodsModel, brand, time, brandImgId }: SelectedBattery): GoodsRecord => ({
  goodsId,
  goodsHsNo,
  goodsModel,
  goodsBrandName: brand,
  goodsReceiverTime: time,
  goodsBrandImgId: brandImgId,
  goodsStatus: 10,
})

/** The batteries of one type or pallet, and the changes to a pallet that is still in stock. */
export function usePalletList() {
  const page = usePage<{ text: string; goodsStatus: string; showType: string }>()
  const { text = '', goodsStatus, showType } = page.query
  const isPallet = showType === byPallet && text !== ''
  const action = useAction()

  /** A completed pick that is not on the pallet yet. */
  const waiting = useKept('waiting', { rows: [] as GoodsRecord[] })
  const dropPick = () => void (waiting.rows = [])
  page.onShow(() => {
    // A pick made for another pallet fails the comparison with `text`, so its batteries are not
    // added here.
    if (pickedForPallet.take() === text && isPallet) waiting.rows = allPicked().map(rowOf)
  })

  async function load() {
    const own = await readGoods(text, { goodsStatus, showType, ...(!text && { hasTpNo: -1 }) })
    const ids = new Set(idsOf(own))
    // Once the backend lists a waiting battery on the pallet, its id is in `own` and the waiting
    // row is left out, so it shows once.
    return [...own, ...waiting.rows.filter(row => !ids.has(String(row.goodsId)))]
  }
  const list = usePagedList({ load, whole: true, reloadOnShow: true })

  const ticks = useTicks(
    () => list.rows.value,
    goods => goods.goodsId,
  )
  // After a phone call they stand.
  page.onHide(cause => cause === 'covered' && ticks.setAll(false))
  const editable = ref(false)
  watch(list.state, state => {
    if (state !== 'end') return
    const [first] = list.rows.value
    // The first row speaks for the whole pallet; without rows `editable` keeps its value.
    if (first) editable.value = isPallet && isInStock(first)
    if (waiting.rows.length) void merge()
  })

  /** The waiting pick stands among the rows, so every change takes it along. */
  const edit = (scanned: GoodsRecord[] = [], removed: GoodsRecord[] = []) => ({
    ...editPallet(text, { picked: idsOf(waiting.rows), scanned: idsOf(scanned), removed: idsOf(removed) }),
    overlay: '提交中',
    changed: () => void list.refresh(),
  })

  function edited(message: string) {
    showToast(message)
    if (waiting.rows.length) picksByGroup.clear()
    // Comes after the test above, which needs the rows that this empties.
    dropPick()
  }

  const merge = () =>
    action.run({
      ...edit(),
      then() {
        edited('添加成功')
        editable.value = true
      },
    })

  const addScanned = (goods: GoodsRecord) =>
    action.run({
      ...edit([goods]),
      then() {
        edited('添加成功')
        void list.refresh()
      },
    })

  // A ticked row may still be waiting and so be both picked and removed; `editPallet` filters out
  // the removed ids last, so it stays off the pallet.
  function remove() {
    if (!ticks.ticked.value.length) return showToast('请选择旧电')
    return action.run({
      ...edit([], ticks.ticked.value),
      ask: { title: '提示', text: '确认移除吗' },
      leaves: true,
      then() {
        edited('旧电移除成功')
        page.replacePage('/recycle/pages/oldBatLibrary/sc_oldBatList', { text, goodsStatus: 0, showType: byPallet })
      },
    })
  }

  function pick() {
    // The picker still has its ticks, and may change them.
    dropPick()
    page.openPage('/recycle/pages/batterySale/addBatterySaleList', { addTp: 1, tpDetail: text })
  }

  return { list, ticks, editable, waiting, action, merge, addScanned, remove, pick }
}
