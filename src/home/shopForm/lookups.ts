import { showToast } from '@/app/ui'
import { passes } from '@/common/forms/checks'
import { isSet, sameCode, splitCodes } from '@/common/values/codes'
import { useLookUp } from '@/common/records/lookUp'
import { unlessRefused } from '@/common/requests/quietly'
import { readCloudDealer, readCloudSuperiors, readDealers, readNeedsCode, readProvider } from './calls'
import { brandChips, dealerClass, scopeChips } from './codes'
import type { ShopForm } from './form'
import type { CloudDealer } from './records'

/** The section of the order cloud as it stands for a shop without a dealer there. */
export const noCloudDealer = () => ({
  companyName: '',
  /** The shop's own dealer; a save without it makes one. */
  id: '',
  hasSuperior: true,
  superiorId: '',
  superiorPhone: '',
  superiorName: '',
  brands: brandChips(),
  /** It came with the account: nobody is looked up by phone. */
  isKnown: false,
  isUnderReview: false,
})

/** Some answers hold an empty record instead of none. */
export const dealerIn = (answer?: CloudDealer | '' | null) =>
  answer && Object.keys(answer).length ? answer : undefined

/** The dealer, or a change to it, waits for the after-sales department. */
export const isUnderReview = ({ d_audit_status, d_modify_audit_status }: CloudDealer) =>
  sameCode(d_audit_status, 2) || sameCode(d_modify_audit_status, 1)

/** Brands that were ticked before stay ticked. */
export function fillCloudDealer({ cloud }: ShopForm, dealer: CloudDealer) {
  cloud.companyName = dealer.d_company_name ?? ''
  cloud.id = dealer.d_id ?? ''
  cloud.hasSuperior = sameCode(dealer.d_level || '15', '15')
  cloud.superiorId = String(dealer.d_pid ?? '')
  cloud.superiorPhone = String(dealer.pContactMobile ?? '')
  cloud.superiorName = dealer.pCompanyName ?? ''
  const sold = splitCodes(dealer.d_ext3)
  for (const brand of cloud.brands) if (sold.includes(brand.value)) brand.check = true
}

/** The provider above the shop, by its phone number. */
function useSuperior(form: ShopForm) {
  function forgetSuperior() {
    Object.assign(form.superior, { id: '', registeredUnder: '', name: '' })
  }

  function notFound() {
    form.businesses = { chips: [], inCloud: false }
    showToast('未查询到上级服务商')
  }

  const lookUp = useLookUp({
    input: () => form.superior.phone,
    async load(phone) {
      const provider = await readProvider(phone)
      return provider && { provider, needsCode: await unlessRefused(readNeedsCode(provider.user_id)) }
    },
    then(found) {
      if (!found) return notFound()
      const { user_id: id, user_record_name, proName } = found.provider
      const name = user_record_name ?? ''
      Object.assign(form.superior, { id, registeredUnder: id, name, needsCode: isSet(found.needsCode) })
      form.businesses = { chips: scopeChips(form.businessesByProvince[proName ?? '']), inCloud: false }
    },
    refused: notFound,
  })
  const isMissing = () => form.superior.phone.length === 11 && !form.superior.id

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
    if (form.cloud.isKnown) return
    if (form.cloud.id) form.cloud = noCloudDealer()
    form.cloudLookUp = 'open'
  }

  const lookUpFor = (take: (dealer: CloudDealer) => void) =>
    useLookUp({
      input: () => form.contactPhone,
      load: readCloudDealer,
      then(answer) {
        // Entries that a reload has brought back have theirs already.
        if (form.cloudLookUp === 'answered') return
        form.cloudLookUp = 'answered'
        const dealer = dealerIn(answer)
        if (dealer) take(dealer)
      },
      // The user can fill the section by hand.
      refused() {},
    })
  const whole = lookUpFor(dealer => fillCloudDealer(form, dealer))
  const idOnly = lookUpFor(dealer => (form.cloud.id = dealer.d_id ?? ''))
  const mayAsk = () => !form.cloud.isKnown && form.contactPhone.length >= 11

  return {
    forgetCloudDealer,
    /** A number that was answered is not asked again over what was typed since. */
    async findCloudDealer() {
      if (!mayAsk() || form.cloudLookUp === 'answered') return
      form.cloudLookUp = 'open'
      await whole.ask()
    },
    /** Saved without its id, a dealer would be made a second time. The section is the user's own by now. */
    async complete() {
      await whole.settled()
      if (form.businesses.inCloud && mayAsk() && form.cloudLookUp === 'open') await idOnly.read()
    },
  }
}

/** The shop's superior in the order cloud, by its phone number. */
function useCloudSuperior(form: ShopForm) {
  const notFound = () => showToast('未查询到上级网单服务商')
  const lookUp = useLookUp({
    input: () => form.cloud.superiorPhone,
    load: readCloudSuperiors,
    then([found]) {
      if (found) Object.assign(form.cloud, { superiorId: found.dId ?? '', superiorName: found.dCompanyName ?? '' })
      else notFound()
    },
    refused: notFound,
  })

  return {
    findCloudSuperior: lookUp.ask,
    async complete() {
      const { hasSuperior, superiorPhone, superiorId } = form.cloud
      if (form.businesses.inCloud && hasSuperior && superiorPhone.length >= 11 && !superiorId) await lookUp.read()
    },
  }
}

/** The dealer to whom a provider belongs, by its code in the maker's order system. */
function useDealer(form: ShopForm) {
  const notFound = '请输入正确的经销商编码'
  let unknownCode = ''
  const lookUp = useLookUp({
    input: () => form.userClass.dealerCode,
    load: readDealers,
    then([dealer], code) {
      form.userClass.dealerName = dealer?.dealer_name ?? ''
      if (dealer) return
      unknownCode = code
      showToast(notFound)
    },
  })

  return {
    findDealerName: () => form.userClass.dealerCode && lookUp.ask(),
    /**
     * For the tap on "保存": gives what its save waits for. Whoever taps straight from the field has not read yet that
     * nobody has this code, and such a save ends. The next one sends the code as it stands.
     */
    dealerCheck() {
      const told = unknownCode
      return async () => {
        await lookUp.settled()
        return passes([[unknownCode !== told && form.userClass.name === dealerClass, notFound, '关联经销商']])
      }
    },
  }
}

/** What a form finds when one of its fields is left. */
export function useLookUps(form: ShopForm) {
  const superior = useSuperior(form)
  const cloudDealer = useCloudDealer(form)
  const cloudSuperior = useCloudSuperior(form)

  return {
    ...superior,
    ...cloudDealer,
    ...cloudSuperior,
    ...useDealer(form),
    /** Before a save: waits for the answers it needs, and asks for those that are missing. Throws when one is lost. */
    async complete() {
      await superior.complete()
      await cloudDealer.complete()
      await cloudSuperior.complete()
    },
  }
}
