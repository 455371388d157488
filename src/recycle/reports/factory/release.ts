import { computed, ref, watch } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { showProblem } from '@/common/forms/checks'
import { unlessRefused } from '@/common/requests/quietly'
import { isSet, sameCode } from '@/common/values/codes'
import { useDraft } from '@/common/forms/draft'
import { factoryActor } from '../actor'
import type { Id, ReportPlatform, ReportWeight } from '../records'
import { tonneField, tonneKinds, type TonneKind } from '../tonnes'
import { allowedFlag, readDays, releaseTonnes, type Release } from './calls'
import { useToday } from './days'
import { askAboutCorrected, changesText, filterTonnes, withLeadingZero } from './typedNumbers'

export interface ReleaseQuery {
  userId: string
  /** "fabu" releases a day, "xiugai" changes today's. */
  type: string
  reportId: string
  current: string
  brwId: string
}

const [car, bike, other] = tonneKinds

export const figureLabel = (kind: TonneKind) => `${kind.label}电池(吨)`

const releasedOn = (day: ReportWeight | undefined, kind: TonneKind) => String(day?.[tonneField('fb', kind)] ?? '')

/**
 * The form that releases a day's tonnes on one of the platforms, or changes those of `former`.
 *
 * @param first the platform that is chosen at the start
 * @param reload reads `former` anew
 */
export function useRelease(
  platforms: () => ReportPlatform[],
  first: ReportPlatform | undefined,
  former: () => ReportWeight | undefined,
  reload: () => unknown,
) {
  const { query, leave } = usePage<ReleaseQuery>()
  const { today, renew } = useToday()
  /** What is typed or chosen. Everything else stands as it is released. */
  const entered = useDraft(`release ${former()?.brwId ?? ''}`, {
    platformId: first?.reportPlatformId as Id | undefined,
    day: former()?.reportDate ?? today.value,
    tonnes: {} as Partial<Record<TonneKind['stem'], string>>,
    allowed: undefined as string | undefined,
  })
  const platform = computed(() => platforms().find(each => sameCode(each.reportPlatformId, entered.platformId)))
  const figureOf = (kind: TonneKind) => entered.tonnes[kind.stem] ?? releasedOn(former(), kind)
  const allowed = computed({
    get: () => entered.allowed ?? (former() ? allowedFlag(former()!) : '1'),
    set: flag => (entered.allowed = flag),
  })

  const isOver = () => entered.day < today.value
  watch(today, day => void (isOver() && !former() && (entered.day = day)), { immediate: true, flush: 'sync' })

  /** Until they are typed anew. The tap on the button may itself be what takes the focus out of a field. */
  const raised = new Set<TonneKind>()

  function type(kind: TonneKind, text: string) {
    entered.tonnes[kind.stem] = filterTonnes(text)
    raised.delete(kind)
  }

  /** What suppliers have reported can't be taken back. */
  function checkFigure(kind: TonneKind) {
    const figure = Number(figureOf(kind))
    const reported = former()?.[tonneField('yb', kind)]
    if (figure < 0) {
      entered.tonnes[kind.stem] = ''
      showToast('数量不能小于零')
    } else if (figure < Number(reported)) {
      entered.tonnes[kind.stem] = String(reported)
      raised.add(kind)
      showToast('吨位要大于已报吨位')
    }
  }

  const missing = ref<TonneKind['stem']>()
  /** The two kinds that are no car batteries share one outline. */
  const isOutlined = (kind: TonneKind) => Boolean(missing.value) && (missing.value === car.stem) === (kind === car)

  const action = useAction(reload)

  /** The day as it stands, in case a colleague or a former try has released it meanwhile. Ends with false when lost. */
  async function findStanding(reportId?: Id) {
    let standing: ReportWeight | undefined
    const isKnown = await action.read({
      load: () => unlessRefused(readDays(reportId)),
      overlay: '提交中',
      // One that is listed without an id isn't released yet.
      then: days => void (standing = days?.find(({ reportDate, brwId }) => reportDate === entered.day && isSet(brwId))),
    })
    return isKnown && { standing }
  }

  async function submit() {
    const { day } = entered
    renew()
    if (isOver()) {
      showToast('该日已结束，不能再修改')
      return leave(1500)
    }
    if (entered.day !== day) return showToast('所选日期已过，已改为今日，请核对')
    // A tap on the button need not take the focus out of a field.
    tonneKinds.forEach(checkFigure)
    const lacking = [car, other, bike].find(kind => !/\d/.test(figureOf(kind)))
    missing.value = lacking?.stem
    if (!platform.value) return showProblem('请选择报备平台')
    if (lacking) return showProblem(`请填写${figureLabel(lacking)}`)

    const { factoryId: bbFactoryId, reportPlatformId: bbReportId, reportPlatformName: bbReportName } = platform.value
    const found = former() ? { standing: former() } : await findStanding(bbReportId)
    if (!found) return
    const { standing } = found
    // What was typed back to the released figure counts too: a try without an answer may have changed it.
    const typed = tonneKinds.filter(kind => entered.tonnes[kind.stem] !== undefined)
    const release: Release = {
      userId: factoryActor(query).userId,
      bbFactoryId,
      bbReportId,
      bbReportName,
      bbReportDate: entered.day,
      ...Object.fromEntries(typed.map(kind => [tonneField('bb', kind), withLeadingZero(figureOf(kind))])),
    }
    if (!former() || entered.allowed) release.bbReportStatus = allowed.value
    const changes = changesText(
      typed.map(kind => [`${kind.label}电池`, releasedOn(standing, kind), figureOf(kind)]),
      '吨',
    )
    return action.run({
      ...releaseTonnes(release, standing),
      ask:
        !former() && standing && changes
          ? { title: `${entered.day}已发布报备吨位，确认修改吗`, text: changes }
          : askAboutCorrected([...raised].map(kind => [figureLabel(kind), figureOf(kind)])),
      overlay: '提交中',
      leaves: 1000,
      then: () => showToast('提交成功', { duration: 1000 }),
    })
  }

  return { entered, allowed, platform, figureOf, type, checkFigure, isOutlined, submit, running: action.running }
}
