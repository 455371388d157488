/*
 * Reads the ZAV campaign's figures for the session's user: a single record for the provider, and
 * the rows of shops that match a question.
 */
import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { ZavProviderFigures, ZavShopRow } from './figures'

export const readProviderFigures = async () =>
  dataOf(await requests.recycling<ZavProviderFigures>('userService/queryFwsZavAct', { userId: sessionUser()?.userId }))

interface ShopQuestion {
  nowMonth: string
  /** '1' asks for newly opened gold shops only. */
  userType: string
  /** A part of the shop's name. */
  recordName: string
}

/**
 * The question is spread into the request, so its field names are the backend's and cannot be
 * renamed here alone.
 */
export const readShops = async (question: ShopQuestion) =>
  rowsOf(
    await requests.recycling<ZavShopRow[]>('userService/queryZdsZavActList', {
      userId: sessionUser()?.userId,
      ...question,
    }),
  )
