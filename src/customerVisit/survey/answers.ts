import { splitCodes } from '@/common/values/codes'
import { photoOf, textOf } from '../visits/texts'
import type { VisitRecord } from '../visits/records'
import { sections, type ChoiceQuestion } from './questions'

interface Choice {
  chosen: string[]
  /** What was typed beside the fixed answers. */
  free: string
}

type Options = Pick<ChoiceQuestion, 'options' | 'most' | 'free'>

/**
 * A stored answer holds what was chosen, then what was typed, all joined by commas. The typed text may have commas of
 * its own: it begins with the first part that can't be a choice.
 */
export function readChoice({ options, most = options.length, free }: Options, stored: unknown): Choice {
  const parts = splitCodes(stored)
  if (!free) return { chosen: options.filter(option => parts.includes(option)), free: '' }
  const isChoice = (part: string, at: number) => at < most && options.includes(part) && parts.indexOf(part) === at
  const typed = parts.findIndex((part, at) => !isChoice(part, at))
  return typed < 0 ? { chosen: parts, free: '' } : { chosen: parts.slice(0, typed), free: parts.slice(typed).join() }
}

export const choiceText = ({ options }: Options, { chosen, free }: Choice) =>
  [...options.filter(option => chosen.includes(option)), free].filter(Boolean).join()

/** After a tap on an option: a single choice moves, of several no more than allowed are ticked. */
export function tapped({ options, most = options.length }: Options, chosen: string[], option: string) {
  if (most === 1) return [option]
  if (chosen.includes(option)) return chosen.filter(other => other !== option)
  return chosen.length < most ? [...chosen, option] : chosen
}

const choices = sections.flatMap(({ questions }) =>
  questions.filter((question): question is ChoiceQuestion => question.kind === 'choice'),
)

/** The answers as a visit holds them; without one, none is given. */
export const readSurvey = (visit: VisitRecord = {}) => ({
  photos: { s15: photoOf(visit.s15), s61: photoOf(visit.s61), s62: photoOf(visit.s62), s63: photoOf(visit.s63) },
  texts: {
    s1: textOf(visit.s1),
    s2: textOf(visit.s2),
    s4: textOf(visit.s4),
    s8: textOf(visit.s8),
    s11: textOf(visit.s11),
    s12: textOf(visit.s12),
    s14: textOf(visit.s14),
  },
  choices: Object.fromEntries(
    choices.map(question => [question.name, readChoice(question, visit[question.name])]),
  ) as Record<ChoiceQuestion['name'], Choice>,
})

type Survey = ReturnType<typeof readSurvey>

export const surveyFields = ({ photos, texts, choices: given }: Survey) => ({
  ...photos,
  ...texts,
  ...Object.fromEntries(choices.map(question => [question.name, choiceText(question, given[question.name])])),
})
