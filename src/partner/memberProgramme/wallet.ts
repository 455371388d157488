import { dataOf, listIn, type Maybe } from '@/common/requests/reply'
import { wholesaleId } from '@/common/session/roles'
import { callMembers } from './calls'

interface MemberWallet {
  /** Points received, and batteries sold. */
  d_wallet_integral?: string | number
  w_zbk?: string | number
}

interface MemberWalletEntry {
  d_operate_time?: string
  d_operate_info?: string
  d_operate_value?: string | number
}

export async function readWallet() {
  const reply = await callMembers<{
    dealerWallet?: Maybe<MemberWallet>
    dealerWalletList?: Maybe<MemberWalletEntry[]>
  }>('queryDealerWalletData', { workerId: wholesaleId() })
  const { dealerWallet, dealerWalletList } = dataOf(reply) ?? {}
  return { dealerWallet: dealerWallet || {}, dealerWalletList: listIn(dealerWalletList) }
}
