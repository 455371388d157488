import { computed, ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { defineHandOver } from '@/common/navigation/handOver'
import { usePagedList } from '@/common/records/pagedList'
import { useTicks } from '@/common/records/ticks'
import { allPicked, hsSeledDcObj, pickedForPallet, type SelectedBattery } from '../stock/selection'
import { editPallet, idsOf, readGoods } from './calls'
import { byPallet, isInStock, type GoodsRecord } from './goods'

/** A completed pick that is not on its pallet yet. It outlives a reload, but not the page that took it. */
const waitingPick = defineHandOver<{ goodsTpNo: string; rows: GoodsRecord[] }>('waitingPick', { kept: true })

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

  if (pickedForPallet.take() === text && isPallet) waitingPick.set({ goodsTpNo: text, rows: allPicked().map(rowOf) })
  // An older list of the same pallet may lie below this one.
  const ownsPick = isPallet && waitingPick.get()?.goodsTpNo === text
  const waiting = computed(() => (ownsPick && waitingPick.get()?.rows) || [])
  const dropPick = () => void (ownsPick && waitingPick.clear())
  page.onClose(dropPick)

  async function load() {
    const own = await readGoods(text, { goodsStatus, showType, ...(!text && { hasTpNo: -1 }) })
    const ids = new Set(idsOf(own))
    return [...own, ...waiting.value.filter(row => !ids.has(String(row.goodsId)))]
  }
  const list = usePagedList({ load, whole: true, reloadOnShow: true })

  const ticks = useTicks(
    () => list.rows.value,
    goods => goods.goodsId,
  )
  const editable = ref(false)
  watch(list.state, state => {
    if (state === 'loading') ticks.setAll(false)
    if (state !== 'end') return
    const [first] = list.rows.value
    if (first) editable.value = isPallet && isInStock(first)
    if (waiting.value.length) void merge()
  })

  /** The waiting pick stands among the rows, so every change takes it along. */
  const edit = (scanned: GoodsRecord[] = [], removed: GoodsRecord[] = []) => ({
    ...editPallet(text, { picked: idsOf(waiting.value), scanned: idsOf(scanned), removed: idsOf(removed) }),
    overlay: '提交中',
  })

  function edited(message: string) {
    showToast(message)
    if (waiting.value.length) hsSeledDcObj.clear()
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
