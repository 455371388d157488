import { computed, reactive } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useDraft } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import { useTaps } from '@/common/navigation/taps'
import type { Address } from '@/components/pickers/simpleAddress.vue'
import { choosePlace } from '@/platform/places'
import { readTerminal, saveTerminal } from './calls'
import { endUserInfo, selBankKhh } from './handOvers'
import { pages } from './routes'
import { terminalPause } from './sendPause'
import { entriesOf, isChosen, isOwn, isSameTerminal, terminalChecks, type TerminalEntries } from './terminals'

/** Only what was changed is kept, and lies over the record: one that comes late overwrites no entry. */
function useEntries(stored: () => TerminalEntries) {
  const changes: Record<string, unknown> = useDraft('changes', {})
  const base = computed(stored)
  const field = (key: keyof TerminalEntries) =>
    computed({ get: () => changes[key] ?? base.value[key], set: value => (changes[key] = value) })
  const keys = Object.keys(base.value) as (keyof TerminalEntries)[]
  const fields: object = Object.fromEntries(keys.map(key => [key, field(key)]))
  const form = reactive(fields) as TerminalEntries
  return { form, changes: changes as Partial<TerminalEntries> }
}

export function useTerminalEditor() {
  const { query, setTitle, openPage, onShow, onHide, leave } = usePage<{
    userId: string
    supplierType: string
    toDetail: string
  }>()
  const action = useAction()

  const isNew = !query.userId
  const terminal = isNew ? {} : { dgId: query.userId, supplierType: query.supplierType }
  const readOnly = Boolean(query.toDetail)
  /** Of a system outlet only the bank data can be changed. */
  const isLocked = readOnly || !isOwn(terminal)
  if (!isNew) setTitle(readOnly ? '回收终端' : '编辑回收终端')

  const row = isSameTerminal(endUserInfo.get(), terminal) ? endUserInfo.get() : undefined
  const record = useRecord(async () => (await readTerminal(terminal)) ?? row, { lazy: isNew })
  const stored = () => record.data.value ?? row
  const { form, changes } = useEntries(() => entriesOf(stored()))

  function takeArea({ label, areaCode }: Address) {
    const names = label.split('-')
    const [provinceName, cityName = ''] = names
    Object.assign(form, { provinceName, cityName, areaAddress: names.join(''), dgAreaId: areaCode })
  }

  /** Back from another screen, only a branch that was chosen in this editor stands. */
  const dropStoredBranch = () => void (changes.dgBankSub ??= '')

  const taps = useTaps()
  async function locate() {
    if (!taps.counts()) return
    const place = await choosePlace()
    dropStoredBranch()
    if (place) Object.assign(form, { dgAddress: place.address, dgLng: place.longitude, dgLat: place.latitude })
  }

  const chooseBank = (dgBankName: string) => void Object.assign(form, { dgBankName, dgBankSub: '' })

  function searchBranch() {
    const canSearch = passes([
      [!isLocked && !isChosen(form.areaAddress), '请先选择所在区域'],
      [!isChosen(form.dgBankName), '请先选择开户银行'],
    ])
    if (!canSearch) return
    // The branch will be one of this bank, whichever a late record names.
    changes.dgBankName = form.dgBankName
    openPage(`${pages}/bankInfo`, { bankName: form.dgBankName, province: form.provinceName, city: form.cityName })
  }

  onHide(cause => cause === 'covered' && !readOnly && dropStoredBranch())
  onShow(first => {
    const branch = selBankKhh.take()
    if (branch && !first) form.dgBankSub = branch
  })

  async function save() {
    const isRead = () => isNew || record.data.value
    if (!isRead()) await action.read({ overlay: '加载中', load: record.read })
    if (!isRead() || !passes(terminalChecks(form, !isLocked))) return
    await action.run({
      ...saveTerminal(terminal, form),
      before: terminalPause.begin,
      overlay: '保存中',
      leaves: true,
      then() {
        showToast('保存成功')
        leave(2000)
      },
    })
  }

  return {
    record,
    form,
    readOnly,
    isLocked,
    /** Empty for a new terminal. */
    sourceText: isNew ? '' : isOwn(terminal) ? '自建网点' : '系统网点',
    hasForm: computed(() => isNew || Boolean(stored())),
    busy: computed(() => action.running.value || terminalPause.lasts()),
    takeArea,
    locate,
    chooseBank,
    searchBranch,
    save,
  }
}
