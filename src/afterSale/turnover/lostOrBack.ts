import type { Check } from '@/common/forms/checks'
import { testChecks, withoutEmptyFees } from '../orders/oldParts'
import type { OldPart } from '../orders/records'
import { without } from '../orders/rules'
import { isYes, no, yes } from '../parts/records'

/** An old battery of a turnover order, which came back or is lost. */
export const blankOld = (isLost = false): OldPart => ({
  lostStatus: isLost ? yes : no,
  goodsBarcode: '',
  goodsType: '',
  goodsElectronic: '',
  goodsConductance: '',
  faultConfirm: '',
  stationPrice: '',
  fileId: '',
  goodsCount: '',
  goodsRemark: '',
})

export const oldChecks = (row: OldPart): Check[] =>
  isYes(row.lostStatus)
    ? [
        [row.goodsType === '', '请选择电池品型'],
        [!Number(row.goodsCount), '请填写丢失数量'],
        [row.goodsRemark === '', '请填写丢失原因'],
      ]
    : [[row.goodsBarcode === '', '请填写电池条码'], [row.goodsType === '', '请选择电池品型'], ...testChecks(row)]

/** The row without what belongs to the other answer. */
export const trimmedOld = (row: OldPart) =>
  isYes(row.lostStatus)
    ? without(withoutEmptyFees(row), 'goodsBarcode', 'goodsElectronic', 'goodsConductance', 'fileId')
    : without(withoutEmptyFees(row), 'goodsCount')
