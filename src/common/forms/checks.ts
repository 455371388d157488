import { markField } from '@/app/markField'
import { showToast } from '@/app/ui'

/** What is wrong with a form, and the words for it; also the field's name, where the words don't tell it. */
export type Check = [wrong: boolean, message: string, field?: string]

/** Takes up what a part of the form has found wrong by itself. */
export const checkOf = (problem: string | undefined): Check => [Boolean(problem), problem ?? '']

/** The message of the first check that fails, or nothing. */
export const problemOf = (checks: Check[]) => checks.find(([wrong]) => wrong)?.[1]

/** Says why a form is refused, and leads to the field that the words speak of. */
export function showProblem(message: string, field = message) {
  showToast(message)
  void markField(field)
}

/** Validates a form: shows the first problem, and gives true when there is none. */
export function passes(checks: Check[]) {
  const problem = checks.find(([wrong]) => wrong)
  if (problem) showProblem(problem[1], problem[2])
  return !problem
}
