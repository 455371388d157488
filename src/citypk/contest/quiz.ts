import { sameCode } from '@/common/values/codes'
import { dateText } from '@/common/values/dates'
import { exact } from '@/common/values/numbers'
import type { Eligibility, QuizQuestion } from './calls'

/** The halls that award points, by their rule. */
export const quizRules = {
  101: { hall: 'silver', points: 200, name: '银Veyl馆' },
  102: { hall: 'gold', points: 300, name: '金Veyl馆' },
} as const
export type QuizRule = keyof typeof quizRules

const skipped = ['2022-03-14', '2022-03-21']

/** On Mondays from noon to midnight. */
export function isQuizTime(time: number) {
  const date = new Date(time)
  return date.getDay() === 1 && date.getHours() >= 12
}

/** On these days no hall opens, whatever the week. */
export const isSkipped = (time: number) => skipped.includes(dateText(time))

/** The hall that a week of the contest belongs to. */
function hallOf(week: number) {
  if (week > 2 && week <= 6) return 'silver'
  return week > 6 && week < 11 ? 'gold' : undefined
}

export type HallState = 'open' | 'used' | 'shut'

interface Halls {
  silver: HallState
  gold: HallState
  points: Eligibility['jf']
}

export const shutHalls: Halls = { silver: 'shut', gold: 'shut', points: '' }

/** @param isLevel15 the gold hall stays shut for such a provider */
export function hallsFor(week: number, eligibility: Eligibility | undefined, isLevel15: boolean): Halls {
  const hall = hallOf(week)
  const state = !eligibility || sameCode(eligibility.is_answer, 1) ? 'open' : 'used'
  return {
    silver: hall === 'silver' && sameCode(eligibility?.is_jh, 1) ? state : 'shut',
    gold: hall === 'gold' && !isLevel15 ? state : 'shut',
    points: eligibility?.jf,
  }
}

/** The gold hall asks for a balance. */
export const isShort = (points: Halls['points']) => exact(points).lt(30)

/** "A:10:00-17:00;B:…": a text may hold colons of its own. */
export function optionsOf({ q_select }: QuizQuestion) {
  return (q_select ?? '')
    .split(';')
    .filter(entry => entry.trim())
    .map(entry => {
      const [option = '', ...content] = entry.split(':')
      return { option: option.trim(), content: content.join(':') }
    })
}

const numerals = '一 二 三 四 五 六 七 八 九 十 十一 十二 十三 十四 十五 十六 十七 十八 十九 二十'.split(' ')
export const numeral = (number: number) => numerals[number - 1] ?? String(number)
