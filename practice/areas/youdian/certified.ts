/*
 * Produces the statistics of certified and lithium shops for a shop, a provider or a manager. The
 * figures are calculated from a shop's userId and the month, mostly through someOf, so details,
 * lists and totals agree without being stored. A request first picks its shops with asked or
 * shopsOf, then turns each into a row with shopRow or lithiumRow, and then filters or sums the
 * rows. A change to a row's formula therefore moves the lists and the totals together.
 */
import type {
  CertifiedShopOwnFigures,
  CertifiedShopRow,
  CertifiedShopYearFigures,
  ElectricianShopFigures,
  LithiumRewardItem,
  LithiumShopFigures,
  LithiumShopRow,
  ManagerProviderRow,
} from '@/sfa/certified/records'
import { monthOf } from '@/common/values/dates'
import { ok, type Area, type Handler, type Link, type World } from '../../practice'
import { fits, isFound, total, type Fields } from '../../sales/answer'
import { userByAccount, type PracticeUser } from '../../users'

/** Always the same for a shop and month, and another for each. */
export const someOf = (userId: string, month: string, most: number) =>
  (Number(userId) * 7 + Number(month.replace('-', '')) * 13) % (most + 1)

/** Two months count: what else was sold in the year is the same for all. */
function counts(userId: string, month: string, most: number) {
  // Both parts lie between 0 and most. For userId 100203, '2024-08' and most 18, this month gives
  // 11 and the one before 17, so year is 11 + 17 + 54 = 82.
  const now = someOf(userId, month, most)
  return { month: now, year: now + someOf(userId, monthOf(month, -1), most) + most * 3 }
}

/**
 * One of seven volumes in steps of 42, from 120 to 372.
 */
export const volumeOf = ({ record }: PracticeUser) => 120 + (Number(record.userId) % 7) * 42
/**
 * Ids divisible by 3 belong to 2023 and the others to 2024; no other year occurs.
 */
const yearOf = ({ record }: PracticeUser) => (Number(record.userId) % 3 ? 2024 : 2023)
/**
 * Shops for commercial vehicles count as electricians too, since either word in the class is
 * enough.
 */
const isElectrician = ({ record }: PracticeUser) => /电工|商用车/.test(String(record.userClass))

/**
 * Takes a test instead of an id, so that one provider and a whole set of them can use the same
 * search.
 */
export const shopsOf = ({ users }: World, isTheirs: (provider: string) => boolean) =>
  [...users.values()].filter(({ record }) => record.userType === 'ZDS' && isTheirs(String(record.userPid)))
export const isCertified = ({ record }: PracticeUser) => Number(record.authAuditStatus) === 1
/** Every other certified shop sells lithium batteries as well. */
const isLithium = (user: PracticeUser) => isCertified(user) && Number(user.record.userId) % 2 === 1

/** A manager's city companies, by their users' ids. */
const companies: Record<string, string> = { 100381: '武汉市', 100382: '宜昌市' }

/**
 * A company is tied to its providers only through the city name on their records.
 */
export const providersOf = ({ users }: World, company = '') =>
  [...users.values()].filter(({ record }) => record.userType === 'FWS' && fits(companies[company], record.cityName))

/** The shops of a provider, or of a manager's whole area. */
function asked(world: World, { userId, ywjlId }: Fields) {
  // ywjlId wins over userId: when it is sent, the shops of all its providers are taken together.
  const providers = new Set(ywjlId ? providersOf(world, ywjlId).map(({ record }) => record.userId) : [userId])
  return shopsOf(world, provider => providers.has(provider))
}

const monthIn = ({ nowMonth }: Fields) => nowMonth || monthOf(Date.now())

function shopRow(user: PracticeUser, month: string): CertifiedShopRow & { isDb: string; warrantyAuthType: string } {
  const { userId, userRecordName } = user.record
  // The three maxima bound the month's figures: up to 18 cards, 9 of the brand and 3 gifts.
  const [cards, brand, gifts] = [18, 9, 3].map(most => counts(userId, month, most))
  const yearQYnum = volumeOf(user)
  // isDb is '1' once the month's cards reach half of a twelfth of the yearly volume. For a volume
  // of 204 the limit is 204 / 24 = 8.5, so 9 cards pass and 8 do not.
  return {
    user_record_name: userRecordName,
    auth_audit_time: `${yearOf(user)}-03-18 10:24:06`,
    warranty_auth_type_name: `${yearOf(user)}年联保认证店`,
    yearQYnum,
    monthZBKnum: cards.month,
    yearZBKnum: cards.year,
    monthZBKBLnum: brand.month,
    yearZBKBLnum: brand.year,
    monthCarnum: gifts.month,
    yearCarnum: gifts.year,
    isDb: cards.month >= yearQYnum / 24 ? '1' : '2',
    warrantyAuthType: yearOf(user) === 2024 ? '4' : '2',
  }
}

function yearFigures(shops: PracticeUser[], year: number, month: string): CertifiedShopYearFigures {
  // As yearOf knows only two years, the calls for 2024 and 2023 split the certified shops without
  // overlap or remainder.
  const signed = shops.filter(shop => yearOf(shop) === year)
  const rows = signed.map(shop => shopRow(shop, month))
  const yearQYnum = total(signed, volumeOf)
  const [monthZBKnum, yearZBKnum] = [
    total(rows, row => Number(row.monthZBKnum)),
    total(rows, row => Number(row.yearZBKnum)),
  ]
  // The PS figures exceed the ZBK ones by 1 a month and 4 a year for each shop. ownFigures adds
  // the same amounts, so a provider's totals match its shops' own pages.
  return {
    rzNum: signed.length,
    monthQYnum: Math.round(yearQYnum / 12),
    yearQYnum,
    dbNum: rows.filter(({ isDb }) => isDb === '1').length,
    monthPSnum: monthZBKnum + signed.length,
    yearPSnum: yearZBKnum + signed.length * 4,
    monthZBKnum,
    yearZBKnum,
    jfJL: year === 2024 ? signed.length * 20 : 0,
  }
}

const shopFigures: Handler = ({ fields }, world) => {
  const month = monthIn(fields)
  const shops = asked(world, fields)
  const electricians = shops.filter(isElectrician)
  const certified = shops.filter(isCertified)
  // Certified shops that miss the isDb limit in this month; fwsYg reports them with 6 cards each.
  const weak = certified.filter(shop => shopRow(shop, month).isDb === '2')
  // With 5 electricians newDgdHYZds is 10 / 3 rounded down, so 3. newDgdZdsZbkNum uses the same
  // maximum of 18 as shopRow, which keeps it equal to the sum of those shops' monthly cards.
  return ok({
    nowZdsNum: 1,
    // Nothing was counted yesterday.
    nowDgdZdsNum: null,
    dgdZdsZbkLastNum: electricians.length * 2,
    zdsNum: shops.length,
    dgdZdsNum: electricians.length,
    newDgdZds: Math.min(1, electricians.length),
    newDgdHYZds: Math.floor((electricians.length * 2) / 3),
    newDgdZdsZbkNum: total(electricians, ({ record }) => counts(record.userId, month, 18).month),
    jfJL: electricians.length * 10,
    rzd2024: yearFigures(certified, 2024, month),
    rzd2023: yearFigures(certified, 2023, month),
    fwsYg: { zds: weak.length, zbkNum: weak.length * 6 },
  } satisfies ElectricianShopFigures)
}

function lithiumRow(user: PracticeUser, month: string): LithiumShopRow {
  const { userId, userRecordName } = user.record
  // rewardsOf, used below, is a const declared after this function. That works because rows are
  // only built when a request comes in, after the module has loaded.
  const [delivered, cards] = [6, 5].map(most => counts(userId, month, most))
  return {
    userId,
    userRecordName,
    sginStartTime: '2025-06-01 09:00:00',
    yearSignCount: 18 + (Number(userId) % 5) * 6,
    ldMonthPSnum: delivered.month,
    ldYearPSnum: delivered.year,
    ldMonthZDKnum: cards.month,
    ldYearZDKnum: cards.year,
    ldMonthAmount: rewardsOf(userId, month).length * 50,
  }
}

/**
 * The shop and month decide whether none, one, two or all three articles appear. Their px values
 * are 5, 9 and 6, as 4 and 8 are reduced modulo 7 to 4 and 1.
 */
const rewardsOf = (userId: string, month: string): LithiumRewardItem[] =>
  ['LFP-12V60', 'LFP-24V100', 'LFP-24V200']
    .slice(0, someOf(userId, month, 3))
    .map((goods_sku, at) => ({ goods_sku, px: 5 + ((at * 4) % 7) }))

const lithiumFigures: Handler = ({ fields }, world) => {
  const rows = asked(world, fields)
    .filter(isLithium)
    .map(shop => lithiumRow(shop, monthIn(fields)))
  // Sums one column over the rows; the field has to be a numeric one, as a name would turn the sum
  // into NaN.
  const all = (field: keyof LithiumShopRow) => total(rows, row => Number(row[field]))
  return ok({
    ldZDSnum: rows.length,
    ldYearQYnum: all('yearSignCount'),
    ldMonthPSnum: all('ldMonthPSnum'),
    ldYearPSnum: all('ldYearPSnum'),
    ldMonthZDKnum: all('ldMonthZDKnum'),
    ldYearZDKnum: all('ldYearZDKnum'),
  } satisfies LithiumShopFigures)
}

/** A shop's rewards of this month and the last, so that there is always something to look at. */
const ownFigures: Handler = ({ fields: { userId } }, { users }) => {
  const user = users.get(userId)
  // An unknown or uncertified shop gets a successful answer without figures, not an error.
  if (!user || !isCertified(user)) return ok()
  const month = monthOf(Date.now())
  const row = shopRow(user, month)
  const lithium = isLithium(user) ? lithiumRow(user, month) : undefined
  // When lithium is undefined its spread adds no fields. qsZBKnum is 6 for a shop below the limit,
  // the same amount that shopFigures counts for each weak shop.
  return ok({
    ...row,
    monthPSnum: Number(row.monthZBKnum) + 1,
    yearPSnum: Number(row.yearZBKnum) + 4,
    xs_status: row.isDb,
    qsZBKnum: row.isDb === '1' ? 0 : 6,
    ...(lithium && {
      ...lithium,
      ld_auth_audit_time: lithium.sginStartTime,
      ldYearQYnum: lithium.yearSignCount,
      ldAmountList: [month, monthOf(month, -1)].map(monthData => ({
        monthData,
        ldCount: rewardsOf(userId, monthData).length,
      })),
    }),
  } satisfies CertifiedShopOwnFigures)
}

const certifiedShops: Handler = ({ fields }, world) => {
  // isDb, warrantyAuthType and the gifts exist only on the calculated rows, so filtering has to
  // wait until shopRow has run. isGift is compared with 1 for a shop with gifts this month and 0
  // for one without.
  const { recordInfo, isDb, warrantyAuthType, isGift } = fields
  return ok(
    asked(world, fields)
      .filter(isCertified)
      .map(shop => shopRow(shop, monthIn(fields)))
      .filter(
        row =>
          isFound(recordInfo, [row.user_record_name]) &&
          fits(isDb, row.isDb) &&
          fits(warrantyAuthType, row.warrantyAuthType) &&
          fits(isGift, row.monthCarnum ? 1 : 0),
      ),
  )
}

const providers: Handler = ({ fields }, world) => {
  const month = monthIn(fields)
  return ok(
    providersOf(world, fields.ywjlId).map(({ record: { userId, userRecordName } }): ManagerProviderRow => {
      const rows = shopsOf(world, provider => provider === userId)
        .filter(isCertified)
        .map(shop => shopRow(shop, month))
      // With no rows the spread receives the number 0, which adds no properties, so the figures
      // are absent and not zero.
      return {
        p_user_id: userId,
        user_record_name: userRecordName,
        rzdNum: rows.length,
        // Nothing is counted where there is no certified shop.
        ...(rows.length && {
          warranty_auth_type_name: '2024年联保认证店',
          auth_audit_time: '2024-02-26 15:08:41',
          monthZBKnum: total(rows, row => Number(row.monthZBKnum)),
          yearZBKnum: total(rows, row => Number(row.yearZBKnum)),
          dbNum: rows.filter(({ isDb }) => isDb === '1').length,
        }),
      }
    }),
  )
}

/**
 * Only the practice manager's own id gets the city companies; other ids get an empty list.
 */
const cityCompanies: Handler = ({ fields: { userId } }, world) =>
  ok(
    userByAccount(world, 'manager')?.record.userId === userId
      ? Object.entries(companies).map(([user_id, city]) => ({ user_id, company_name: `${city}公司` }))
      : [],
  )

const pages = '/sfa/pages/myCenter'
const link = (text: string, as: string, page: string): Link => ({ text, as, page: `${pages}/${page}` })

/**
 * queryZDSLDlist calls rewardsOf just as ownFigures does for ldCount, so the list is as long as
 * the count shown for that month.
 */
export default {
  title: '认证店统计',
  after: ['network'],
  endpoints: {
    'battery zbkController/queryDGDdata': shopFigures,
    'battery zbkController/queryLDdata': lithiumFigures,
    'battery zbkController/queryZDSRZdata': ownFigures,
    'battery zbkController/queryZDSLDlist': ({ fields: { userId, monthTime } }) => ok(rewardsOf(userId, monthTime)),
    'battery zbkController/queryFWSRZdata': certifiedShops,
    'battery zbkController/queryLDZDSListdata': ({ fields }, world) =>
      ok(
        asked(world, fields)
          .filter(isLithium)
          .map(shop => lithiumRow(shop, monthIn(fields)))
          .filter(row => isFound(fields.recordInfo, [row.userRecordName])),
      ),
    'battery zbkController/queryYWJLRZdata': providers,
    'battery zbkController/querySzCityCompany': cityCompanies,
  },
  links: [
    link('数据统计', 'provider', 'dgdGather'),
    link('数据统计（业务经理）', 'manager', 'dgdGather'),
    link('数据统计（终端商）', 'shop', 'dgdGather'),
    link('认证店进度', 'manager', 'rzdYWJL'),
    link('认证店明细', 'provider', 'rzdDetail'),
    link('认证店明细（600 家）', 'largeProvider', 'rzdDetail'),
    link('青苗计划的认证店明细', 'provider', 'rzdDetail?userId=100101&date=2024-08&type=plan'),
    link('锂电特约终端明细', 'provider', 'ldDetail'),
  ],
} satisfies Area
