import { patient, requests, type Fields } from '@/common/requests/backend'
import { dataOf, pageOf, rowsOf } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import type { CardQuestion } from './cardList'
import type {
  CardFigures,
  CityCardRow,
  ManagerCityChoice,
  ProviderCardRankRow,
  ShopCardRankRow,
  WarrantyCardMonthRow,
  WarrantyCardRow,
} from './records'

const startDay = (month: string) => `${month}-01`

const readFigures = async (path: string, fields: Fields) =>
  dataOf(await requests.recycling<CardFigures>(path, fields, patient)) ?? {}

/** The user's own cards. */
export const readOwnFigures = () => readFigures('zbkController/queryUserZbkCount', { userId: neededUserId() })

/** The cards of a provider's shops. */
export const readShopFigures = () => readFigures('zbkController/queryFWSZbkData', { userId: neededUserId() })

/** The cards of everybody in a manager's cities. */
export const readManagerFigures = () => readFigures('zbkController/queryYWJLZbkMonthData', { ywjlId: neededUserId() })

/** A provider's shops with their cards of a month. */
export const readShopsOfMonth = async (month: string) =>
  rowsOf(
    await requests.recycling<WarrantyCardMonthRow[]>(
      'zbkController/queryZDSZbkMonthData',
      {
        userId: neededUserId(),
        startDay: startDay(month),
      },
      patient,
    ),
  )

const readRanking = async <Row>(path: string, month: string, more?: Fields) =>
  rowsOf(await requests.recycling<Row[]>(path, { ywjlId: neededUserId(), startDay: startDay(month), ...more }, patient))

export const readCitiesOfMonth = (month: string) =>
  readRanking<CityCardRow>('zbkController/queryYWJLZbkCityData', month)

export const readProviderRanking = (month: string, filter?: { recordInfo: string; cityId: string }) =>
  readRanking<ProviderCardRankRow>('zbkController/queryYWJLZbkFWSData', month, filter)

export const readShopRanking = (month: string) =>
  readRanking<ShopCardRankRow>('zbkController/queryYWJLZbkZDSData', month)

export const readManagerCities = async () =>
  rowsOf(
    await requests.recycling<ManagerCityChoice[]>(
      'zbkController/queryYWJLCityList',
      { ywjlId: neededUserId() },
      patient,
    ),
  )

/** With a `barcode` it gives the card of that battery alone. */
export const readCards = async ({ month, ...question }: CardQuestion, page: number, limit: number, barcode = '') =>
  pageOf(
    await requests.recycling<WarrantyCardRow[]>(
      'zbkController/queryUserZbkMonthList',
      {
        page,
        limit,
        ...question,
        startDay: startDay(month),
        barcode,
      },
      patient,
    ),
  )
