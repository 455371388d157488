/*
 * Plays the backend for claimed old parts, from the manager's assignment to the dealer's
 * collection and the reviewers' return. A claim goes from 911 over 921 to 930, and a review sends
 * it back to 925, from where it can be assigned or collected again. Dealers and managers share the
 * builders for lists and badges, which differ in the test of ownership and in the status that
 * counts as open. All steps change the stored claims in `world.claims` in place, so the next list
 * shows the result.
 */
import type { ClaimPart } from '@/afterSale/claims/records'
import {
  addClaimSamples,
  customerModels,
  modelRow,
  providersOf,
  sampleClaims,
  type StoredClaim,
} from '../../afterSale/claims'
import { listField } from '../../oldBatteries/fields'
import { cutPage, ok, PracticeFile, type Area, type Handler, type Link, type World } from '../../practice'
import { answer, isFound, partsOf, total, type Fields } from '../../sales/answer'

const statusNames: Record<string, string> = {
  911: '待分配',
  921: '待回收',
  925: '审核不通过',
  930: '已回收',
  950: '已关闭',
}

/**
 * Makes a copy for the reply, so the status name and the count are worked out anew each time and
 * never stored. `goodsCount` is made a number before it is summed.
 */
const rowOf = ({ claim, parts }: StoredClaim) => ({
  ...claim,
  orderStatusName: statusNames[claim.orderStatus],
  oldCount: total(parts, ({ goodsCount }) => Number(goodsCount)),
})

/** A returned claim stands with those that are still to do. */
const isIn = (tabStatus: string, { claim }: StoredClaim, open: string) =>
  claim.orderStatus === tabStatus || (tabStatus === open && claim.orderStatus === '925')

/**
 * Builds a list handler for one role. `open` is the tab that also takes the returned claims: '921'
 * for dealers, '911' for managers. A claim at 925 thus shows in the dealer's 921 tab and in the
 * manager's 911 tab.
 */
const listOf =
  (isOwn: (claim: StoredClaim, fields: Fields) => boolean, open: string): Handler =>
  ({ fields }, world) => {
    const rows = [...world.claims.values()]
      .filter(claim => isOwn(claim, fields) && isIn(fields.tabStatus, claim, open))
      .filter(({ claim }) => isFound(fields.orderNo, [claim.orderNo]))
      .map(rowOf)
    // The total is that of all rows found, not of the page cut from them, so the client can tell
    // whether more follow.
    return ok(cutPage(rows, fields), { total: rows.length })
  }
/**
 * Without the `Boolean` test, a request that names no dealer could match claims that have no
 * provider yet.
 */
const isDealers = ({ servicerId }: StoredClaim, { dealerId }: Fields) => Boolean(dealerId) && servicerId === dealerId
const isManagers = (claim: StoredClaim, { managerId }: Fields) => claim.managerId === managerId

/** The badge of the role home: what is still to do. */
const countOf =
  (isOwn: typeof isDealers, open: string): Handler =>
  ({ fields }, world) =>
    ok([...world.claims.values()].filter(claim => isOwn(claim, fields) && isIn(open, claim, open)).length)

/**
 * Gives the parts beside the claim, and `canEdit`, which the page has to send back unchanged when
 * it collects.
 */
const detail = answer((fields, { claims }) => {
  const found = claims.get(fields.orderId)
  if (!found) return '鉴定单不存在'
  return ok({ qualityOrderMap: rowOf(found), oldGoodsList: found.parts, canEdit: found.canEdit })
})

const assign = answer((fields, world) => {
  const found = partsOf(fields.orderIds).map(id => world.claims.get(id))
  // All claims are checked before the first is changed: with one at 911 and one at 930 the whole
  // request is refused. An unknown id or an empty list is refused in the same way.
  if (!found.length || found.some(row => !row || !['911', '925'].includes(row.claim.orderStatus))) return '单据已分配'
  for (const row of found as StoredClaim[]) {
    // Looked up for each claim, as the claims of one request may belong to different stations.
    const provider = providersOf(world, String(row.claim.stationId)).find(
      ({ servicerId }) => servicerId === fields.servicerId,
    )
    if (!provider) return '该服务商不服务此服务站'
    row.servicerId = fields.servicerId
    Object.assign(row.claim, { orderStatus: '921', servicerName: provider.servicerName })
  }
})

/**
 * The step shared by dealer and manager. It returns the text of a refusal, or nothing once the
 * claim is collected, and it writes nothing before all checks have passed.
 */
function collect(row: StoredClaim, fields: Fields) {
  const parts = listField<ClaimPart>(fields.oldGoodsList)
  // 911 is allowed as well, because a manager may collect a claim that was never assigned.
  if (!['911', '921', '925'].includes(row.claim.orderStatus)) return '单据已回收'
  if (!fields.fileId) return '请上传回收收条'
  if (!parts?.length || fields.canEdit !== row.canEdit) return '旧件信息有误'
  // A part with lost status '072' needs a file of its own; with another status it may go without.
  if (parts.some(part => !part.goodsModel || !part.lostStatus || (part.lostStatus === '072' && !part.fileId)))
    return '旧件信息不完整'
  // The sent parts replace the stored ones. The upload's `fileId` is stored as `oldFileId`, the
  // name under which the detail gives it back: `fileId: 'f1'` becomes `oldFileId: 'f1'`, and a
  // missing one becomes an empty text.
  row.parts = parts.map(({ fileId, ...part }) => ({ ...part, oldFileId: fileId ?? '' }))
  Object.assign(row.claim, { orderStatus: '930', fileId: fields.fileId })
}

const collectAsDealer = answer((fields, { claims }) => {
  const row = claims.get(fields.orderId)
  return row && isDealers(row, fields) ? collect(row, fields) : '该鉴定单不属于当前经销商'
})

const collectAsManager = answer((fields, world) => {
  const row = world.claims.get(fields.orderId)
  // The claim may be unknown here, hence the `?.`; the check below refuses that case together with
  // an unsuitable provider.
  const provider = providersOf(world, String(row?.claim.stationId)).find(
    ({ servicerId }) => servicerId === fields.dealerId,
  )
  if (!row || !provider) return '请选择服务商'
  const problem = collect(row, fields)
  if (problem) return problem
  // The provider is written after `collect` has succeeded, so a refusal leaves the claim with the
  // one it had.
  row.servicerId = fields.dealerId
  row.claim.servicerName = provider.servicerName
})

/** The reviewers return every collected claim. */
const review: Handler = (_request, world: World) => {
  // Changes 930 alone; the claims then stand in the open tabs again and can be collected a second
  // time.
  for (const { claim } of world.claims.values()) if (claim.orderStatus === '930') claim.orderStatus = '925'
  // Leads the browser back to the list of links, as this address is opened from there.
  return new PracticeFile(null, 'text/plain', { location: '/practice' }, 302)
}

const ids = sampleClaims
const link = (text: string, page: string, as = 'provider'): Link => ({
  text,
  as,
  page: `/afterSale/pages/claim/${page}`,
})

export default {
  title: '索赔旧件',
  after: ['afterSale/orders'],
  start: addClaimSamples,
  endpoints: {
    'oem myCompanyConnect/queryQualityOldPayForMapByDealerId': listOf(isDealers, '921'),
    'oem myCompanyConnect/queryQualityOldPayForMapByManagerId': listOf(isManagers, '911'),
    'oem myCompanyConnect/queryQualityOldPayForNumByDealerId': countOf(isDealers, '921'),
    'oem myCompanyConnect/queryQualityOldPayForNum': countOf(isManagers, '911'),
    'oem myCompanyConnect/queryQualityOldPayForGoods': detail,
    'oem myCompanyConnect/queryQualityOldPayForGoodsByOrderId': detail,
    'oem myCompanyConnect/queryQualityServicerMapByStationId': ({ fields }, world) =>
      ok(
        providersOf(world, fields.stationId).filter(({ servicerNo, servicerName, servicerContactPerson }) =>
          isFound(fields.servicerKey, [servicerNo, servicerName, servicerContactPerson]),
        ),
      ),
    'oem myCompanyConnect/queryCustGoodsListByMap': ({ fields }) =>
      ok(customerModels.filter(({ name, model }) => isFound(fields.goodsKey, [name, model])).map(modelRow)),
    'oem myCompanyConnect/submitQualityServicerMap': assign,
    'oem myCompanyConnect/submitQualityOldPayForMap': collectAsDealer,
    'oem myCompanyConnect/submitQualityOldPayForMapByManager': collectAsManager,
    'practice claims-review': review,
  },
  links: [
    { text: '审核员退回所有已回收的鉴定单', href: '/practice/claims-review' },
    link('索赔旧件单', 'index'),
    link('待回收', `spjjxq?id=${ids.assigned}`),
    link('待回收，旧件自行录入', `spjjxq?id=${ids.assignedOpen}`),
    link('审核不通过', `spjjxq?id=${ids.returned}`),
    link('已回收', `spjjxq?id=${ids.collected}`),
    link('已回收，旧件自行录入', `spjjxq?id=${ids.collectedOpen}`),
    link('业务经理：索赔旧件', 'spjjywjl', 'manager'),
    link('业务经理：分配服务商', `sqjjywjl2?id=${ids.one}`, 'manager'),
    link('业务经理：已分配', `sqjjywjl2?id=${ids.assigned}`, 'manager'),
    link('业务经理：重新分配', `sqjjywjl2?id=${ids.returned}`, 'manager'),
    link('业务经理：确认回收', `spjjxq?id=${ids.one}&userType=YWJL`, 'manager'),
    link('业务经理：审核不通过', `spjjxq?id=${ids.returnedOpen}&userType=YWJL`, 'manager'),
    link('业务经理：已关闭', `spjjxq?id=${ids.closed}&userType=YWJL`, 'manager'),
  ],
} satisfies Area
