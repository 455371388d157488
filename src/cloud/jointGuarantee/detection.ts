import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { problemOf, type Check, showProblem } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { fillIn, useDraft, useKept } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import { listIn } from '@/common/requests/reply'
import { useCodeEntry } from '@/afterSale/parts/codeEntry'
import { photoIds } from '@/afterSale/parts/records'
import { keyed, type PartRow } from '@/afterSale/parts/rows'
import { contentOf, readJointOrder, saveDetection, submitDetection, type TestBasis } from './calls'
import { jointList, type JointBattery, type JointOrder, type JointType } from './records'

/** A battery with what was found out about it. Null and "" stand for no answer. */
export interface TestedBattery extends Omit<JointBattery, 'isChange' | 'goodAttachment'>, PartRow {
  isChange?: '是' | '否'
  photos: string[]
}

function answersOf({ isChange, goodAttachment, ...goods }: JointBattery): TestedBattery {
  const isAnswered = isChange != null && isChange !== ''
  return {
    ...goods,
    photos: photoIds(goodAttachment),
    ...(isAnswered && { isChange: sameCode(isChange, 0) ? '否' : '是' }),
  }
}

/** A dead battery gives 0. */
const isMissing = (figure: unknown) => figure == null || figure === ''

const checksOf = (battery: TestedBattery): Check[] => [
  [isMissing(battery.goodsVoltage), '请填写电压'],
  [isMissing(battery.goodsConductance), '请填写电导'],
  [!battery.checkResult, '请选择检测结果'],
  [!battery.isChange, '请选择是否更换'],
  [!battery.photos.length, '请上传图片'],
  [battery.isChange === '是' && !battery.newGoodsBarcode?.trim(), '请填写新电池编码'],
]

/** The first problem, with the position of its battery. */
export function detectionProblem(batteries: TestedBattery[]) {
  for (const [at, battery] of batteries.entries()) {
    const problem = problemOf(checksOf(battery))
    if (problem) return `电池${at + 1}${problem}`
  }
}

/** The batteries as they are sent. A submission leaves out a remark that was never entered. */
export const testedGoods = (batteries: TestedBattery[], isSubmission: boolean) =>
  JSON.stringify(
    batteries.map(battery => ({
      jointGoodsId: battery.jointGoodsId,
      goodsSku: battery.goodsSku,
      goodsBarcode: battery.goodsBarcode,
      goodsBrand: battery.goodsBrand,
      goodsSeries: battery.goodsSeries,
      goodsModel: battery.goodsModel,
      goodsCount: '1',
      goodsVoltage: battery.goodsVoltage ?? '',
      goodsConductance: battery.goodsConductance ?? '',
      checkResult: battery.checkResult ?? '',
      isChange: battery.isChange === '是' ? '1' : '0',
      goodAttachment: battery.photos.join(','),
      remark: battery.remark ?? (isSubmission ? undefined : ''),
      newGoodsBarcode: battery.isChange === '否' ? undefined : (battery.newGoodsBarcode ?? '').trim(),
    })),
  )

interface Entered {
  jointType: JointType | ''
  /** Missing until the order has come. */
  batteries?: TestedBattery[]
}

/** The test of an order's batteries: loaded, entered, saved and submitted. */
export function useDetection() {
  const { query, leave, openPage, restartAt } = usePage<{ jointNo: string; home: string }>()
  const { jointNo } = query

  const entered = useDraft<Entered>('test', { jointType: '' })
  const batteries = () => entered.batteries ?? []
  const basis = useKept<TestBasis>('basis', {})
  const record = useRecord(async () => {
    const order = await readJointOrder(jointNo)
    if (order) basis.seen ??= contentOf(order)
    if (order && !entered.batteries) {
      const batteries = keyed(listIn(order.goodsList).map(answersOf))
      fillIn(entered, () => Object.assign(entered, { jointType: order.jointType ?? '', batteries }))
    }
    return order
  })

  /** The user has just read that a new code is unknown. */
  let isWarned = false
  const codes = useCodeEntry<TestedBattery>('detection', {
    rows: batteries,
    unknown: () => (isWarned = true),
  })
  const action = useAction()

  function send(order: JointOrder, isSubmission: boolean) {
    const problem = isSubmission && detectionProblem(batteries())
    if (problem) return showProblem(problem, problem.replace('电池', '电池信息'))
    const fields = {
      jointId: order.jointId,
      jointType: entered.jointType,
      jointPolicyOrderGoodsJson: testedGoods(batteries(), isSubmission),
    }
    return action.run({
      ...(isSubmission ? submitDetection : saveDetection)(order, fields, basis),
      overlay: '提交中',
      // The entries stay, and go out with the next tap at the earliest.
      async changed() {
        const latest = await record.reload()
        if (latest) basis.seen = contentOf(latest)
        openPage('/cloud/pages/joint-guarantee/orderDetail', { jointNo, type: 'list' })
      },
      done: '提交成功',
      leaves: true,
      then() {
        // Whoever has followed a link has not come from the list.
        if (query.home === 'no') restartAt(jointList)
        else leave()
      },
    })
  }

  function finish(isSubmission: boolean) {
    isWarned = false
    // A submission is final: it waits for another tap once a code has turned out to be unknown.
    return codes.finish(() => !(isSubmission && isWarned) && send(record.data.value!, isSubmission))
  }

  return {
    record,
    entered,
    batteries,
    codes,
    save: () => finish(false),
    submit: () => finish(true),
    isBusy: () => codes.running.value || action.running.value,
  }
}
