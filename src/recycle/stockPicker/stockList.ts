import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sum } from '@/common/values/numbers'
import { usePagedList } from '@/common/records/pagedList'
import { recyclingPlatform } from '@/common/session/recyclingAccount'
import { readStockBatteries, readStockGroups, type StockGroupRow } from '../stock/calls'
import { handOn, isSelling, type StockQuery } from './purpose'
import {
  allPicked,
  chosenDisplay,
  clearPicks,
  displayType,
  editedOrderId,
  groupKey,
  groupValue,
  pick,
  pickedIn,
  picksByGroup,
  selected,
  setPicks,
  type StockDisplayType,
} from '../stock/selection'

export interface StockGroup {
  key: string
  totalNum: number
}

const displays: { text: string; value: StockDisplayType }[] = [
  { text: '按类型展示', value: '1' },
  { text: '按安时数展示', value: '2' },
  { text: '按极板数展示', value: '3' },
  { text: '按托盘码展示', value: '4' },
]

/** "No tray code" can come twice, as null and as the empty text. */
function groupsOf(rows: StockGroupRow[]): StockGroup[] {
  const counts = new Map<string, number>()
  for (const row of rows) {
    const key = groupKey(row.goods_type)
    counts.set(key, sum(counts.get(key), row.totalNum).toNumber())
  }
  return [...counts].map(([key, totalNum]) => ({ key, totalNum }))
}

/** The stock in groups. Ticks and totals are not stored: they follow from the selection. */
export function useStockList() {
  const page = usePage<StockQuery>()
  const { query } = page
  const action = useAction()
  const forPallet = Boolean(query.addTp)
  const forSale = isSelling(query) && !forPallet
  page.onOpen(() => {
    // What was picked for another order would take the place of its batteries.
    if (!query.edit && editedOrderId.get() !== query.editId) clearPicks()
    if (query.editId) editedOrderId.set(query.editId)
  })

  const offersTrays = forPallet || (query.type === '2' && recyclingPlatform() === 'SCZX')
  const options = offersTrays ? displays : displays.slice(0, 3)
  const lastDisplay = () => options.find(({ value }) => value === displayType())?.value ?? '1'
  const showType = ref(lastDisplay())

  const pallet = forPallet ? ({ hasTpNo: -1 } as const) : {}
  const orderId = () => editedOrderId.get() ?? ''
  const stockFilter = () => ({ goodsStatus: orderId() ? 0 : 10 })

  async function batteriesIn(key: string, showType: StockDisplayType, filter = {}) {
    const question = { type: forSale ? 1 : 2, showType, orderId: orderId(), ...filter, ...pallet }
    return (await readStockBatteries(groupValue(key), question)).map(selected)
  }

  // A page that is out of sight leaves the selection alone: another one may be working on it.
  let inSight = true
  page.onHide(() => (inSight = false))
  page.onClose(() => (inSight = false))

  /** The picks move to another grouping only when all of it has come, so a failed read loses none. */
  async function readGroups(asked: StockDisplayType) {
    const groups = groupsOf(
      await readStockGroups({
        type: forSale ? 2 : 3,
        orderId: isSelling(query) ? orderId() : '',
        showType: asked,
        ...stockFilter(),
        ...pallet,
      }),
    )
    const regroups = asked !== displayType() && allPicked().length > 0
    const members = regroups ? await Promise.all(groups.map(({ key }) => batteriesIn(key, asked))) : undefined
    if (!inSight || asked !== showType.value) return groups

    if (members) {
      const carried = new Set(allPicked().map(({ goodsId }) => String(goodsId)))
      setPicks(groups.map(({ key }, at) => [key, members[at].filter(({ goodsId }) => carried.has(String(goodsId)))]))
    } else {
      const listed = new Set(groups.map(({ key }) => key))
      setPicks(Object.entries(picksByGroup.get() ?? {}).filter(([key]) => listed.has(key)))
    }
    chosenDisplay.set(asked)
    return groups
  }

  const list = usePagedList({ filters: showType, load: readGroups, whole: true, idOf: group => group.key })
  const groups = list.rows

  function show(display: StockDisplayType) {
    const isSame = display === showType.value
    showType.value = display
    return isSame ? list.refresh() : list.restart()
  }
  let isNew = true
  page.onShow(() => {
    inSight = true
    if (!isNew) void show(lastDisplay())
    isNew = false
  })

  const isWhole = ({ key, totalNum }: StockGroup) => totalNum > 0 && pickedIn(key).length === totalNum

  /** The groups that answered are picked, also when another one fails. */
  function pickWhole(chosen: StockGroup[], filter = {}) {
    async function load() {
      const answers = await Promise.allSettled(chosen.map(({ key }) => batteriesIn(key, showType.value, filter)))
      if (!inSight) return
      const counts = new Map<string, number>()
      answers.forEach((answer, at) => {
        if (answer.status === 'rejected') return
        pick(chosen[at].key, answer.value)
        counts.set(chosen[at].key, answer.value.length)
      })
      // The batteries are newer than the list's count; with the old count the group could never be unticked.
      groups.value = groups.value.map(({ key, totalNum }) => ({ key, totalNum: counts.get(key) ?? totalNum }))
      for (const answer of answers) if (answer.status === 'rejected') throw answer.reason
    }
    return action.read({ overlay: '加载中', load })
  }

  return {
    list,
    options,
    showType: computed(() => showType.value),
    forPallet,
    totalCount: computed(() => groups.value.reduce((total, group) => total + group.totalNum, 0)),
    isWhole,
    all: computed(() => groups.value.some(isWhole) && groups.value.every(group => !group.totalNum || isWhole(group))),
    /** Until the list has come, the selection may hold groups that have left the stock. */
    isRead: computed(() => groups.value.length > 0 || list.state.value === 'end'),
    regroup: show,
    tick: (group: StockGroup, on: boolean) => (on ? pickWhole([group], stockFilter()) : pick(group.key, [])),
    tickAll: (on: boolean) => (on ? pickWhole(groups.value) : setPicks([])),
    openGroup({ key }: StockGroup) {
      const mode = forPallet ? { tp: 1 } : query.toAdd || query.editId ? { editId: true } : {}
      page.openPage('/recycle/pages/batterySale/selectSaleList', { typeName: groupValue(key), ...mode })
    },
    finish: () => (allPicked().length ? handOn(page, query) : showToast('请选择电池')),
  }
}
