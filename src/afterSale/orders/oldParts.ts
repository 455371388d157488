import { ref, shallowRef } from 'vue'
import type { Check } from '@/common/forms/checks'
import type { OldPart } from './records'

/** What the test of an old battery must tell. A stored row may lack a field altogether, and passes. */
export const testChecks = (row: OldPart): Check[] => [
  [row.goodsElectronic === '', '请填写电压'],
  [row.goodsConductance === '', '请填写电导'],
  [row.faultConfirm === '', '请选择故障确认'],
  [row.fileId === '', '请上传电池检测'],
]

/** An old battery of a small-cycle order, which a new one may replace. */
export const blankReplaced = (): OldPart => ({
  goodsBarcode: '',
  goodsType: '',
  changeStatus: '',
  servicerPrice: '',
  stationPrice: '',
  goodsElectronic: '',
  goodsConductance: '',
  faultConfirm: '',
  fileId: '',
})

export const replacedChecks = (row: OldPart): Check[] => [
  [row.goodsBarcode === '', '请填写电池条码'],
  [row.goodsType === '', '请填写电池品型'],
  [row.changeStatus === '', '请选择是否更换'],
  ...testChecks(row),
]

/** A fee that was left out is not sent. */
export const withoutEmptyFees = ({ servicerPrice, stationPrice, ...row }: OldPart): OldPart => ({
  ...row,
  ...(servicerPrice !== '' && { servicerPrice }),
  ...(stationPrice !== '' && { stationPrice }),
})

export type OldPartSheet = 'type' | 'answer' | 'fault'

/** The sheets in which a row's fields are chosen: which one is open, and for which row. */
export function useOldPartSheets() {
  const chosen = shallowRef<OldPart>()
  const sheet = ref<OldPartSheet>()
  function choose(row: OldPart, what: OldPartSheet) {
    chosen.value = row
    sheet.value = what
  }
  return { chosen, sheet, choose }
}
