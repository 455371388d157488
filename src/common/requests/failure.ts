import { NetworkError } from '@/platform/http'
import { brokenText, networkText, Refusal } from './reply'

/** Why a read gave nothing: no answer came, or the backend said no. */
export interface Failure {
  state: 'lost' | 'refused'
  /** What the user reads. */
  text: string
}

/** A read that needs the phone's position could not be made. */
export class NoPosition extends Error {
  override name = 'NoPosition'
}

/** Whether an error is one of those that a read or a change may end in. */
export const isExpected = (error: unknown) =>
  error instanceof NetworkError || error instanceof Refusal || error instanceof NoPosition

/** Any other error is a fault of ours: it is reported, and the user still gets a way to try again. */
export function failureOf(error: unknown): Failure {
  if (error instanceof NetworkError) return { state: 'lost', text: networkText }
  if (error instanceof Refusal) return { state: 'refused', text: error.message }
  if (error instanceof NoPosition) return { state: 'refused', text: '未获取到当前位置' }
  console.error(error)
  return { state: 'refused', text: brokenText }
}
