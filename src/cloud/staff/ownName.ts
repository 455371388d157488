import { globalData } from '@/app/globalData'
import { accountsOf, cloudAccount, updateLoginReply } from '@/common/session/current'

/** The session follows the own name: the own staff record is looked up by it. */
export function takeOwnName(user_true_name: string) {
  globalData.cloudAccount = { ...cloudAccount(), user_true_name }
  updateLoginReply(reply => {
    const accounts = accountsOf(reply)
    const active = accounts.qorda_yg ? 'qorda_yg' : 'qorda'
    const account = accounts[active]
    if (!account) return reply
    return { ...reply, sysPlatform: { ...accounts, [active]: { ...account, user_true_name } } }
  })
}
