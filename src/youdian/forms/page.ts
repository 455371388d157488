import { computed, ref, watch } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { entriesIn, sameCode } from '@/common/values/codes'
import { readIsSZ } from '@/common/trade/provinceChief'
import { useRecord } from '@/common/records/record'
import { sessionUser } from '@/common/session/current'
import {
  auditYoudian,
  endNotice,
  isManager,
  readLog,
  readOwnYoudian,
  readYoudian,
  rootOf,
  saveYoudian,
} from '../programme/calls'
import { shopTypes, type Generation, type YoudianFields, type YoudianRecord } from '../programme/records'
import { rightsOf, type Actor } from '../programme/rights'
import { useEntries, type FormName } from './entries'

/** What the filing and the acceptance have in common: their record, who may do what with it, and the decisions. */
export function useYoudianForm(form: FormName, generation: Generation) {
  const { query, openPage, leave, leavePast } = usePage<{ id: string; ydSecStatus: string }>()
  /** The shop itself is asked, by the notice on its home. */
  const byShop = generation === 2 && Boolean(query.ydSecStatus)
  const isNew = form === 'jd' && !byShop && !query.id

  function read(): Promise<Partial<YoudianRecord> | undefined> | Partial<YoudianRecord> | undefined {
    if (byShop) return readOwnYoudian(form === 'jd' ? 12 : 16)
    return query.id ? readYoudian(generation, query.id) : isNew ? {} : undefined
  }
  async function load() {
    const [youdian, isChief] = await Promise.all([read(), !byShop && isManager() && readIsSZ()])
    // Answered already: the notice on the home tells of whatever stands now.
    if (byShop && youdian && !sameCode(youdian.yd_status, form === 'jd' ? 12 : 16)) endNotice(Number(youdian.yd_status))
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
      ? rightsOf(form, isNew ? undefined : (youdian.value.yd_status ?? ''), actor.value, generation)
      : {},
  )
  const fixed = computed(() => !rights.value.edits)

  const entries = useEntries(
    () => youdian.value,
    () => !fixed.value,
  )
  /** A provider's own list. Its record can come after the page. */
  const types = computed(() => {
    if (isManager()) return form === 'jd' ? entriesIn(youdian.value.yd_type) : shopTypes
    const own = entriesIn(globalData.baseUserInfo?.userClassMap?.ydType)
    return own.length ? own : shopTypes
  })

  const loggedId = computed(() => query.id ?? (form === 'jd' ? youdian.value.id : undefined))
  const ydUserLogList = useRecord(async () => readLog(generation, loggedId.value!), { lazy: true })
  watch(loggedId, id => id && ydUserLogList.reload(), { immediate: true })

  const action = useAction()
  const popopen = ref(false)
  const remark = ref('')

  function audit(passes: boolean) {
    const { refused, passed } = rights.value.decides!
    const ydStatus = passes ? passed : refused
    return action.run({
      ...auditYoudian(generation, { id: youdian.value.id!, ydStatus, remark: remark.value, byShop }),
      overlay: '提交中',
      leaves: true,
      then() {
        popopen.value = false
        showToast('操作成功')
        if (byShop) endNotice(ydStatus)
        leave()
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
    action,
    popopen,
    remark,
    audit,
    toRecord: () => openPage(`${rootOf(generation)}/record`, { id: loggedId.value }),
    save: (fields: YoudianFields) =>
      action.run({
        ...saveYoudian(generation, fields),
        overlay: '提交中',
        leaves: true,
        then() {
          showToast('保存成功')
          // An acceptance began in the list where its shop was chosen.
          leavePast(`${rootOf(generation)}/selectYsList`)
        },
      }),
  }
}

export type YoudianForm = ReturnType<typeof useYoudianForm>
