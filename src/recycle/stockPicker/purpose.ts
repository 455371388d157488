import type { Navigation } from '@/app/page'
import { withQuery } from '@/app/registry'
import { recyclingPlatform } from '@/common/session/recyclingAccount'
import { chosenReceiver } from '../transfers/choices'
import { gatheredCount, gatherPick } from '../warehouse/gathered'
import { finishedSelection, keptGathering, pickedForPallet, pickedGroups } from '../stock/selection'

/** What the stock list is opened for. */
export interface StockQuery {
  /** "2" offers a centre the grouping by tray code. */
  type?: string
  /** For a sale, where the unit would otherwise transfer. */
  toAdd?: string
  /** The order whose batteries are replaced. */
  editId?: string
  /** To change a selection that was handed on before. */
  edit?: string
  /** The transfer order to return to. */
  toId?: string
  /** For a pallet. */
  addTp?: string
  /** The code of the existing pallet to fill. */
  tpDetail?: string
}

export const isSelling = ({ toAdd, editId }: StockQuery) => Boolean(toAdd || editId) || recyclingPlatform() === 'HSWD'

const transferForm = '/recycle/pages/newTransAcc/nTransAccIndex'

/** Finishes the selection and goes to the page that it was made for. */
export function handOn({ openPage, replacePage, leaveTo }: Navigation, query: StockQuery) {
  const { tpDetail, addTp, edit, toId } = query
  if (tpDetail) {
    finishedSelection.clear()
    keptGathering.clear()
    pickedForPallet.set(tpDetail)
    return leaveTo(
      withQuery('/recycle/pages/oldBatLibrary/sc_oldBatList', { text: tpDetail, goodsStatus: 0, showType: 4 }),
    )
  }
  if (addTp) {
    gatherPick()
    return leaveTo(withQuery('/recycle/pages/oldBatLibrary/addTp', { totalCount: gatheredCount() }))
  }
  finishedSelection.set(pickedGroups())
  keptGathering.clear()
  if (isSelling(query)) {
    const buyers = '/recycle/pages/batterySale/selctUnit'
    return edit ? leaveTo(buyers) : openPage(buyers)
  }
  if (edit) return replacePage(transferForm, toId ? { toId, chanarr: 'yes' } : {})
  chosenReceiver.clear()
  openPage(transferForm)
}
