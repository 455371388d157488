import type { Unit } from '../oldBatteries/units'
import type { World } from '../practice'

/** What the sale backend knows of an authorised recycler beside its account. */
interface Authorisation {
  /** The company of the dealer in charge. */
  dealerId: string
  /** What factories may yet pay on its behalf, in yuan. */
  credit: number
}

declare module '../practice' {
  interface World {
    /** By the recycler's user id. */
    authorisations: Map<string, Authorisation>
  }
}

/** User ids, and the companies of these users. */
export const recyclerIds = { recycler: '100901', dealer: '100902', otherRecycler: '100903' }
export const recyclerCompanies = { recycler: '200901', dealer: '200902', otherRecycler: '200903' }

export const recyclerUnits = (): Record<keyof typeof recyclerIds, Unit> => ({
  recycler: {
    id: recyclerCompanies.recycler,
    platform: 'SQHSS',
    name: '武汉顺发再生资源回收有限公司',
    contact: '熊顺发',
    mobile: '13800000101',
    districtId: 420111,
    street: '白沙洲大道 268 号',
  },
  dealer: {
    id: recyclerCompanies.dealer,
    platform: 'JXS',
    name: '湖北楚天蓄电池经销有限公司',
    contact: '黎楚天',
    mobile: '13800000102',
    districtId: 420106,
    street: '友谊大道 508 号',
  },
  otherRecycler: {
    id: recyclerCompanies.otherRecycler,
    platform: 'SQHSS',
    name: '武汉东湖新技术开发区绿色家园废旧物资综合回收利用有限责任公司',
    contact: '司马青云',
    mobile: '13800000103',
    districtId: 420115,
    street: '光谷大道 77 号',
  },
})

/** The other recycler has used its credit up. */
export const sampleAuthorisations = () =>
  new Map<string, Authorisation>([
    [recyclerIds.recycler, { dealerId: recyclerCompanies.dealer, credit: 20000 }],
    [recyclerIds.otherRecycler, { dealerId: recyclerCompanies.dealer, credit: 0 }],
  ])

/** The factories that pay for recyclers, as the pay way offers them. */
export const payingFactories = (world: World) =>
  [...world.recyclingUnits.values()]
    .filter(unit => unit.platform === 'HSGC')
    .map(unit => ({ userId: '1' + unit.id.slice(1), userName: unit.name }))
