import { computed, ref, watch } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { passes, type Check } from '@/common/forms/checks'
import { useKept } from '@/common/forms/draft'
import { useEdits } from '@/common/forms/edits'
import { useAction } from '@/common/records/action'
import { entriesIn, sameCode } from '@/common/values/codes'
import { readIsChief } from '@/common/trade/provinceChief'
import { useRecord } from '@/common/records/record'
import { sessionUser } from '@/common/session/current'
import {
  auditYoudian,
  endNotice,
  fileYoudian,
  isManager,
  readLog,
  readOwnYoudian,
  readYoudian,
  rootOf,
  saveYoudian,
  type LeftYoudian,
} from '../programme/calls'
import { lastReason } from '../lists/auditSteps'
import { shopTypes, type Generation, type YoudianRecord } from '../programme/records'
import { rightsOf, submitted, type Actor } from '../programme/rights'
import { isRefused } from '../programme/states'
import { entriesOf, listed, toFields, type Entries, type FormName } from './entries'

/** What the filing and the acceptance have in common: their record, who may do what with it, and the decisions. */
export function useYoudianForm(form: FormName, generation: Generation) {
  const { query, openPage, leave, leavePast } = usePage<{ id: string; ydSecStatus: string }>()
  /** The shop itself is asked, by the notice on its home. */
  const byShop = generation === 2 && Boolean(query.ydSecStatus)
  /** What the first saves of a new filing have left without an answer. */
  const left = useKept<LeftYoudian>('left', { keys: [] })
  const storedId = () => query.id ?? left.id

  function read(): Promise<Partial<YoudianRecord> | undefined> | Partial<YoudianRecord> | undefined {
    if (byShop) return readOwnYoudian(form === 'jd' ? 12 : 16)
    const id = storedId()
    return id ? readYoudian(generation, id) : form === 'jd' ? {} : undefined
  }
  async function load() {
    const [youdian, isChief] = await Promise.all([read(), !byShop && isManager() && readIsChief()])
    // Answered already: the notice on the home tells of whatever stands now.
    if (byShop && youdian && !sameCode(youdian.yd_status, form === 'jd' ? 12 : 16))
      void endNotice(Number(youdian.yd_status))
    return youdian && { youdian, isChief }
  }
  const record = useRecord(load)
  const youdian = computed(() => record.data.value?.youdian ?? {})

  const actor = computed<Actor | undefined>(() => {
    if (byShop) return 'shop'
    if (isManager()) return record.data.value?.isChief ? 'chief' : 'manager'
    return sessionUser()?.userType === 'FWS' ? 'provider' : undefined
  })
  const rights = computed(() =>
    record.data.value && actor.value
      ? rightsOf(form, youdian.value.id ? (youdian.value.yd_status ?? '') : undefined, actor.value, generation)
      : {},
  )
  const fixed = computed(() => !rights.value.edits)

  const { form: edited, edits } = useEdits(() => entriesOf(youdian.value))
  const entries = computed(() => (fixed.value ? entriesOf(youdian.value) : edited))
  /** A provider's own list. Its record can come after the page. */
  const types = computed(() => {
    if (isManager()) return form === 'jd' ? entriesIn(youdian.value.yd_type) : shopTypes
    const own = entriesIn(globalData.masterRecord?.userClassMap?.ydType)
    return own.length ? own : shopTypes
  })

  const loggedId = computed(() => query.id ?? (form === 'jd' ? youdian.value.id : undefined))
  const ydUserLogList = useRecord(async () => readLog(generation, loggedId.value!), { lazy: true })
  watch(loggedId, id => id && ydUserLogList.reload(), { immediate: true })

  /** Why the filing or the acceptance was refused last. */
  const refusal = computed(() =>
    isRefused(youdian.value.yd_status) ? lastReason(ydUserLogList.data.value ?? [], generation) : undefined,
  )

  const action = useAction(() => {
    void record.reload()
    if (loggedId.value) void ydUserLogList.reload()
  })
  const popopen = ref(false)
  const remark = ref('')

  function audit(passes: boolean) {
    const { refused, passed } = rights.value.decides!
    const ydStatus = passes ? passed : refused
    const decision = { ydStatus, passes, remark: remark.value, byShop }
    return action.run({
      ...auditYoudian(generation, youdian.value as YoudianRecord, decision),
      overlay: '提交中',
      // The sheet would hide what has changed.
      changed: () => void (popopen.value = false),
      leaves: true,
      then() {
        popopen.value = false
        showToast('操作成功')
        if (byShop) void endNotice(ydStatus)
        leave()
      },
    })
  }

  function filledOver(record: Partial<YoudianRecord>): Entries {
    const entries = { ...entriesOf(record), ...edits }
    return { ...entries, ydType: listed(types.value, entries.ydType) }
  }

  /** Keeps the form as a draft, or submits it. */
  function save(checks: (generation: Generation, filled: Entries) => Check[], isDraft = false) {
    if (!passes(checks(generation, filledOver(youdian.value)))) return
    const fieldsOver = (record: Partial<YoudianRecord>) => {
      const { yd_status: ydStatus = 1, yd_status_note: ydStatusNote = '草稿' } = record
      return {
        ...toFields(form, generation, filledOver(record), record),
        ...(isDraft ? { ydStatus, ydStatusNote } : submitted(form, generation)),
      }
    }
    const id = storedId()
    return action.run({
      ...(id
        ? saveYoudian(generation, { yd_status: 1, ...youdian.value, id }, fieldsOver)
        : fileYoudian(generation, fieldsOver({}), left)),
      overlay: '提交中',
      leaves: true,
      then() {
        showToast('保存成功')
        // An acceptance began in the list where its shop was chosen.
        leavePast(`${rootOf(generation)}/selectYsList`)
      },
    })
  }

  return {
    byShop,
    record,
    youdian,
    rights,
    fixed,
    entries,
    types,
    ydUserLogList,
    refusal,
    action,
    popopen,
    remark,
    audit,
    toRecord: () => openPage(`${rootOf(generation)}/record`, { id: loggedId.value }),
    save,
  }
}

export type YoudianForm = ReturnType<typeof useYoudianForm>
