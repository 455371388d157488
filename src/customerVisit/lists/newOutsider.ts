import { usePage } from '@/app/page'
import { withQuery } from '@/app/registry'
import { showToast } from '@/app/ui'
import { passes } from '@/common/forms/checks'
import { fillIn, useDraft, useKept } from '@/common/forms/draft'
import { useAction } from '@/common/records/action'
import { useRecord } from '@/common/records/record'
import { messageOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { readMaster } from '@/common/trade/masterRecord'
import { addedOutsider } from '../visits/handOvers'
import { isProviderRole } from '../visits/records'
import { addOutsider } from './calls'
import { emptyOutsider, hasDealerCode, outsiderChecks } from './outsider'

const picker = '/customerVisit/pages/select/index'

/** A new customer outside the network, from the first entry to the picker that finds it. */
export function useNewOutsider(role: string | undefined) {
  const { leaveTo } = usePage()
  const form = useDraft('customer', { ...emptyOutsider })
  const lastTry = useKept('last try', { title: '' })
  const action = useAction()

  /** A provider enters shops of its own city, and nothing else. */
  const isProvider = isProviderRole(role)
  const ownCity = useRecord(
    async () => {
      const master = await readMaster(sessionUser()?.userId)
      const city = {
        visitZdManageCity: master?.userCustomerCity ?? '',
        customerCityName: master?.customerCityName ?? '',
      }
      if (master) fillIn(form, () => Object.assign(form, { visitZdType: 'ZDS', ...city }))
      return master
    },
    { lazy: !isProvider },
  )

  async function add() {
    if (!passes(outsiderChecks(form))) return
    const [former, title] = [lastTry.title, form.visitZdName]
    lastTry.title = title
    // Also after a refusal or a lost answer: the picker shows whether the customer is there.
    addedOutsider.set({ title })
    await action.run({
      ...addOutsider({ ...form, userDealerNcNo: hasDealerCode(role, form) ? form.userDealerNcNo : '' }, role),
      overlay: '提交中',
      leaves: true,
      // The picker shows the customer that an earlier try has entered.
      changed: () => addedOutsider.set({ title: former || title }),
      then(_, reply) {
        showToast((reply && messageOf(reply)) || '新增成功')
        leaveTo(withQuery(picker, { type: role }), 500)
      },
    })
  }

  return { form, isProvider, ownCity, add, running: action.running }
}
