import { showToast } from '@/app/ui'

/** What is wrong with a form, and the words for it. */
export type Check = [wrong: boolean, message: string]

/** The message of the first check that fails, or nothing. */
export const problemOf = (checks: Check[]) => checks.find(([wrong]) => wrong)?.[1]

/** Validates a form: shows the first problem as a toast, and gives true when there is none. */
export function passes(checks: Check[]) {
  const problem = problemOf(checks)
  if (problem) showToast(problem)
  return !problem
}
