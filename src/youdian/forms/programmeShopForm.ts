import { computed, ref, watch } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { passes, type Check } from '@/common/forms/checks'
import { useEdits } from '@/common/forms/edits'
import { useAction } from '@/common/records/action'
import { entriesIn, sameCode } from '@/common/values/codes'
import { readIsChief } from '@/common/trade/provinceChief'
import { useRecord } from '@/common/records/record'
import { sameSession, sessionUser } from '@/common/session/current'
import {
  auditProgrammeShop,
  endNotice,
  fileProgrammeShop,
  isManager,
  readLog,
  readOwnProgrammeShop,
  readProgrammeShop,
  rootOf,
  saveProgrammeShop,
} from '../programme/calls'
import { lastReason } from '../lists/auditSteps'
import { shopTypes, type Generation, type ProgrammeShop } from '../programme/records'
import { rightsOf, submitted, type Actor } from '../programme/rights'
import { isRefused } from '../programme/states'
import { entriesOf, listed, toFields, type Entries, type FormName } from './entries'

/** What the filing and the acceptance have in common: their record, who may do what with it, and the decisions. */
export function useProgrammeShopForm(form: FormName, generation: Generation) {
  const { query, openPage, leavePast } = usePage<{ id: string; ydSecStatus: string }>()
  /** The shop itself is asked, by the notice on its home. */
  const byShop = generation === 2 && Boolean(query.ydSecStatus)

  function read(): Promise<Partial<ProgrammeShop> | undefined> | Partial<ProgrammeShop> | undefined {
    if (byShop) return readOwnProgrammeShop(form === 'filing' ? 12 : 16)
    return query.id ? readProgrammeShop(generation, query.id) : form === 'filing' ? {} : undefined
  }
  async function load() {
    const isSameSession = sameSession()
    const [shop, isChief] = await Promise.all([read(), !byShop && isManager() && readIsChief()])
    // Answered already: the notice on the home tells of whatever stands now.
    const isWaiting = sameCode(shop?.yd_status, form === 'filing' ? 12 : 16)
    if (byShop && shop && !isWaiting && isSameSession()) void endNotice(Number(shop.yd_status))
    return shop && { shop, isChief }
  }
  const record = useRecord(load)
  const shop = computed(() => record.data.value?.shop ?? {})

  const actor = computed<Actor | undefined>(() => {
    if (byShop) return 'shop'
    if (isManager()) return record.data.value?.isChief ? 'chief' : 'manager'
    return sessionUser()?.userType === 'FWS' ? 'provider' : undefined
  })
  const rights = computed(() =>
    record.data.value && actor.value
      ? rightsOf(form, shop.value.id ? (shop.value.yd_status ?? '') : undefined, actor.value, generation)
      : {},
  )
  const fixed = computed(() => !rights.value.edits)

  const { form: edited, edits } = useEdits(() => entriesOf(shop.value))
  const entries = computed(() => (fixed.value ? entriesOf(shop.value) : edited))
  /** A provider's own list. Its record can come after the page. */
  const types = computed(() => {
    if (isManager()) return form === 'filing' ? entriesIn(shop.value.yd_type) : shopTypes
    const own = entriesIn(globalData.masterRecord?.userClassMap?.ydType)
    return own.length ? own : shopTypes
  })

  const loggedId = computed(() => query.id ?? (form === 'filing' ? shop.value.id : undefined))
  const auditLog = useRecord(async () => readLog(generation, loggedId.value!), { lazy: true })
  watch(loggedId, id => id && auditLog.reload(), { immediate: true })

  /** Why the filing or the acceptance was refused last. */
  const refusal = computed(() =>
    isRefused(shop.value.yd_status) ? lastReason(auditLog.data.value ?? [], generation) : undefined,
  )

  const action = useAction(() => {
    void record.reload()
    if (loggedId.value) void auditLog.reload()
  })
  const asksWhy = ref(false)
  const remark = ref('')

  function audit(passes: boolean) {
    const { refused, passed } = rights.value.decides!
    const ydStatus = passes ? passed : refused
    const decision = { ydStatus, passes, remark: remark.value, byShop }
    return action.run({
      ...auditProgrammeShop(generation, shop.value as ProgrammeShop, decision),
      overlay: '提交中',
      // The sheet would hide what has changed.
      changed: () => void (asksWhy.value = false),
      done: '操作成功',
      leaves: 0,
      then() {
        asksWhy.value = false
        if (byShop) void endNotice(ydStatus)
      },
    })
  }

  function filledOver(record: Partial<ProgrammeShop>): Entries {
    const entries = { ...entriesOf(record), ...edits }
    return { ...entries, ydType: listed(types.value, entries.ydType) }
  }

  /** Keeps the form as a draft, or submits it. */
  function save(checks: (generation: Generation, filled: Entries) => Check[], isDraft = false) {
    if (!passes(checks(generation, filledOver(shop.value)))) return
    const fieldsOver = (record: Partial<ProgrammeShop>) => {
      const { yd_status: ydStatus = 1, yd_status_note: ydStatusNote = '草稿' } = record
      return {
        ...toFields(form, generation, filledOver(record), record),
        ...(isDraft ? { ydStatus, ydStatusNote } : submitted(form, generation)),
      }
    }
    const { id } = query
    return action.run({
      ...(id
        ? saveProgrammeShop(generation, { yd_status: 1, ...shop.value, id }, fieldsOver)
        : fileProgrammeShop(generation, fieldsOver({}))),
      overlay: '提交中',
      done: '保存成功',
      leaves: true,
      // An acceptance began in the list where its shop was chosen.
      then: () => leavePast(`${rootOf(generation)}/selectYsList`),
    })
  }

  return {
    byShop,
    record,
    shop,
    rights,
    fixed,
    entries,
    types,
    auditLog,
    refusal,
    action,
    asksWhy,
    remark,
    audit,
    openAuditLog: () => openPage(`${rootOf(generation)}/record`, { id: loggedId.value }),
    save,
  }
}

export type ProgrammeShopForm = ReturnType<typeof useProgrammeShopForm>
