import { computed } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useRecord } from '@/common/records/record'
import { useTaps } from '@/common/navigation/taps'
import type { Address } from '@/components/pickers/AreaSheet.vue'
import { choosePlace } from '@/platform/places'
import { useEdits } from '@/common/forms/edits'
import { readTerminal, saveTerminal } from './calls'
import { foundBranch, openedTerminal } from './handOvers'
import { pages, terminalChange, terminalList } from './routes'
import { terminalPause } from './sendPause'
import { entriesOf, isChosen, isOwn, isSameTerminal, terminalChecks } from './terminals'

export function useTerminalEditor() {
  const { query, setTitle, openPage, onShow, onHide } = usePage<{
    userId: string
    supplierType: string
    toDetail: string
    /** A new one is for an order in the making. */
    fromList: string
  }>()
  const action = useAction()

  const isNew = !query.userId
  const terminal = isNew ? {} : { dgId: query.userId, supplierType: query.supplierType }
  const readOnly = Boolean(query.toDetail)
  /** Of a system outlet only the bank data can be changed. */
  const isLocked = readOnly || !isOwn(terminal)
  if (!isNew) setTitle(readOnly ? '回收终端' : '编辑回收终端')

  const record = useRecord(() => readTerminal(terminal), { lazy: isNew })
  /** The listed row stands in until the record comes. It is only looked at: its bank account may be a former one. */
  const row = isSameTerminal(openedTerminal.get(), terminal) ? openedTerminal.get() : undefined
  const stored = () => record.data.value ?? (record.state.value === 'empty' ? undefined : row)
  const { form, edits } = useEdits(() => entriesOf(stored()))

  function takeArea({ label, areaCode }: Address) {
    const names = label.split('-')
    const [provinceName, cityName = ''] = names
    Object.assign(form, { provinceName, cityName, areaAddress: names.join(''), dgAreaId: areaCode })
  }

  /** Back from another screen, only a branch that was chosen in this editor stands. */
  const dropStoredBranch = () => void (edits.dgBankSub ??= '')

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
      [!isLocked && !isChosen(form.areaAddress), '请先选择所在区域', '所在地区'],
      [!isChosen(form.dgBankName), '请先选择开户银行'],
    ])
    if (!canSearch) return
    // The branch will be one of this bank, whichever a late record names.
    edits.dgBankName = form.dgBankName
    openPage(`${pages}/bankInfo`, { bankName: form.dgBankName, province: form.provinceName, city: form.cityName })
  }

  onHide(cause => cause === 'covered' && !readOnly && dropStoredBranch())
  onShow(first => {
    const branch = foundBranch.take()
    if (branch && !first) form.dgBankSub = branch
  })

  async function save() {
    if (!passes(terminalChecks(form, isLocked))) return
    await action.run({
      ...saveTerminal(terminal, form, query.fromList ? terminalChange : terminalList),
      async before() {
        // What was not edited goes out as it stands now, or a former account would be paid.
        if (!isNew && !(await record.read())) return false
        await terminalPause.begin()
      },
      overlay: '保存中',
      done: '保存成功',
      leaves: 2000,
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
