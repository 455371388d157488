/*
 * Composes the two street agreements, provider's and shop's, as data for reading before signing.
 * Each builder turns its record into parties, articles and a table of targets; articlesOf puts the
 * agreed articles between the common ones and numbers them all. The clause tag keeps filled-in
 * values apart from the wording, so that they can be made to stand out.
 */
import { settings } from '@/app/settings'
import { streetTargets, shopTypeOf, shopTypes, type ProviderAgreementData, type ShopAgreementData } from './records'

/** A place in a clause that stands out: a value filled in, or a reference. */
interface Mark {
  text: string
  look: 'filled' | 'reference'
}

/**
 * Pieces in reading order; joined without separators they give the full sentence. Plain strings
 * carry the wording and unmarked values, such as the province's name.
 */
type Clause = (string | Mark)[]

interface Article {
  heading: string
  clauses: Clause[]
}

interface Party {
  name?: string
  address?: string
}

type Parties = [first: Party, second: Party, third: Party]

/** An agreement of three parties, as it is read before it is signed. */
export interface StreetAgreement {
  parties: Parties
  /**
   * The headings already carry their numbers. The targets belong below the second article, so the
   * first of the agreed articles must be the one on the form of cooperation.
   */
  articles: Article[]
  /** Stands below the second article. */
  targets: { title?: string; heads: string[]; rows: string[][] }
  /** Who is named beside the first party's seal. */
  sealName?: string
}

const company = 'Karsto集团贸易有限公司'
export const agreementTitle = `${company}品牌一条街项目合作协议（2024年）`
export const partyLabels = ['甲方', '乙方', '丙方']

type Value = string | number | null | undefined

/**
 * A missing value becomes an empty text but keeps its mark, so the place remains in the clause; 0
 * is shown as "0".
 */
const filled = (value: Value): Mark => ({ text: String(value ?? ''), look: 'filled' })
const reference = (text: string): Mark => ({ text, look: 'reference' })

/** A clause with its values; marks stay apart from its text. */
function clause(texts: TemplateStringsArray, ...values: (Value | Mark)[]): Clause {
  // The test for a truthy value comes first because typeof null is 'object' too; null would
  // otherwise pass for a mark.
  const partOf = (value: Value | Mark) => (value && typeof value === 'object' ? value : String(value ?? ''))
  // A template has one text more than it has values, so the last text stands alone. Adjoining
  // values have an empty text between them.
  return texts.flatMap((text, at) => (at < values.length ? [text, partOf(values[at])] : [text]))
}

/** Its places stay empty without a date. */
function partsOf(date: string | null | undefined) {
  // Cuts off a time of day: "2024-03-05 10:00:00" gives 2024, 03 and 05, with the leading zeros
  // kept. The defaults fill in for parts that the split does not yield.
  const [year = '', month = '', day = ''] = (date ?? '').slice(0, 10).split('-')
  return { year, month, day }
}

/** Both agreements differ in what is agreed (articles 2 to 5) and share the rest. */
function articlesOf(
  { qyTime, ztTime }: Pick<ProviderAgreementData, 'qyTime' | 'ztTime'>,
  agreed: Article[],
): Article[] {
  const [start, end] = [partsOf(qyTime), partsOf(ztTime)]
  const articles = [
    {
      heading: '协议期限',
      clauses: [
        clause`本协议有效期一年，自${start.year}年${start.month}月（签署之日）起，至${end.year}年${end.month}月${end.day}日止。`,
      ],
    },
    ...agreed,
    {
      heading: '支持的兑现',
      clauses: [clause`本协议签署后，甲方按照附件的补贴标准和乙方实际完成的销量，向乙方兑现支持。`],
    },
    {
      heading: '协议终止与违约责任',
      clauses: [
        clause`本协议期满后自行终止。`,
        clause`乙方违反本协议的，甲方先予以警告；乙方仍不改正的，甲方提前7天通知后可以解除本协议，并停止支持。`,
        clause`乙方需要提前终止本协议的，应提前半个月书面通知甲方。`,
        clause`任何一方违约给其他方造成损失的，应当赔偿。`,
      ],
    },
    {
      heading: '争议解决',
      clauses: [clause`因本协议发生争议的，三方应协商解决；协商不成的，由甲方所在地人民法院管辖。`],
    },
    {
      heading: '协议生效',
      clauses: [clause`本协议自三方签字盖章之日起生效，一式三份，三方各执一份。`],
    },
  ]
  // Numbers by position, so inserting an article renumbers those after it. One common article,
  // four agreed and four more make nine, as many as there are numerals; a tenth would need another
  // one here.
  return articles.map(({ heading, clauses }, at) => ({ heading: `${'一二三四五六七八九'[at]}、${heading}`, clauses }))
}

const guarantorDuties: Article = {
  heading: '丙方的权利和义务',
  clauses: [
    clause`丙方指导乙方推广和销售约定的产品。`,
    clause`丙方监督乙方履行本协议，发现问题及时告知甲方。`,
    clause`丙方为乙方履行本协议提供担保。`,
  ],
}

/**
 * Heads and cells all run through shopTypes in the same order, which keeps each column under its
 * type.
 */
const typeHeads = ['类别', ...shopTypes.map(({ short }) => short)]
const salesCells = shopTypes.map(({ yearly, monthly }) => `${yearly}只/年\n(每月${monthly}只)`)
/**
 * The agreements differ in the comma: the provider's uses the full-width one, the shop's the plain
 * one.
 */
const startStopCells = (comma: string) =>
  shopTypes.map(({ startStopShare, startStop }) => `${startStopShare}${comma}${startStop}只`)

/** Between the maker's trading company and the provider that runs a street. */
export function providerAgreement(agreed: ProviderAgreementData): StreetAgreement {
  const { provinceName, cityName, districtName, brand, street_km, address } = agreed
  // Clause and table take their totals from this one result, so the two cannot disagree. In the
  // table, byType fills a column per shop type and shops the last one, which means byType must
  // follow the order of shopTypes.
  const { shops, byType, batteries, startStop } = streetTargets(street_km)
  const [start, end] = [partsOf(agreed.qyTime), partsOf(agreed.ztTime)]
  return {
    parties: [
      { name: company, address: settings.tradingCompanyAddress },
      { name: agreed.user_record_name, address },
      { name: agreed.user_record_name1, address: agreed.address1 },
    ],
    sealName: company,
    articles: articlesOf(agreed, [
      {
        heading: '合作形式',
        clauses: [
          clause`乙方在${provinceName}${filled(cityName)}${filled(districtName)}主城区，于${filled(address)}周边${filled(street_km)}公里范围内的街道设立${filled(brand)}品牌一条街，销售甲方的${filled(brand)}品牌产品。`,
          clause`自${start.year}年${filled(start.month)}月至${filled(end.year)}年${filled(end.month)}月，乙方与至少${filled(shops)}家签约终端门店共完成${filled(brand)}品牌蓄电池销量${filled(batteries)}只，其中启停电池（EFB、ZAV）${filled(startStop)}只。`,
          clause`丙方负责指导、监督乙方，并为乙方提供担保。`,
          clause`甲方按照${reference('附件的补贴标准')}向乙方提供支持。`,
        ],
      },
      {
        heading: '甲方的权利和义务',
        clauses: [
          clause`甲方供应约定的产品，并在门店陈列、产品知识和销售方面给予支持。`,
          clause`甲方有权检查品牌一条街的建设情况和签约终端门店的销量。`,
          clause`乙方达到约定要求的，甲方应按时兑现支持。`,
        ],
      },
      {
        heading: '乙方及其签约终端门店的权利和义务',
        clauses: [
          clause`乙方负责发展和管理签约终端门店，督促其完成约定的销量。`,
          clause`乙方及其签约终端门店在${filled(districtName)}主城区推广、销售约定的产品，不得跨区域销售。`,
          clause`乙方及其签约终端门店应执行甲方的价格和质保政策，如实登记销售和质保信息。`,
          clause`达到约定要求的，乙方有权获得甲方的支持。`,
        ],
      },
      guarantorDuties,
    ]),
    targets: {
      title: `${street_km ?? ''}km街道销量目标`,
      heads: [...typeHeads, '考核值'],
      rows: [
        ['签约门店', ...[...byType, shops].map(count => `至少${count}家`)],
        ['蓄电池销量', ...salesCells, `至少${batteries}只`],
        ['起停电池占比', ...startStopCells('，'), `${street_km ?? ''}KM至少${startStop}只`],
      ],
    },
  }
}

/** Between the provider of a street and one of its target shops. */
export function shopAgreement(agreed: ShopAgreementData): StreetAgreement {
  const { provinceName, cityName, districtName, brand, zds_type_name } = agreed
  // If no type is found, the yearly and start-stop volumes in the clause stay empty; the table
  // still lists all types.
  const type = shopTypeOf(agreed.zds_type)
  const [start, end] = [partsOf(agreed.qyTime), partsOf(agreed.ztTime)]
  // Here the provider is the first party and the shop the second. Neither a seal name nor a title
  // for the targets is given.
  return {
    parties: [
      { name: agreed.user_record_name, address: agreed.address },
      { name: agreed.user_record_name1, address: agreed.address1 },
      { name: agreed.user_record_name2, address: agreed.address2 },
    ],
    articles: articlesOf(agreed, [
      {
        heading: '合作形式',
        clauses: [
          clause`乙方作为甲方的签约门店（类型：${filled(zds_type_name)}），在${provinceName}${filled(cityName)}${filled(districtName)}主城区推广、销售Karsto集团的${filled(brand)}品牌产品。`,
          clause`自${filled(start.year)}年${filled(start.month)}月至${filled(end.year)}年${filled(end.month)}月，乙方完成${filled(brand)}品牌蓄电池年销量${filled(type?.yearly)}只，其中启停电池（EFB、ZAV）至少${filled(type?.startStop)}只。`,
          clause`丙方负责指导、监督乙方，并为乙方提供担保。`,
          clause`甲方按照附件的补贴标准向乙方提供支持。`,
        ],
      },
      {
        heading: '甲方的权利和义务',
        clauses: [
          clause`甲方负责管理乙方，及时向乙方供应约定的产品。`,
          clause`甲方有权检查乙方的产品陈列、销量和质保信息。`,
          clause`乙方达到约定要求的，甲方应按时兑现支持。`,
        ],
      },
      {
        heading: '乙方的权利和义务',
        clauses: [
          clause`乙方在${provinceName}${filled(cityName)}${filled(districtName)}主城区推广、销售约定的产品，不得跨区域销售。`,
          clause`乙方应在店内陈列约定的产品，执行价格和质保政策，如实登记销售和质保信息。`,
          clause`达到约定要求的，乙方有权获得甲方的支持。`,
        ],
      },
      guarantorDuties,
    ]),
    targets: {
      heads: typeHeads,
      rows: [
        ['蓄电池销量', ...salesCells],
        ['启停电池占比', ...startStopCells(',')],
      ],
    },
  }
}
