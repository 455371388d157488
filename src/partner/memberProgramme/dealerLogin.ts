import { md5 } from 'js-md5'
import { globalData } from '@/app/globalData'
import type { Change } from '@/common/records/action'
import { callOrderServer } from '@/common/requests/backend'
import type { MemberAccount } from './accounts'
import { needOpenId } from './calls'

/** A dealer logs in with its account of the trading system, whose password never leaves the phone as typed. */
export const dealerLogin = (username: string, password: string): Change<MemberAccount> => ({
  before: () => needOpenId('JXS'),
  send: () =>
    callOrderServer<MemberAccount>('red.pack.service', 'dealerLogin', {
      username,
      password: md5(password).toUpperCase(),
      openId: globalData.openId,
    }),
})
