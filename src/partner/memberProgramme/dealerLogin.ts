import { md5 } from 'js-md5'
import { globalData } from '@/app/globalData'
import { callOrderServer } from '@/common/requests/backend'
import { accepted, payloadOf, Refusal } from '@/common/requests/reply'
import type { MemberAccount } from './accounts'
import { needOpenId } from './calls'

/** A dealer logs in with its account of the trading system, whose password never leaves the phone as typed. */
export async function dealerLogin(username: string, password: string) {
  await needOpenId('JXS')
  const reply = await callOrderServer<MemberAccount>('red.pack.service', 'dealerLogin', {
    username,
    password: md5(password).toUpperCase(),
    openId: globalData.openId,
  })
  if (!accepted(reply)) throw new Refusal(reply)
  return payloadOf(reply)
}
