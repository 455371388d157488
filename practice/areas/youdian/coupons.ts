/*
 * Answers requests about a provider's coupon activities from `world.couponActivities`, with
 * `addActivities` as its start. `save` passes the sent fields through `problemOf` before it
 * touches the map, and the other handlers read what stands there.
 */
import { nextId } from '../../oldBatteries/fields'
import { no, ok, type Area, type Handler, type Link, type World } from '../../practice'
import { isFound } from '../../sales/answer'
import { activityRow, addActivities, budgetOf, type StoredActivity } from '../../youdian/coupons'

const summary: Handler = ({ fields: { userId } }, world) =>
  ok({
    map: budgetOf(world, userId),
    list: [...world.couponActivities.values()]
      .filter(({ ownerId }) => ownerId === userId)
      .map(activity => activityRow(world, activity)),
  })

const detail: Handler = ({ fields: { id } }, world) => {
  const activity = world.couponActivities.get(id)
  return ok(activity ? [activityRow(world, activity)] : [])
}

/**
 * `problemOf` takes these apart by position, so prices and counts must keep this order. `save`
 * stores no other sent field.
 */
const settings = ['start_time', 'end_time', 'pz_qt_price', 'pz_qt_count', 'pz_fqt_price', 'pz_fqt_count'] as const

function problemOf(world: World, fields: Record<string, string>, known?: StoredActivity) {
  const [start, end, ...figures] = settings.map(name => fields[name] ?? '')
  // A missing field became '' and fails here. Start and end are compared as text, so dates must be
  // written year first.
  if (!/ 00:00:00$/.test(start) || !/ 23:59:59$/.test(end) || start > end) return '活动时间不正确'
  if (!figures.every(figure => /^\d+(\.\d+)?$/.test(figure))) return '奖励券金额或限制数量不正确'
  const [qtPrice, qtCount, fqtPrice, fqtCount] = figures.map(Number)
  // Prices 50 and 20 with counts 10 and 5 make 600, compared as 60000. Rounding drops
  // floating-point remainders such as that of 0.1 * 3.
  if (Math.round((qtPrice * qtCount + fqtPrice * fqtCount) * 100) > budgetOf(world, fields.userId).kfq * 100)
    return '发券金额不能大于可发券金额'
  if (!known) return
  const { qt_xd_count, fqt_xd_count } = activityRow(world, known)
  // Orders of either kind lock the start date; the other settings may still change.
  if (start !== known.start_time && qt_xd_count + fqt_xd_count) return '活动已有订单，不能修改开始日期'
}

const save: Handler = ({ fields }, world) => {
  const { id, userId } = fields
  const known = world.couponActivities.get(id)
  // No id means a new activity; an unknown id and another owner's get the same refusal.
  if (id !== undefined && known?.ownerId !== userId) return no('活动不存在')
  const problem = problemOf(world, fields, known)
  if (problem) return no(problem)
  const entries = Object.fromEntries(settings.map(name => [name, fields[name]])) as Pick<
    StoredActivity,
    (typeof settings)[number]
  >
  if (known) Object.assign(known, entries)
  else {
    const newId = nextId(world.couponActivities.keys(), 975001)
    const activity: StoredActivity = { id: newId, ownerId: userId, earlier: [0, 0], coupons: [], ...entries }
    // A Map keeps insertion order, so rebuilding it puts the new activity first in the list of
    // `summary`.
    world.couponActivities = new Map([[newId, activity], ...world.couponActivities])
  }
  return ok()
}

/**
 * An unknown id gives an empty list, not a refusal.
 */
const issued: Handler = ({ fields: { id, keyInfo } }, { couponActivities }) =>
  ok(
    (couponActivities.get(id)?.coupons ?? [])
      .filter(({ user_record_name, barcode }) => isFound(keyInfo, [user_record_name, barcode]))
      .map(({ startStop: _class, ...coupon }) => coupon),
  )

const at = '/partner/pages/youdian/ydTicket'
const link = (text: string, page: string): Link => ({ text, as: 'provider', page: `${at}/${page}` })

export default {
  title: '优店券活动',
  after: ['network', 'sales/records'],
  start: addActivities,
  endpoints: {
    'battery ydUserService/queryYdJxsPz': summary,
    'battery ydUserService/queryYdJxsPz1': detail,
    'battery ydUserService/addYdJxsPz': save,
    'battery ydUserService/queryYdJxsFFlist': issued,
  },
  links: [
    link('优店券活动', 'index'),
    link('新增活动', 'add?price=5000'),
    link('活动明细', 'detail?id=975002&price=5000'),
    link('编辑活动：已有订单', 'edit?id=975002&price=5000'),
    link('编辑活动：未开始', 'edit?id=975003&price=5000'),
    link('发券明细', 'list?id=975002'),
  ],
} satisfies Area
