/*
 * Answers two signed-in queries for the report forms, the released tonnes of a platform and a
 * supplier's settlement accounts, and builds the links that open those forms. Both handlers read
 * the world and reply through ok or refuse through no. The links are made from seeded sample
 * records, which is why the area names reports/records in after: its start fills world.reports.
 */
import { dayText } from '../../oldBatteries/prices'
import { companies, signedIn } from '../../oldBatteries/units'
import { no, ok, type Area, type World } from '../../practice'
import { dayOf, orderOf, platformOf } from '../../reports/records'
import { orders, platforms } from '../../reports/samples'
import { settlementAccountsOf } from '../../reports/suppliers'
import { platformRow, releaseRow } from '../../reports/tonnes'

const dayTonnes = signedIn(({ reportFactoryId, reportPlatformId }, world) => {
  // The platform has to belong to the factory named in the same request; a platform id paired with
  // another factory's id is refused.
  if (platformOf(world, reportPlatformId)?.factoryId !== reportFactoryId) return no('报备平台不存在')
  return ok(
    world.reports.releases
      .filter(({ platformId, status }) => platformId === reportPlatformId && status === '1')
      .map(release => releaseRow(world, release))
      .map(({ brwReportDate, brwCanuseCargoWeight }) => ({ brwReportDate, brwCanuseCargoWeight })),
  )
})

const settlementAccounts = signedIn(({ supplierId, limit }, world) =>
  supplierId ? ok(settlementAccountsOf(world, supplierId).slice(0, Number(limit))) : no('供应商不能为空'),
)

function links(world: World) {
  const folder = '/recycle/pages/ReportOrder'
  const handOver = { reportPlatform: platformRow(world, platformOf(world, platforms.main)!, dayText()) }
  const ids = { factoryId: companies.plant, reportId: platforms.main }
  const order = orderOf(world, orders.negotiatedEmpty)!
  // Encoding keeps the JSON's own quotes and separators from breaking the query: {"a":1} becomes
  // %7B%22a%22%3A1%7D.
  const info = (record: object) => `info=${encodeURIComponent(JSON.stringify(record))}`
  return [
    { text: '申请报备', as: 'transferPoint', page: `${folder}/addReportOrder?type=FWSFQBB`, handOver },
    { text: '申请报备：业务经理，先选平台', as: 'manager', page: `${folder}/addReportOrder?type=YWJLFQBB` },
    {
      text: '一单一议：添加供应商信息',
      as: 'manager',
      page: `${folder}/addMoreReport?type=add&${info({ ...ids, bbAddTime: dayOf(order), bbId: order.head.bbId })}`,
    },
    { text: '供应商信息', as: 'manager', page: `${folder}/gysInfo?${info(ids)}` },
  ]
}

export default {
  title: '废铅报备',
  after: ['reports/records'],
  endpoints: {
    'battery orderAppService/queryReportWeightList': dayTonnes,
    'battery reportOrderService/querySupplierSettlement': settlementAccounts,
  },
  links,
} satisfies Area
