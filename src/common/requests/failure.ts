import { NetworkError } from '@/platform/http'
import { isSet } from '../values/codes'
import { brokenText, networkText, Refusal } from './reply'

/** Why a read gave nothing: no answer came, or the backend said no. */
export interface Failure {
  state: 'lost' | 'refused'
  /** What the user reads. */
  text: string
}

/** A request could not be made, for want of the phone's position or of an account. Its message says what is missing. */
export class Missing extends Error {
  override name = 'Missing'
}

/** An own id in the fields of a change: without it nothing goes out, since an empty one can mean "all". */
export function needed<Id extends number | string>(id: Id | null | undefined, missing = '没有采购账号') {
  if (!isSet(id)) throw new Missing(missing)
  return id as Id
}

/** Whether an error is one of those that a read or a change may end in. */
export const isExpected = (error: unknown) =>
  error instanceof NetworkError || error instanceof Refusal || error instanceof Missing

/** Any other error is a fault of ours: it is reported, and the user still gets a way to try again. */
export function failureOf(error: unknown): Failure {
  if (error instanceof NetworkError) return { state: 'lost', text: networkText }
  if (error instanceof Refusal || error instanceof Missing) return { state: 'refused', text: error.message }
  console.error(error)
  return { state: 'refused', text: brokenText }
}
