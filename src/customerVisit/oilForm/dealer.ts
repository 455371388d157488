import type { Check } from '@/common/forms/checks'
import { goalsOf, textOf } from '../customerForm/texts'
import type { VisitCustomer, VisitRecord } from '../visits/records'
import { useVisit } from '../visits/visit'
import { useChoices } from './choices'
import { modelRowsOf, totalStock, type ModelRow } from './models'

/** Under the names of the record. */
const empty = () => ({
  visitGoal: [] as string[],
  otherVisitGoal: '',
  models: [] as ModelRow[],
  purchaseCount: '',
  zdCount: '',
  monthZdCount: '',
  jxsMonthAvgShipment: '',
  addZdCount: '',
  zdPayedCount: '',
  batteryActiveZdCount: '',
  oliPersonnelRatio: '',
  todayFinishItem: [] as string[],
  todayOtherFinishItem: '',
  nextVisitPlanGoal: '',
  // These have no field and go back as they came.
  activeUserCount: '',
  keyUserCount: '',
  zdAvgMonthCount: '',
  oilEpCount: '',
})

type Entries = ReturnType<typeof empty>

export const restoreDealer = (open: VisitRecord): Entries => ({
  visitGoal: goalsOf(open.visitGoal),
  otherVisitGoal: textOf(open.otherVisitGoal),
  models: modelRowsOf(open.vlmVisitShipmentGoods),
  purchaseCount: textOf(open.purchaseCount),
  zdCount: textOf(open.zdCount),
  monthZdCount: textOf(open.monthZdCount),
  jxsMonthAvgShipment: textOf(open.jxsMonthAvgShipment),
  addZdCount: textOf(open.addZdCount),
  zdPayedCount: textOf(open.zdPayedCount),
  batteryActiveZdCount: textOf(open.batteryActiveZdCount),
  oliPersonnelRatio: textOf(open.oliPersonnelRatio),
  todayFinishItem: goalsOf(open.todayFinishItem),
  todayOtherFinishItem: textOf(open.todayOtherFinishItem),
  nextVisitPlanGoal: textOf(open.nextVisitPlanGoal),
  activeUserCount: textOf(open.activeUserCount),
  keyUserCount: textOf(open.keyUserCount),
  zdAvgMonthCount: textOf(open.zdAvgMonthCount),
  oilEpCount: textOf(open.oilEpCount),
})

export const dealerFields = ({ visitGoal, models, todayFinishItem, ...texts }: Entries) => ({
  ...texts,
  visitGoal: visitGoal.join(','),
  todayFinishItem: todayFinishItem.join(','),
  goodsShipmentJson: JSON.stringify(models),
  // There is no summary of its own.
  visitRemark: [todayFinishItem.join(','), texts.todayOtherFinishItem].join(','),
})

export const dealerChecks = (form: Entries): Check[] => [
  [!form.visitGoal.length, '本次拜访目的不能为空'],
  [!form.purchaseCount, '本品总库存不能为空'],
  [!form.zdCount, '终端数量(家)不能为空'],
  [!form.monthZdCount, '活跃采购的终端数量(家)不能为空'],
  [!form.jxsMonthAvgShipment, '该经销商月均出货(万)不能为空'],
  [!form.addZdCount, '近一个月新增终端数量不能为空'],
  [!form.zdPayedCount, '终端平均回款周期不能为空'],
  [!form.batteryActiveZdCount, '电池活跃终端数量不能为空'],
  [!form.oliPersonnelRatio, '请选择机油人员配比情况'],
  [!form.todayFinishItem.length, '今日完成事项不能为空'],
  [!form.todayOtherFinishItem, '今日完成事项补充说明不能为空'],
  [!form.nextVisitPlanGoal, '请输入下次拜访工作计划和目标'],
]

/** A visit to a dealer of oil products: purposes, stock by model, the dealer's shops, and what comes next. */
export function useDealerVisit(customer: VisitCustomer) {
  const choices = useChoices()
  const visit = useVisit<Entries>({
    kind: 3,
    customer,
    empty: empty(),
    first: choices.read,
    restore: restoreDealer,
    fields: dealerFields,
    checks: (): Check[] => dealerChecks(visit.form),
  })

  function setModels(models: ModelRow[]) {
    Object.assign(visit.form, { models, purchaseCount: totalStock(models) })
  }

  return { ...visit, choices, setModels }
}
