import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { ZavProviderFigures, ZavTerminalRow } from './figures'

export const readProviderFigures = async () =>
  dataOf(await requests.recycling<ZavProviderFigures>('userService/queryFwsZavAct', { userId: sessionUser()?.userId }))

export interface TerminalQuestion {
  nowMonth: string
  /** '1' asks for newly opened gold shops only. */
  userType: string
  /** A part of the shop's name. */
  recordName: string
}

export const readTerminals = async (question: TerminalQuestion) =>
  rowsOf(
    await requests.recycling<ZavTerminalRow[]>('userService/queryZdsZavActList', {
      userId: sessionUser()?.userId,
      ...question,
    }),
  )
