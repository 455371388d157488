import { parties } from '@/common/session/parties'
import { RecyclerOrderFilter as filters } from './states'

const shared = [
  { label: '待审核', filter: filters.toReview },
  { label: '待支付', filter: filters.toPay },
  { label: '已完成', filter: filters.done },
]

/** What tells the recycler's home from the dealer's. */
export const orderLists = {
  recycler: {
    party: parties.SQHSS,
    hint: '请输入回收终端名称或订单编号',
    tabs: [
      { label: '全部', filter: filters.allOfRecycler },
      ...shared,
      { label: '不通过/取消', filter: filters.refusedOrCancelled },
    ],
  },
  dealer: {
    party: parties.JXS,
    hint: '请输入回收单位名称或订单编号',
    tabs: [{ label: '全部', filter: filters.allOfDealer }, ...shared, { label: '审核不通过', filter: filters.refused }],
  },
}
