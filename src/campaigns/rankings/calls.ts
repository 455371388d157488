/*
 * Reads the monthly rankings and a provider's sales warnings; both requests pass the patient
 * option.
 */
import { patient, requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { BoardReply, MonthlyBoardType, SalesWarningRow } from './boards'

/**
 * Falls back to an empty reply, so callers can read list and user without first checking the reply
 * itself; either may still be missing.
 */
export const readMonthlyBoard = async (nowMonth: string, type: MonthlyBoardType) =>
  dataOf(
    await requests.recycling<BoardReply>(
      'zbkController/queryPHListdata',
      {
        nowMonth,
        userId: sessionUser()?.userId,
        type,
      },
      patient,
    ),
  ) ?? {}

/** The certified shops of a provider; of the user without one. */
export const readSalesWarning = async (provider?: string) =>
  rowsOf(
    await requests.recycling<SalesWarningRow[]>(
      'zbkController/queryFWSYgList',
      {
        userId: provider || sessionUser()?.userId,
      },
      patient,
    ),
  )
