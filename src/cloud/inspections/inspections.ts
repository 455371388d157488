import { isOneOf } from '@/common/values/codes'

/** A battery that the provider looks at for the maker. */
export interface Inspection {
  qualityId: string
  orderNo?: string
  qualityStatus?: string
  goodsName?: string
  goodsCount?: string | number
  addTime?: string
  receiverName?: string
  receiverMobile?: string
  receiverAddress?: string
  /** What follows stands in the full record, once the inspection is done. */
  qualityTime?: string
  qualityResult?: string
  /** "1": a new battery was fitted. "-1": none was. */
  needChange?: string | number
  /** File ids, joined by ",". */
  qualityImgs?: string
  qualityRemark?: string
}

/** What each state is called in the list, where a state without a name keeps the job away, and on the full record. */
const stateTexts: Record<string, { list?: string; detail?: string }> = {
  1: { detail: '待派单' },
  2: { list: '待质检', detail: '待质检' },
  3: { list: '质检完成', detail: '已质检' },
  4: { list: '质检完成', detail: '质检完成' },
  5: { detail: '已取消' },
  99: { list: '待质检' },
}
export const inspectionState = (inspection: Partial<Inspection>, place: 'list' | 'detail') =>
  stateTexts[inspection.qualityStatus ?? '']?.[place] ?? ''

/** Still to be done: it can be refused or begun. */
export const isOpen = ({ qualityStatus }: Inspection) => isOneOf(qualityStatus, 2, 99)
