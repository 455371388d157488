import { computed, ref } from 'vue'
import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { useEdits } from '@/common/forms/edits'
import { useRecord, type LoadedRecord } from '@/common/records/record'
import { useRecordFor } from '@/common/records/recordFor'
import { readSegments } from '../customers/calls'
import { pickedSuppliers } from '../customers/records'
import { addCustomer, readBrandDictionary, updateCustomer } from './calls'
import { checksOfCustomer, fieldsOfCustomer, type CustomerEntries } from './entries'
import { useLists } from './lists'
import { usePlace } from './place'
import { savingText, useRegisterChecks } from './registerChecks'

const largeForms: Record<string, string | undefined> = { LS: '零售', PF: '批发' }

const placeParts = ['dealerAddress', 'dealerAddressLatitude', 'dealerAddressLongitude', 'dealerAreaId'] as const

/** @param dealerId empty for a new customer */
export function useCustomerForm(dealerId: string, { data, read }: LoadedRecord<CustomerEntries>) {
  const { onShow, leave, leavePast } = usePage()
  const action = useAction()
  const { form } = useEdits(() => data.value!, placeParts)
  const dictionary = useRecord(readBrandDictionary)

  const place = usePlace(form)
  if (!form.dealerAreaId) void place.followPosition()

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

  const register = useRegisterChecks(dealerId, form, () => data.value!.dealerName, action)

  const { suppliers, photos, ...lists } = useLists(() => data.value!)
  const takeSuppliers = () => lists.addSuppliers(pickedSuppliers.take() ?? [])
  // The form is drawn after its page has shown.
  takeSuppliers()
  onShow(takeSuppliers)

  const fields = () =>
    fieldsOfCustomer({ ...form, dealerRelas: suppliers.value, photos: photos.value }, dictionary.data.value)
  function change() {
    if (dealerId) return updateCustomer(dealerId, fields, read)
    const { storedId, sent, namesakes } = register.known
    return storedId ? updateCustomer(storedId, fields) : addCustomer(fields(), sent, namesakes[form.dealerName])
  }

  async function submit() {
    if (!passes(checksOfCustomer(form, dictionary.data.value)) || !(await register.settle())) return
    await action.run({
      ...change(),
      overlay: savingText,
      done: '保存成功',
      leaves: true,
      then() {
        if (dealerId) leave(800)
        // A new customer is entered from the page of the nearest ones, which has done its job.
        else leavePast('/sfa/pages/customerList/customerFiveli', 800)
      },
    })
  }

  return {
    ...place,
    form,
    suppliers,
    removeSupplier: lists.removeSupplier,
    photos,
    dictionary,
    segments,
    segmentOptions,
    segmentHint,
    chooseType,
    checkName: register.checkName,
    checkMobile: register.checkMobile,
    submit,
    running: action.running,
  }
}
