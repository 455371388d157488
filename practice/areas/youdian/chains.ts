/*
 * Takes shops through their application as chain stores. apply adds an entry with status '1', list
 * shows the manager the entries of one status, and audit settles an entry as '2' or '-1'. All
 * three work on world.chainStores, which is kept newest first.
 */
import { nextId } from '../../oldBatteries/fields'
import { cutPage, no, ok, type Area, type Handler, type Link } from '../../practice'
import { networkRow } from '../../network/shops'
import { addChainStores, addLabel } from '../../youdian/chains'
import { userByAccount } from '../../users'

const notes = { 1: '待审核', '-1': '审核不通过', 2: '审核通过' }

const apply: Handler = ({ fields: { userId } }, world) => {
  if (!world.users.has(userId)) return no('终端商不存在')
  const known = world.chainStores.find(store => store.userId === userId)
  // After a refusal the shop may apply again; a pending or approved application blocks a second
  // one.
  if (known && known.status !== '-1') return no('该终端已提交过连锁申请')
  const id = nextId(
    world.chainStores.map(store => store.id),
    974001,
  )
  // The new entry goes in front so that find above meets a shop's latest application before an
  // older refusal.
  world.chainStores = [{ id, userId, status: '1', remark: '' }, ...world.chainStores]
  return ok()
}

const list: Handler = ({ fields }, world) => {
  // For other ids the list is empty and the total 0.
  const isManager = fields.ywjlId === userByAccount(world, 'manager')?.record.userId
  const found = isManager ? world.chainStores.filter(({ status }) => status === fields.status) : []
  // Only the cut page is turned into rows. The spread comes first so that id ends up as the
  // application's.
  const rows = cutPage(found, fields).map(({ id, userId, status, remark }) => ({
    ...networkRow(world.users.get(userId)!),
    id,
    status_note: notes[status],
    remark,
  }))
  return ok(rows, { total: found.length })
}

const audit: Handler = ({ fields: { id, status, remark = '' } }, world) => {
  const store = world.chainStores.find(store => store.id === id)
  // An unknown id gets this message too, and a settled application cannot be changed.
  if (store?.status !== '1') return no('该申请已处理')
  // Approval labels the shop; a refusal needs a remark, and other statuses stop here before
  // anything is saved.
  if (status === '2') addLabel(world.users.get(store.userId)!)
  else if (status !== '-1' || !remark) return no('请填写不通过原因')
  Object.assign(store, { status, remark })
  return ok()
}

const links = ['/sfa', '/partner'].flatMap((root): Link[] => [
  { text: '选择连锁终端优店', as: 'youdian', page: `${root}/pages/youdian/yd/select-chain` },
  { text: '连锁终端审核', as: 'manager', page: `${root}/pages/youdian/yd/chain-list` },
])

export default {
  title: '连锁终端',
  after: ['network', 'youdian/programme'],
  start: addChainStores,
  endpoints: {
    'battery ydUserService/saveLsZds': apply,
    'battery ydUserService/queryLsZdsList': list,
    'battery ydUserService/auditLsZds': audit,
  },
  links,
} satisfies Area
