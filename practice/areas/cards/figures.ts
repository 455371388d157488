/*
 * Counts and lists issued warranty cards for shops, providers and managers. A handler first works
 * out which users are meant, from a user id, a provider's shops or a manager's cities; `cardsOf`
 * then picks their cards by dealer id and `inMonth` narrows them to a month. The results are
 * recomputed from `world` on each request and nothing is stored, so a newly issued card shows up
 * in the next answer. `cardList` goes its own way through `dealersAsked`, because it accepts
 * dealer ids as well as user ids.
 */
import { batchOf, goodsOfCard, issuedCards, shopOfCard, type IssuedCard } from '../../cards/cards'
import { cutPage, no, ok, timeText, type Area, type Handler, type World } from '../../practice'
import { idsOf, type PracticeUser } from '../../users'

/**
 * The battery code comes along because `cardList` derives goods and batch number from it.
 */
type Card = IssuedCard & { code: string }

/**
 * Cards carry this points id as their `dealerId`, not the user id, so every comparison with a card
 * has to go through it.
 */
const dealerIdOf = ({ record }: PracticeUser) => idsOf(record.userId).points
const nameOf = ({ record }: PracticeUser) => record.userRecordName

/**
 * A card is taken once however often its dealer is named, and no parties means no cards.
 */
function cardsOf(world: World, parties: PracticeUser[]) {
  const dealers = parties.map(dealerIdOf)
  return issuedCards(world).filter(card => dealers.includes(card.dealerId))
}

/**
 * Compares the year and month at the start of the text: '2026-03-15' and '2026-03' both select
 * cards whose time begins with '2026-03'. An empty `startDay` selects all cards.
 */
const inMonth = (cards: Card[], startDay: string) => cards.filter(({ time }) => time.startsWith(startDay.slice(0, 7)))

/**
 * A shop points to its provider with `userPid`, which is turned into text before it is compared
 * with the id.
 */
const shopsOf = ({ users }: World, userId: string) =>
  [...users.values()].filter(({ record }) => record.userType === 'ZDS' && String(record.userPid) === userId)

/** The latest fourteen months, also those without a card. */
function figuresOf(cards: Card[]) {
  // Read once, so that the day, the month and the list of months agree even if midnight passes
  // meanwhile.
  const today = timeText()
  const [year, month] = today.split('-').map(Number)
  // `month` counts from 1 and Date from 0, hence the minus one. Months below zero roll back into
  // the previous year: for February 2026, `at` 3 gives month -2, which is November 2025. Day 1
  // keeps short months from spilling over. The current month comes first.
  const months = Array.from({ length: 14 }, (_, at) => timeText(+new Date(year, month - 1 - at, 1)).slice(0, 7))
  return ok({
    zbkData: {
      nowCount: cards.filter(({ time }) => time.slice(0, 10) === today.slice(0, 10)).length,
      nowMonthCount: inMonth(cards, today).length,
      allCount: cards.length,
    },
    zbkList: months.map(text => ({ month: text, zbkcount: inMonth(cards, text).length })),
  })
}

function citiesOf({ users }: World, managerId: string) {
  // Ids and names are two comma lists that belong together by position, so both must keep the same
  // order. A missing name leaves `area_name` undefined. Without any ids there is still one entry,
  // with an empty id, since splitting '' gives [''].
  const { customerCityIds = '', customerCityName = '' } = users.get(managerId)?.reply ?? {}
  const names = customerCityName.split(',')
  return customerCityIds.split(',').map((area_id, at) => ({ area_id, area_name: names[at] }))
}

/** Everybody in a manager's cities who can issue cards, or all in one of them. */
function partiesOf(world: World, managerId: string, cityId = '') {
  // `cityId` only narrows the manager's own cities. With 420100 and 420500, asking for 420100
  // leaves that one, and asking for 110100 leaves none and so finds nobody.
  const cities = citiesOf(world, managerId).flatMap(({ area_id }) => (!cityId || area_id === cityId ? area_id : []))
  return [...world.users.values()].filter(
    ({ record }) => ['FWS', 'ZDS'].includes(record.userType) && cities.includes(String(record.cityId)),
  )
}

const managerFigures: Handler = ({ fields }, world) => figuresOf(cardsOf(world, partiesOf(world, fields.ywjlId)))

const cityCounts: Handler = ({ fields: { ywjlId, startDay } }, world) =>
  ok(
    citiesOf(world, ywjlId).map(({ area_id: cityId, area_name: cityName }) => ({
      cityId,
      cityName,
      zbkCount: inMonth(cardsOf(world, partiesOf(world, ywjlId, cityId)), startDay).length,
    })),
  )

const providerRanking: Handler = ({ fields }, world) => {
  const { ywjlId, startDay, cityId, recordInfo = '' } = fields
  // Without a `cityId` all the manager's cities count. An empty search text fits every provider
  // that has a name; one without a name is dropped.
  const rows = partiesOf(world, ywjlId, cityId)
    .filter(party => party.record.userType === 'FWS' && nameOf(party)?.includes(recordInfo.trim()))
    .map(party => {
      const { userId } = party.record
      const fwsCount = inMonth(cardsOf(world, [party]), startDay).length
      // Shops are found through their provider, not through the city, so a shop elsewhere still
      // adds to its provider. Three own cards and five from shops make an `allCount` of 8.
      const zdsCount = inMonth(cardsOf(world, shopsOf(world, userId)), startDay).length
      return {
        user_record_name: nameOf(party),
        user_id: userId,
        wholesaleId: dealerIdOf(party),
        fwsCount,
        zdsCount,
        allCount: fwsCount + zdsCount,
      }
    })
  // Ties keep the order in which the users are stored, as the sort is stable.
  return ok(rows.sort((one, other) => other.allCount - one.allCount))
}

const shopRanking: Handler = ({ fields: { ywjlId, startDay } }, world) => {
  // Shops without a card in the month stay in the ranking, with zero.
  const rows = partiesOf(world, ywjlId)
    .filter(({ record }) => record.userType === 'ZDS')
    .map(shop => ({
      user_record_name: nameOf(shop),
      wholesaleId: dealerIdOf(shop),
      zbkcount: inMonth(cardsOf(world, [shop]), startDay).length,
    }))
  return ok(rows.sort((one, other) => other.zbkcount - one.zbkcount))
}

/** A provider's user id stands for its shops, its dealer id for itself. */
function dealersAsked(world: World, { userId, dealerId, dealerId1 }: Record<string, string>) {
  const user = world.users.get(userId)
  // An unknown user adds nobody. The dealer ids are passed on even when undefined, which is why
  // `cardList` checks that at least one is real.
  const named = user?.record.userType === 'FWS' ? shopsOf(world, userId) : user ? [user] : []
  return [dealerId, dealerId1, ...named.map(dealerIdOf)]
}

/**
 * An empty filter lets everything through. Otherwise one of the listed values must be equal as
 * text: '1,3' fits the number 3 but not 13.
 */
const matches = (values = '', value: unknown) => !values || values.split(',').includes(String(value))

const cardList: Handler = ({ fields }, world) => {
  const { startDay, searchKey = '', userClass, fgkField, goodsBrand, barcode } = fields
  const dealers = dealersAsked(world, fields)
  // Without this check a request that names no dealer would look like a month without cards.
  if (!dealers.some(Boolean)) return no('缺少门店信息')
  // Month, dealer and barcode are settled on the bare cards, so goods and shop are looked up only
  // for those that remain. The sort works on the filtered copy and puts the newest first.
  const rows = inMonth(issuedCards(world), startDay)
    .filter(({ dealerId, code }) => dealers.includes(dealerId) && (!barcode || code === barcode))
    .sort((one, other) => other.time.localeCompare(one.time))
    .flatMap(({ code, dealerId, time, carOwnerMobile }) => {
      const shop = shopOfCard(world, dealerId)!
      const row = {
        ...goodsOfCard(code),
        battery_batch_number: batchOf(code),
        is_rz: Number(shop.record.authAuditStatus) === 1 ? 1 : 0,
        d_company_name: nameOf(shop),
        car_owner_mobile: carOwnerMobile,
        battery_buy_time: time,
      }
      // Batch number, phone and shop name form one text, so a single search key finds any of them;
      // an empty key finds all.
      const searched = `${row.battery_batch_number} ${carOwnerMobile} ${row.d_company_name}`
      const isWanted =
        searched.includes(searchKey.trim()) &&
        matches(userClass, shop.record.userClass) &&
        matches(fgkField, row.fgk_field) &&
        matches(goodsBrand, row.fgk_gs_brand)
      // An empty array disappears in `flatMap`, which drops the row.
      return isWanted ? row : []
    })
  // The total is taken before the page is cut, so it covers all matching rows and not just those
  // sent.
  return ok(cutPage(rows, fields), { total: rows.length })
}

export default {
  title: '质保卡',
  after: ['cards/cards'],
  endpoints: {
    'battery zbkController/queryUserZbkCount': ({ fields }, world) =>
      figuresOf(cardsOf(world, [world.users.get(fields.userId)!])),
    'battery zbkController/queryFWSZbkData': ({ fields }, world) =>
      figuresOf(cardsOf(world, shopsOf(world, fields.userId))),
    'battery zbkController/queryZDSZbkMonthData': ({ fields }, world) =>
      ok(
        shopsOf(world, fields.userId).map(shop => ({
          d_company_name: nameOf(shop),
          dealer_id: dealerIdOf(shop),
          zbkcount: inMonth(cardsOf(world, [shop]), fields.startDay).length,
        })),
      ),
    'battery zbkController/queryYWJLZbkMonthData': managerFigures,
    'battery zbkController/queryYWJLZbkCityData': cityCounts,
    'battery zbkController/queryYWJLZbkFWSData': providerRanking,
    'battery zbkController/queryYWJLZbkZDSData': shopRanking,
    'battery zbkController/queryYWJLCityList': ({ fields }, world) => ok(citiesOf(world, fields.ywjlId)),
    'battery zbkController/queryUserZbkMonthList': cardList,
  },
  // A function, so that the month in the last link is worked out when the links are asked for.
  links: () => [
    { text: '终端商质保卡统计', as: 'shop', page: '/zbk/pages/statistics/index' },
    { text: '服务商质保卡统计', as: 'provider', page: '/zbk/pages/statistics/index' },
    { text: '业务经理质保卡统计', as: 'manager', page: '/zbk/pages/statistics/indexYWJL' },
    {
      text: '服务商排行（武汉市）',
      as: 'manager',
      page: `/zbk/pages/statistics/ranking-list-FWS?cityId=420100&address=${encodeURIComponent('武汉市')}`,
    },
    { text: '终端商排行', as: 'manager', page: '/zbk/pages/statistics/ranking-list-ZDS?area=1' },
    { text: '当月质保卡列表', as: 'shop', page: `/zbk/pages/statistics/zbk-list?dealer_id=${idsOf('100201').points}` },
    {
      text: '电工终端商用车质保卡',
      as: 'provider',
      page: `/zbk/pages/statistics/zbk-list?screen=true&userId=100101&date=${timeText().slice(0, 7)}`,
    },
  ],
} satisfies Area
