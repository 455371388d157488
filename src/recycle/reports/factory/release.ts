import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { daysAgo } from '@/common/values/dates'
import { useDraft } from '@/common/forms/draft'
import { factoryActor } from '../actor'
import type { ReportPlatform, ReportWeight } from '../records'
import { tonneField, tonneKinds, type TonneKind } from '../tonnes'
import { allowedFlag, releaseTonnes } from './calls'
import { askAboutCorrected, filterTonnes, withLeadingZero } from './typedNumbers'

export interface ReleaseQuery {
  userId: string
  /** "fabu" releases a day, "xiugai" changes today's. */
  type: string
  current: string
  brwId: string
}

const [car, bike, other] = tonneKinds

export const figureLabel = (kind: TonneKind) => `${kind.label}电池(吨)`

/**
 * The form that releases a day's tonnes on one of the platforms, or changes those of `former`.
 *
 * @param first the platform that is chosen at the start
 */
export function useRelease(platforms: () => ReportPlatform[], first?: ReportPlatform, former?: ReportWeight) {
  const { query, onShow, leave } = usePage<ReleaseQuery>()
  const today = ref(daysAgo(0))
  const released = (kind: TonneKind) => String(former?.[tonneField('fb', kind)] ?? '')
  // Overnight another day's row is the one to change.
  const entered = useDraft(`release ${former?.brwId ?? ''}`, {
    platformId: first?.reportPlatformId,
    day: former?.reportDate ?? today.value,
    QcWeight: released(car),
    FqcWeight1: released(bike),
    FqcWeight: released(other),
    allowed: former ? allowedFlag(former) : '1',
  })
  const platform = computed(() => platforms().find(each => sameCode(each.reportPlatformId, entered.platformId)))

  // The form, or its draft, can last overnight.
  function moveOn() {
    today.value = daysAgo(0)
    if (!former && entered.day < today.value) entered.day = today.value
  }
  moveOn()
  onShow(moveOn)

  /** Until they are typed anew. The tap on the button may itself be what takes the focus out of a field. */
  const raised = new Set<TonneKind>()

  function type(kind: TonneKind, text: string) {
    entered[kind.stem] = filterTonnes(text)
    raised.delete(kind)
  }

  /** What suppliers have reported can't be taken back. */
  function checkFigure(kind: TonneKind) {
    const figure = Number(entered[kind.stem])
    const reported = former?.[tonneField('yb', kind)]
    if (figure < 0) {
      entered[kind.stem] = ''
      showToast('数量不能小于零')
    } else if (figure < Number(reported)) {
      entered[kind.stem] = String(reported)
      raised.add(kind)
      showToast('吨位要大于已报吨位')
    }
  }

  const missing = ref<TonneKind['stem']>()
  /** The two kinds that are no car batteries share one outline. */
  const isOutlined = (kind: TonneKind) => Boolean(missing.value) && (missing.value === car.stem) === (kind === car)

  const action = useAction()

  function submit() {
    // A tap on the button need not take the focus out of a field.
    tonneKinds.forEach(checkFigure)
    const lacking = [car, other, bike].find(kind => !/\d/.test(entered[kind.stem]))
    missing.value = lacking?.stem
    if (!platform.value) return showToast('请选择报备平台')
    if (lacking) return showToast(`请填写${figureLabel(lacking)}`)
    const release = {
      brwId: former?.brwId ?? '',
      userId: factoryActor(query).userId,
      bbFactoryId: platform.value.factoryId,
      bbReportId: platform.value.reportPlatformId,
      bbReportName: platform.value.reportPlatformName,
      bbReportDate: entered.day,
      bbQcWeight: withLeadingZero(entered.QcWeight),
      bbFqcWeight: withLeadingZero(entered.FqcWeight),
      bbFqcWeight1: withLeadingZero(entered.FqcWeight1),
      bbReportStatus: entered.allowed,
    }
    return action.run({
      ...releaseTonnes(release, former),
      ask: askAboutCorrected([...raised].map(kind => [figureLabel(kind), entered[kind.stem]])),
      overlay: '提交中',
      leaves: true,
      then() {
        showToast('提交成功', { duration: 1000 })
        leave(1000)
      },
    })
  }

  return { entered, today, platform, type, checkFigure, isOutlined, submit, running: action.running }
}
