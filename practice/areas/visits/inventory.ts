/*
 * Lists, opens and saves a dealer's stock counts, which live in `world.stockCounts`. A count stays
 * editable while its isXg is not 0; saving it with status 1 sets isXg to 0, and later saves are
 * refused.
 */
import { cutPage, no, ok, timeText, type Area, type Handler, type Link, type World } from '../../practice'
import { addCount, addCountSamples, countedModels, openCount } from '../../visits/inventory'

/**
 * Gives undefined when no user carries the dealer code, so the row is still listed but without a
 * name.
 */
const nameOf = ({ users }: World, dealerNcNo: string) =>
  [...users.values()].find(({ record }) => record.userDealerNcNo === dealerNcNo)?.record.userRecordName

const list: Handler = ({ fields }, world) => {
  const rows = world.stockCounts
    .filter(({ dealerNcNo }) => dealerNcNo === fields.dealerNcNo)
    .map(({ id, dealerNcNo, status, lastTime }) => ({
      id,
      dealerName: nameOf(world, dealerNcNo),
      dealerNcNo,
      status,
      lastTime,
    }))
  return ok(cutPage(rows, fields), { total: rows.length })
}

const save: Handler = ({ fields }, world) => {
  // Takes id, dealerNcNo and addPt out of the changes, so updating a count cannot move it to
  // another dealer or alter its id.
  const { id, dealerNcNo, addPt: _, ...changed } = fields
  if (!id) {
    if (!dealerNcNo) return no('经销商编码不能为空')
    addCount(world, { ...changed, dealerNcNo, isXg: 1 })
    return ok()
  }
  const count = world.stockCounts.find(each => each.id === id)
  if (!count) return no('库存采集记录不存在')
  if (count.isXg === 0) return no('库存数据已提交，不能修改')
  // Object.assign ignores a false source, so isXg changes only when status is 1. The time is
  // applied after the request's fields and therefore wins over any lastTime sent along.
  Object.assign(count, changed, { lastTime: timeText() }, changed.status === '1' && { isXg: 0 })
  return ok()
}

const folder = '/customerVisit/pages/inventory'
const link = (text: string, as: string, page: string, handOver?: Record<string, unknown>): Link => ({
  text,
  as,
  page: `${folder}/${page}`,
  handOver,
})

export default {
  title: '拜访与考勤',
  after: ['visits/visits'],
  start: addCountSamples,
  endpoints: {
    'battery inventoryService/queryInventoryDataList': list,
    'battery inventoryService/queryInventoryData': ({ fields }, world) => {
      const { id, dealerNcNo } = fields
      // An id selects that exact count, finished or not; without one the dealer's open count is
      // used. If neither exists the page gets an empty object, together with the list of models.
      const count = id ? world.stockCounts.find(each => each.id === id) : openCount(world, dealerNcNo)
      return ok({ data: count ?? {}, list: countedModels })
    },
    'battery inventoryService/save': save,
  },
  links: ({ stockCounts }) => [
    link('库存采集', 'provider', 'inventoryList'),
    link('新增库存采集', 'provider', 'addInventory?type=1'),
    link('库存采集（待提交）', 'transferPoint', 'addInventory?type=1'),
    link('库存采集（已完成）', 'provider', `addInventory?ckcjId=${stockCounts.find(({ isXg }) => isXg === 0)?.id}`),
    link('库存采集：型号', 'provider', 'addsery', { inventoryInfo: countedModels[0], inventoryDataInfo: {} }),
  ],
} satisfies Area
