import { no, ok, type Handler, type World } from '../practice'

export type Fields = Record<string, string>

/** A step gives its reply, a text to refuse with, or nothing when it is done. */
export const answer =
  (step: (fields: Fields, world: World) => unknown): Handler =>
  ({ fields }, world) => {
    const result = step(fields, world)
    return typeof result === 'string' ? no(result) : (result ?? ok())
  }

/** The parts of a text joined by ",". */
export const partsOf = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)

export const isCount = (value: unknown) => /^[1-9]\d*$/.test(String(value))

export const total = <Row>(rows: Row[], countOf: (row: Row) => number) =>
  rows.reduce((all, row) => all + countOf(row), 0)

/** Whether one of the texts holds the search word, in any case. No word finds everything. */
export const isFound = (word: string | undefined, texts: (string | undefined)[]) =>
  texts.some(text => (text ?? '').toLowerCase().includes((word ?? '').trim().toLowerCase()))

/** An empty filter lets everything through. */
export const fits = (wanted: string | undefined, value: unknown) => !wanted || wanted === String(value)
