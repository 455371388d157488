import { isOneOf } from '@/common/values/codes'
import type { Generation } from './records'

/** The states in the order in which the lists offer them, with the text of each generation. 0 stands for all. */
const texts: [state: number, first: string | undefined, second: string][] = [
  [0, '审核状态', '审核状态'],
  [1, '草稿', '草稿'],
  [12, undefined, '待优店备档确认'],
  [3, '待业务经理备档审核', '待业务经理备档审核'],
  [4, '待省总备档审核', '待省总备档审核'],
  [5, '待销售运营部备档审核', '待销售运营部备档审核'],
  [13, undefined, '优店备档确认不通过'],
  [2, '备档审核不通过', '业务经理备档审核不通过'],
  [14, undefined, '省总备档审核不通过'],
  [15, undefined, '销售运营部备档审核不通过'],
  [6, '备档审核通过', '备档审核通过'],
  [16, undefined, '待优店验收确认'],
  [7, '验收审核不通过', '业务经理验收审核不通过'],
  [8, '待业务经理验收审核', '待业务经理验收审核'],
  [9, '待省总验收审核', '待省总验收审核'],
  [10, '待销售运营部验收审核', '待销售运营部验收审核'],
  [17, undefined, '优店验收确认不通过'],
  [18, undefined, '省总备档验收不通过'],
  [19, undefined, '销售运营部验收审核不通过'],
  [11, '验收审核通过', '验收审核通过'],
]

/** What the state filter offers. The first generation's order is that of its codes. */
export function statesOf(generation: Generation) {
  const states = texts.flatMap(([value, first, second]) => {
    const text = generation === 1 ? first : second
    return text ? [{ value, text }] : []
  })
  return generation === 1 ? states.sort((one, other) => one.value - other.value) : states
}

export const stateText = (generation: Generation, state: unknown) =>
  statesOf(generation).find(({ value }) => isOneOf(state, value))?.text ?? ''

/** The states of a shop that was filed and those of its acceptance, as the progress filter sends them. */
export const progress: Record<Generation, [filing: string, acceptance: string]> = {
  1: ['(1,2,3,4,5,6)', '(7,8,9,10,11)'],
  2: ['(1,2,3,4,5,6,12,13,14,15)', '(7,8,9,10,11,16,17,18,19)'],
}

/** What a record goes through: in each stage it waits for somebody's consent, or has been refused it. */
const stages = [[1, 12, 13], [3, 2], [4, 14], [5, 15], [6, 16, 17], [8, 7], [9, 18], [10, 19], [11]]

/** How many have agreed to a record. The first generation's refusals may come from a later stage too. */
export const stageOf = (state: unknown) => stages.findIndex(states => isOneOf(state, ...states))

export const isRefused = (state: unknown) => isOneOf(state, 2, 7, 13, 14, 15, 17, 18, 19)

/** The page of the form that shows a record: "ys" while the shop is being accepted, else "jd". */
export const formPageOf = (state: unknown) => (isOneOf(state, 7, 8, 9, 10, 16, 17, 18, 19) ? 'ys' : 'jd')
