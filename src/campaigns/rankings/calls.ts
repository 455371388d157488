import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { BoardReply, MonthlyBoardType, SalesWarningRow } from './boards'

export const readMonthlyBoard = async (nowMonth: string, type: MonthlyBoardType) =>
  dataOf(
    await requests.doPost3<BoardReply>('zbkController/queryPHListdata', {
      nowMonth,
      userId: sessionUser()?.userId,
      type,
    }),
  ) ?? {}

/** The certified shops of a provider; of the user without one. */
export const readSalesWarning = async (provider?: string) =>
  rowsOf(
    await requests.doPost3<SalesWarningRow[]>('zbkController/queryFWSYgList', {
      userId: provider || sessionUser()?.userId,
    }),
  )
