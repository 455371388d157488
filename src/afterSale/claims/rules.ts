import type { Check } from '@/common/forms/checks'
import { digest } from '@/common/records/recordChange'
import { isYes, no, photoIds, yes } from '../parts/records'
import { unmarked } from '../parts/rows'
import { isCollected, isReturned, type Answer, type ClaimPart, type ClaimReply, type EnteredPart } from './records'

export const blankPart = (): EnteredPart => ({
  goodsModel: '',
  goodsType: '',
  goodsBarcode: '',
  goodsCount: '1',
  goodsAh: '',
  goodsBrand: '',
  goodsKvah: '',
  goodsName: '',
  goodsSeries: '',
  goodsSku: '',
  goodsSpec: '',
  goodsWeight: '',
  lostStatus: no,
  lostCount: '0',
  inputs: '否',
  fileId: '',
})

/** Which parts a claim lists to be answered, in any order; empty where they are entered on the phone. */
export const listedParts = ({ oldGoodsList, canEdit }: ClaimReply) =>
  isYes(canEdit)
    ? ''
    : digest(oldGoodsList.map(part => [part.goodsModel, part.goodsType, part.goodsCount].join()).sort())

const notLost = { inputs: '否' as Answer, lostStatus: no, lostCount: '0' }

/** The parts as the form begins with them. Only a manager's are taken for complete until somebody says otherwise. */
export function partsAtStart({ qualityOrderMap: claim, oldGoodsList, canEdit }: ClaimReply, asManager: boolean) {
  function start(part: ClaimPart): EnteredPart {
    const proof = photoIds(part.oldFileId)[0] ?? ''
    const plain = { ...part, goodsBarcode: part.goodsBarcode ?? '', fileId: '' }
    const unanswered: EnteredPart = asManager
      ? { ...plain, ...notLost }
      : { ...plain, inputs: '', lostStatus: '', lostCount: '' }
    if (isCollected(claim)) return { ...plain, inputs: proof ? '是' : '否', fileId: proof }
    if (!isReturned(claim)) return unanswered
    if (isYes(canEdit)) return { ...plain, ...notLost }
    if (proof) return { ...plain, inputs: '是', lostStatus: yes, fileId: proof }
    // The field is there only once the part was answered.
    return part.oldFileId == null ? unanswered : { ...plain, ...notLost }
  }
  return oldGoodsList.length ? oldGoodsList.map(start) : [blankPart()]
}

/** Another answer than the one that stands. What was entered for a loss goes with it. */
export const answerFields = (inputs: Answer): Partial<EnteredPart> =>
  inputs === '是' ? { inputs, lostStatus: yes, lostCount: '' } : { ...notLost, fileId: '' }

/** The number of lost batteries as typed, and what was wrong with it. */
export function lostCountOf(typed: string, goodsCount: unknown): { count: string; problem?: string } {
  let count = typed.trim()
  let problem: string | undefined
  if (!count || Number(count) <= 0) return { count: '', problem: '数量不能为零' }
  if (/\D/.test(count)) {
    count = count.replace(/\D/g, '').replace(/^0/, '')
    problem = '请输入0-9的正整数'
  }
  return Number(count) > Number(goodsCount) ? { count: '', problem: '数量不能大于总数量' } : { count, problem }
}

export const checksOf = (part: EnteredPart, canEdit: unknown): Check[] =>
  isYes(canEdit)
    ? [[!part.goodsModel, '请选择电池型号']]
    : [
        [!part.inputs, '请选择是否丢失'],
        [part.inputs === '是' && !Number(part.lostCount), '请填写丢失数量'],
        [part.inputs === '是' && !part.fileId, '请上传丢失凭证'],
      ]

/** The parts as they are sent. The backend keeps the form's own fields with them. */
export const partsOut = (parts: EnteredPart[], canEdit: unknown) =>
  parts.map(part => ({
    ...unmarked(part),
    ...(isYes(canEdit) ? { lostStatus: no, lostCount: 0 } : { lostCount: Number(part.lostCount) }),
    popSelect: false,
    goodsKey: [],
    imgUpload: { size: 1, imgs: photoIds(part.fileId) },
  }))
