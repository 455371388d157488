import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { useDraft } from '@/common/forms/draft'
import { useLookUp } from '@/common/records/lookUp'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { useRecordFor } from '@/common/records/recordFor'
import { readSegments } from '../customers/calls'
import { selectSupplier } from '../customers/records'
import { addCustomer, findByMobile, findByName, readBrandDictionary, updateCustomer } from './calls'
import { checksOf, fieldsOf, noteNamesakes, type CustomerEntries } from './entries'
import { usePlace } from './place'

const largeForms: Record<string, string | undefined> = { LS: '零售', PF: '批发' }

const nameIsKnown = {
  text: '该售点名称在系统中已录入基本信息，是否忽略继续录入信息？',
  cancelText: '继续录入',
  confirmText: '查看售点',
}

/** @param dealerId empty for a new customer */
export function useCustomerForm(dealerId: string, stored: CustomerEntries) {
  const { onShow, leave, leavePast, replacePage } = usePage()
  const action = useAction()
  const asStored = JSON.stringify(stored)
  const form = useDraft<CustomerEntries>('customer', JSON.parse(asStored))
  const dictionary = useRecord(readBrandDictionary)

  const place = usePlace(form)
  // A draft keeps the street that it was left with.
  if (JSON.stringify(form) === asStored) void place.followPosition()

  const segments = useRecordFor(
    () => form.dealerType,
    () => readSegments(largeForms[form.dealerType] ?? ''),
  )
  const segmentOptions = computed(() =>
    (segments.data.value ?? []).map(row => ({ text: row.segment_form, value: String(row.path_subnumber) })),
  )
  const segmentHint = ref('请选择，必填')

  function chooseType(type: string) {
    if (form.dealerType && form.dealerType !== type) {
      form.dealerSubType = ''
      segmentHint.value = '请选择、必填'
    }
    form.dealerType = type
  }

  // Both checks only advise: when one fails, the rep goes on undisturbed.
  const nameCheck = useLookUp({
    input: () => form.dealerName,
    load: name => quietly(findByName(name, dealerId || form.storedId)),
    async then(ids, dataKey) {
      // While the form is being saved, the check may find this very customer.
      if (!ids || action.running.value) return
      noteNamesakes(form, dataKey, ids)
      if (!ids.length || !(await showDialog(nameIsKnown))) return
      if (ids.length === 1) replacePage('/sfa/pages/customerList/customerDet', { id: ids[0] })
      else replacePage('/sfa/pages/customerList/customerList', { dataKey })
    },
  })
  const mobileCheck = useLookUp({
    input: () => form.dealerContactMobile,
    load: mobile => quietly(findByMobile(mobile)),
    then: ids => ids?.length && !sameCode(ids[0], dealerId) && !action.running.value && showToast('手机号已存在'),
  })

  function takeSuppliers() {
    for (const row of selectSupplier.take() ?? [])
      if (!form.dealerRelas.some(({ dealer_id }) => sameCode(dealer_id, row.dealer_id))) form.dealerRelas.push(row)
  }
  // The form is drawn after its page has shown.
  takeSuppliers()
  onShow(takeSuppliers)

  async function submit() {
    if (!passes(checksOf(form, dictionary.data.value))) return
    const fields = fieldsOf(form, dictionary.data.value)
    await action.run({
      ...(dealerId ? updateCustomer(dealerId, fields) : addCustomer(fields, form)),
      overlay: '数据保存中',
      leaves: true,
      then() {
        showToast('保存成功')
        if (dealerId) leave(800)
        // A new customer is entered from the page of the nearest ones, which has done its job.
        else leavePast('/sfa/pages/customerList/customerFiveli', 800)
      },
    })
  }

  return {
    ...place,
    form,
    dictionary,
    segments,
    segmentOptions,
    segmentHint,
    chooseType,
    checkName: () => form.dealerName && nameCheck.ask(),
    checkMobile: () => form.dealerContactMobile.length === 11 && mobileCheck.ask(),
    submit,
    running: action.running,
  }
}
