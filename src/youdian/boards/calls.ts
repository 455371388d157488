import { patient, requests } from '@/common/requests/backend'
import { dataOf, rowsOf, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { isManager } from '../programme/calls'

type Figure = string | number | null

/** A shop that the backend has picked for a monthly board. */
export interface BoardRow {
  ydUserName?: string
  monthStr?: string | null
  /** 1: for its sales, otherwise for its active customers. */
  salesStart?: string | number
  score?: Figure
}

export async function readBoard(name: string) {
  const userId = sessionUser()?.userId
  const whose = isManager() ? { managerId: userId } : { fwsUserId: userId }
  return rowsOf(await requests.recycling<BoardRow[]>(`ydReportService/${name}`, whose, patient))
}

/** Where a provider stands in a reward plan; what the fields count depends on the plan. */
export interface PlanFigures {
  zbk_num1?: Figure
  zbk_num2?: Figure
  s1?: Figure
  s2?: Figure
  jl1?: Figure
  jl2?: Figure
  /** Newly signed certified shops. */
  rzd_num?: Figure
  user_id?: string | number
}

export const readPlanFigures = async (month: string, type: number) =>
  dataOf(
    await requests.recycling<PlanFigures>(
      'zbkController/queryQMZZdata',
      { month, userId: sessionUser()?.userId, type },
      patient,
    ),
  )

interface PlanRanking {
  list?: Maybe<{ user_record_name?: string; data1?: Figure }[]>
  user?: Maybe<{ ph?: Figure; data1?: Figure }>
}

export const readPlanRanking = async (nowMonth: string, type: number) =>
  dataOf(
    await requests.recycling<PlanRanking>(
      'zbkController/queryPHListdata',
      {
        nowMonth,
        userId: sessionUser()?.userId,
        type,
      },
      patient,
    ),
  )
