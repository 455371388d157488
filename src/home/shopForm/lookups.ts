import { showToast } from '@/app/ui'
import { networkText, showRefusal } from '@/common/action'
import { accepted, requests } from '@/common/backend'
import { sameCode, splitCodes } from '@/common/codes'
import { NetworkError } from '@/platform/http'
import { brandChips } from './codes'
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

/** The questions that go out when a field is left. */
export function useLookups(form: ShopForm) {
  const running = new Set<Promise<unknown>>()

  /** Asks what belongs to a field's value. The answer counts only while the field still holds that value. */
  function lookUp<Answer>(read: () => string, ask: (value: string) => Promise<Answer>, take: (answer: Answer) => void) {
    const value = read()
    const question = ask(value)
      .then(answer => {
        if (read() === value) take(answer)
      })
      .catch(error => {
        if (!(error instanceof NetworkError)) throw error
        showToast(networkText)
      })
      .finally(() => running.delete(question))
    running.add(question)
    return question
  }

  /** The phone number that was answered last: it is not asked again over what was typed since. */
  let answered = ''
  let filled = false

  /** Looks the shop up in the order cloud by its contact's phone number. */
  function getwdobj() {
    const phone = form.userContactPhone
    if (form.bjqorda || phone.length < 11 || phone === answered) return
    return lookUp(
      () => form.userContactPhone,
      phone => requests.doPostRecycle<CloudDealer | ''>('appUserService/queryWDdealer', { phone }),
      reply => {
        if (!accepted(reply)) return
        answered = phone
        const dealer = dealerIn(reply.data)
        if (dealer) fillCloudDealer(form, dealer)
        // What another number's dealer had brought goes; what the user typed stays.
        else if (filled) form.cloud = noCloudDealer()
        filled = Boolean(dealer)
      },
    )
  }

  /** Finds the superior provider of the order cloud by its phone number. */
  const getwdname = () =>
    lookUp(
      () => form.cloud.wdphone,
      supDealerInfo =>
        requests.doPostRecycle<{ dId: string; dCompanyName: string }[]>('appUserService/querySupDealerList', {
          supDealerInfo,
        }),
      reply => {
        const found = accepted(reply) ? reply.data?.[0] : undefined
        form.cloud.wdname = found?.dCompanyName ?? ''
        form.cloud.wdPid = found?.dId ?? ''
        if (!found) showToast('未查询到上级网单服务商')
      },
    )

  /** Finds the name of the dealer whose code was typed. */
  function queryDealerListByYwjl() {
    if (!form.userDealerNcNo) {
      form.userDealerNcName = ''
      return
    }
    return lookUp(
      () => form.userDealerNcNo,
      dealerNcNo =>
        requests.doPost3<{ dealer_name: string }[]>('baseRecordWebController/queryDealerListByYwjl', { dealerNcNo }),
      reply => {
        if (!accepted(reply)) return showRefusal(reply)
        form.userDealerNcName = reply.data?.[0]?.dealer_name ?? ''
        if (!reply.data?.length) showToast('请输入正确的经销商编码')
      },
    )
  }

  return {
    lookUp,
    getwdobj,
    getwdname,
    queryDealerListByYwjl,
    /** Ends when no answer is awaited any more. */
    settled: () => Promise.all(running),
  }
}
