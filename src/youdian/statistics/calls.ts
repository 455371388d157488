import { patient, requests } from '@/common/requests/backend'
import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'

type Figure = string | number | null
type Figures<Name extends string> = Partial<Record<Name, Figure>>

/** What a shop of the programme reached in a month. */
export type ProgrammeMonthFigures = { ydUserName?: string } & Figures<
  | 'score'
  | 'singleSaleNum'
  | 'saleCount'
  | 'saleTarget'
  | 'activeCount'
  | 'activeTarget'
  | 'proCount'
  | 'zavCount'
  | 'newUserCount'
  | 'activeChainCount'
  | 'visitCount'
  | 'visitZdsCount'
>

export type ProgrammeYearFigures = { ydUserName?: string } & Figures<
  | 'saleYearSum'
  | 'saleYearTarget'
  | 'activeUserCount'
  | 'activeYearTarget'
  | 'activeRate'
  | 'newUserYearCount'
  | 'registerCount'
>

/** A provider's shops in a month. */
export interface ProviderProgrammeReport extends Figures<'reachNum' | 'allNum' | 'reachRate'> {
  monthReport?: Maybe<ProgrammeMonthFigures[]>
  yearReport?: Maybe<ProgrammeYearFigures[]>
}

/** @param provider whose shops; without one the user's own */
export async function readProviderReport(month: string, provider = ''): Promise<ProviderProgrammeReport> {
  const fwsUserId = provider || sessionUser()?.userId
  return (
    dataOf(
      await requests.recycling<ProviderProgrammeReport>(
        'ydReportService/getYdReportByFwsUserId',
        { month, fwsUserId },
        patient,
      ),
    ) ?? {}
  )
}

export interface ProviderStandardRow extends Figures<'score80Count' | 'ydCount' | 'standardRate'> {
  fwsUserId: string | number
  fwsUserName?: string
}

export const readManagedProviders = async (managerId: string | number, month: string) =>
  rowsOf(
    await requests.recycling<ProviderStandardRow[]>('ydReportService/getFwsByManagerId', { month, managerId }, patient),
  )

/** A shop of the programme in a month, and its place among the others. */
export interface ProgrammeScorecard extends Figures<
  'currentSaleRanking' | 'currentSaleNum' | 'currentActiveRanking' | 'currentActiveNum'
> {
  /** `weedOut` 2 and 3: it is about to lose its place in the programme. */
  reportMonth?: Maybe<ProgrammeMonthFigures & Figures<'weedOut'>>
  /** `storeSubsidy` "0": no subsidy for its front yet. */
  reportYear?: Maybe<ProgrammeYearFigures & { khqsny?: string } & Figures<'visitGreater2User' | 'storeSubsidy'>>
  saleStartList?: Maybe<ProgrammeMonthFigures[]>
  activeStartList?: Maybe<ProgrammeMonthFigures[]>
}

export const readScorecard = async (month: string): Promise<ProgrammeScorecard> =>
  dataOf(
    await requests.recycling<ProgrammeScorecard>(
      'ydReportService/getYdDetailById',
      {
        month,
        ydUserId: sessionUser()?.userId,
      },
      patient,
    ),
  ) ?? {}

export interface CustomerFiguresRow extends Figures<
  'saleNum' | 'saleNumYear' | 'proNum' | 'proNumYear' | 'zavNum' | 'zavNumYear' | 'visitNum'
> {
  userId: string | number
  userName?: string
  customerStatus?: string | null
}

interface CustomerQuestion {
  month: string
  userName: string
  customerStatus: string
  /** "1": of a chain, "0": of none. */
  chain: string
}

/** The customers that the user's shop serves. */
export async function readCustomers(question: CustomerQuestion) {
  const found = await requests.recycling<{ dataList?: Maybe<CustomerFiguresRow[]> }>(
    'ydReportService/getZdsReportByYdUserId',
    { ydUserId: sessionUser()?.userId, ...question },
    patient,
  )
  return listIn(dataOf(found)?.dataList)
}

interface CustomerMonth extends Figures<'saleNum' | 'proNum' | 'zavNum' | 'visitNum'> {
  month?: string
}

export interface CustomerMonthReport {
  chain?: Figure
  /** The month from which it counts. */
  ydKhny?: string
  /** The last one sums up the year. */
  reportList?: Maybe<CustomerMonth[]>
}

export const readCustomerMonths = async (userId: string): Promise<CustomerMonthReport> =>
  dataOf(await requests.recycling<CustomerMonthReport>('ydReportService/getZdsReportByUserId', { userId }, patient)) ??
  {}

/** A provider's customers in a month. */
export interface DealerProviderRow extends Figures<'order_zds_num' | 'order_num' | 'zc_zds_num' | 'pf_num'> {
  user_record_name?: string
}

/** The user's own figures; none where nothing was counted. */
export const readAssessment = async (monthData: string): Promise<DealerProviderRow> =>
  rowsOf(
    await requests.recycling<DealerProviderRow[]>('userReportService/queryYdFwsList', {
      userId: sessionUser()?.userId,
      monthData,
    }),
  )[0] ?? {}

interface MonthSearch {
  monthData: string
  recordInfo: string
}
const allRows = { page: 1, limit: 999 }

/** The providers below a dealer. */
export const readDealerProviders = async (question: MonthSearch) =>
  rowsOf(
    await requests.recycling<DealerProviderRow[]>('userReportService/queryYdFwsList', {
      jxsId: sessionUser()?.userId,
      ...question,
      ...allRows,
    }),
  )

export interface CustomerOrders extends Figures<'order_num' | 'zbk_num'> {
  user_record_name?: string
}

export const readCustomerOrders = async (question: MonthSearch) =>
  rowsOf(
    await requests.recycling<CustomerOrders[]>('userReportService/queryYdZdsList', {
      userId: sessionUser()?.userId,
      ...question,
      ...allRows,
    }),
  )
