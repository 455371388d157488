import { showToast } from '@/app/ui'
import { isSet, sameCode, splitCodes } from '@/common/values/codes'
import { useLookUp } from '@/common/records/lookUp'
import { unlessRefused } from '@/common/requests/quietly'
import { readCloudDealer, readCloudSuperiors, readDealers, readNeedsCode, readProvider } from './calls'
import { brandChips, scopeChips } from './codes'
import type { ShopForm } from './form'
import type { CloudDealer } from './records'

/** The section of the order cloud as it stands for a shop without a dealer there. */
export const noCloudDealer = () => ({
  wdCompanyName: '',
  /** "15": has a superior provider. "13": has none. */
  wdLevel: '15',
  wdPid: '',
  wdId: '',
  wdphone: '',
  wdname: '',
  wdExtList: brandChips(),
})

/** Some answers hold an empty record instead of none. */
export const dealerIn = (answer?: CloudDealer | '' | null) =>
  answer && Object.keys(answer).length ? answer : undefined

/** The dealer, or a change to it, waits for the after-sales department. */
export const isUnderReview = ({ d_audit_status, d_modify_audit_status }: CloudDealer) =>
  sameCode(d_audit_status, 2) || sameCode(d_modify_audit_status, 1)

/** Brands that were ticked before stay ticked. */
export function fillCloudDealer({ cloud }: ShopForm, dealer: CloudDealer) {
  cloud.wdCompanyName = dealer.d_company_name ?? ''
  cloud.wdLevel = String(dealer.d_level || '15')
  cloud.wdPid = String(dealer.d_pid ?? '')
  cloud.wdId = dealer.d_id ?? ''
  cloud.wdphone = String(dealer.pContactMobile ?? '')
  cloud.wdname = dealer.pCompanyName ?? ''
  const brands = splitCodes(dealer.d_ext3)
  for (const brand of cloud.wdExtList) if (brands.includes(brand.value)) brand.check = true
}

/** The provider above the shop, by its phone number. */
function useSuperior(form: ShopForm) {
  function forgetSuperior() {
    Object.assign(form, { userPid: '', userRegid: '', upuserRecordName: '' })
  }

  function notFound() {
    Object.assign(form, { dswd: false, userBusinessList: [] })
    showToast('未查询到上级服务商')
  }

  const lookUp = useLookUp({
    input: () => form.fwsphone,
    async load(phone) {
      const provider = await readProvider(phone)
      return provider && { provider, needcode: await unlessRefused(readNeedsCode(provider.user_id)) }
    },
    then(found) {
      if (!found) return notFound()
      const { user_id, user_record_name, proName } = found.provider
      form.userPid = user_id
      form.userRegid = user_id
      form.upuserRecordName = user_record_name ?? ''
      form.needcode = isSet(found.needcode)
      form.dswd = false
      form.userBusinessList = scopeChips(form.businessesByProvince[proName ?? ''])
    },
    refused: notFound,
  })
  const isMissing = () => form.fwsphone.length === 11 && !form.userPid

  return {
    forgetSuperior,
    findSuperior: () => isMissing() && lookUp.ask(),
    async complete() {
      if (isMissing()) await lookUp.read()
    },
  }
}

/** The shop's own dealer in the order cloud, by its contact's phone number. */
function useCloudDealer(form: ShopForm) {
  /** What the former number's dealer had brought goes; what the user typed without one stays. */
  function forgetCloudDealer() {
    if (form.isCloudDealerKnown) return
    if (form.cloud.wdId) form.cloud = noCloudDealer()
    form.wdLookUp = 'open'
  }

  const lookUpFor = (take: (dealer: CloudDealer) => void) =>
    useLookUp({
      input: () => form.userContactPhone,
      load: readCloudDealer,
      then(answer) {
        // Entries that a reload has brought back have theirs already.
        if (form.wdLookUp === 'answered') return
        form.wdLookUp = 'answered'
        const dealer = dealerIn(answer)
        if (dealer) take(dealer)
      },
      // The user can fill the section by hand.
      refused() {},
    })
  const whole = lookUpFor(dealer => fillCloudDealer(form, dealer))
  const idOnly = lookUpFor(dealer => (form.cloud.wdId = dealer.d_id ?? ''))
  const mayAsk = () => !form.isCloudDealerKnown && form.userContactPhone.length >= 11

  return {
    forgetCloudDealer,
    /** A number that was answered is not asked again over what was typed since. */
    async findCloudDealer() {
      if (!mayAsk() || form.wdLookUp === 'answered') return
      form.wdLookUp = 'open'
      await whole.ask()
    },
    /** Saved without its id, a dealer would be made a second time. The section is the user's own by now. */
    async complete() {
      await whole.settled()
      if (form.dswd && mayAsk() && form.wdLookUp === 'open') await idOnly.read()
    },
  }
}

/** The shop's superior in the order cloud, by its phone number. */
function useCloudSuperior(form: ShopForm) {
  const notFound = () => showToast('未查询到上级网单服务商')
  const lookUp = useLookUp({
    input: () => form.cloud.wdphone,
    load: readCloudSuperiors,
    then([found]) {
      if (found) Object.assign(form.cloud, { wdPid: found.dId ?? '', wdname: found.dCompanyName ?? '' })
      else notFound()
    },
    refused: notFound,
  })

  return {
    findCloudSuperior: lookUp.ask,
    async complete() {
      const { wdLevel, wdphone, wdPid } = form.cloud
      if (form.dswd && wdLevel === '15' && wdphone.length >= 11 && !wdPid) await lookUp.read()
    },
  }
}

/** What a form finds when one of its fields is left. */
export function useLookUps(form: ShopForm) {
  const superior = useSuperior(form)
  const cloudDealer = useCloudDealer(form)
  const cloudSuperior = useCloudSuperior(form)
  const dealerName = useLookUp({
    input: () => form.userDealerNcNo,
    load: readDealers,
    then([dealer]) {
      form.userDealerNcName = dealer?.dealer_name ?? ''
      if (!dealer) showToast('请输入正确的经销商编码')
    },
  })

  return {
    ...superior,
    ...cloudDealer,
    ...cloudSuperior,
    findDealerName: () => form.userDealerNcNo && dealerName.ask(),
    /** Before a save: waits for the answers it needs, and asks for those that are missing. Throws when one is lost. */
    async complete() {
      await superior.complete()
      await cloudDealer.complete()
      await cloudSuperior.complete()
    },
  }
}
