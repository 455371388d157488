import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useKept } from '@/common/forms/draft'
import type { Action } from '@/common/records/action'
import { useLookUp } from '@/common/records/lookUp'
import { quietly } from '@/common/requests/quietly'
import { sameCode } from '@/common/values/codes'
import { findByMobile, findByName, findStored, type SentCustomer } from './calls'
import type { CustomerEntries } from './entries'

export const savingText = '数据保存中'

const nameIsKnown = {
  text: '该售点名称在系统中已录入基本信息，是否忽略继续录入信息？',
  cancelText: '继续录入',
  confirmText: '查看售点',
}

/**
 * Whether the register has the form's customer already: by its name, by its number, or from an earlier try whose answer
 * was lost.
 */
export function useRegisterChecks(
  dealerId: string,
  form: CustomerEntries,
  storedName: () => string,
  { running, read }: Action,
) {
  const { replacePage } = usePage()

  const known = useKept('register', {
    /** The customers that had a name when it was checked first: a later check may find the one of this form. */
    namesakes: {} as Record<string, string[] | undefined>,
    sent: [] as SentCustomer[],
    /** The new customer that was stored by a try without an answer. */
    storedId: '',
  })

  /** Gives false when the rep looks at the known customers instead. */
  async function goesOn(ids: string[], dataKey: string) {
    if (!ids.length || !(await showDialog(nameIsKnown))) return true
    if (ids.length === 1) replacePage('/sfa/pages/customerList/customerDet', { id: ids[0] })
    else replacePage('/sfa/pages/customerList/customerList', { dataKey })
    return false
  }

  // Both checks only advise: when one fails, the rep goes on undisturbed.
  let mayGoOn = Promise.resolve(true)
  const nameCheck = useLookUp({
    input: () => form.dealerName,
    load: name => quietly(findByName(name, dealerId || known.storedId)),
    then(ids, name) {
      if (!ids) return
      known.namesakes[name] ??= ids
      mayGoOn = goesOn(ids, name)
    },
  })
  const mobileCheck = useLookUp({
    input: () => form.dealerContactMobile,
    load: mobile => quietly(findByMobile(mobile)),
    // While the form is being saved, the check may find this very customer.
    then: ids => ids?.length && !sameCode(ids[0], dealerId) && !running.value && showToast('手机号已存在'),
  })

  /** Before the save: a tap on "提交" may come before the check of the name has, or without one. */
  async function settle() {
    const isChecked = form.dealerName === storedName() || known.namesakes[form.dealerName]
    await read({ load: isChecked ? nameCheck.settled : nameCheck.ask, overlay: savingText })
    if (!(await mayGoOn)) return false
    return read({
      load: async () => known.storedId || findStored(known.sent),
      overlay: savingText,
      then: id => void (known.storedId = id),
    })
  }

  return {
    known,
    checkName: () => form.dealerName && nameCheck.ask(),
    checkMobile: () => form.dealerContactMobile.length === 11 && mobileCheck.ask(),
    settle,
  }
}
