import { shallowRef } from 'vue'
import { showDialog, showToast } from '@/app/ui'
import type { Action } from '@/common/records/action'
import { Changed } from '@/common/records/recordChange'
import { sameCode } from '@/common/values/codes'
import { yuan } from '@/common/values/figures'
import { sum } from '@/common/values/numbers'
import { quietly } from '@/common/requests/quietly'
import { sessionUser } from '@/common/session/current'
import { unansweredValue } from '@/common/navigation/userStorage'
import { share } from '@/platform/share'
import { attachVouchers, isAttached, openShare, type SentShare } from './calls'
import { shareCard, type VoucherRecord, type VoucherShareRow } from './vouchers'

/**
 * Sends vouchers by a link. The link goes out in the tap itself, and its vouchers follow: where they may not have
 * arrived, the share stays among `unfinished` until they have or the user drops it.
 *
 * @param refresh reads the vouchers anew
 * @param untick is called once they are in their share
 */
export function useSharing(action: Action, refresh: () => unknown, untick: () => void) {
  const stored = unansweredValue<SentShare[]>('sent voucher shares')
  const sent = () => stored.get() ?? []
  const unfinished = shallowRef<SentShare[]>([])

  function forget(isOver: (share: SentShare) => boolean) {
    stored.set(sent().filter(share => !isOver(share)))
    unfinished.value = sent()
  }
  const drop = (id: unknown) => forget(share => sameCode(share.id, id))

  /** Phones drop the page while another app takes the link, and the answer with it. Gives the vouchers that arrived. */
  async function lookUp() {
    const arrived: string[] = []
    for (const share of sent())
      if (await quietly(isAttached(share))) {
        drop(share.id)
        arrived.push(...share.vouchers)
      }
    unfinished.value = sent()
    return arrived
  }
  void lookUp()

  /** A link must not go out for vouchers that are in another share by now. */
  async function openFor(vouchers: string[]) {
    const arrived = await lookUp()
    if (arrived.some(id => vouchers.includes(id))) throw new Changed()
    return openShare()
  }

  async function attach(share: SentShare, isNew = false) {
    stored.set([...sent().filter(({ id }) => !sameCode(id, share.id)), share])
    await action.run({
      ...attachVouchers(share, isNew),
      then() {
        // What is in this share can't go into another one any more.
        forget(other => other.vouchers.some(id => share.vouchers.includes(id)))
        untick()
        return refresh()
      },
      reload: () => Promise.all([lookUp(), refresh()]),
    })
    unfinished.value = sent()
  }

  const sendLink = ({ id, price }: Pick<VoucherShareRow, 'id' | 'price'>) => share(shareCard(id, price, sessionUser()!))

  async function shareVouchers(rows: VoucherRecord[]) {
    if (!rows.length) return showToast('请选择Karsto券')
    const vouchers = rows.map(({ id }) => String(id))
    // The same vouchers once more: their link is out already.
    let id = sent().find(share => String(share.vouchers) === String(vouchers))?.id
    const isNew = id === undefined
    if (isNew)
      await action.read({
        load: () => openFor(vouchers),
        overlay: '加载中',
        changed: refresh,
        then: opened => void (id = opened),
      })
    if (id === undefined) return
    const price = sum(...rows.map(({ price }) => price)).toString()
    const text = `${rows.length}张，共${yuan(price)}`
    if (!(await showDialog({ title: '分享Karsto券', text, confirmText: '去分享' }))) return
    const opened = { id, vouchers, price }
    void sendLink(opened)
    await attach(opened, isNew)
  }

  return { unfinished, shareVouchers, sendLink, attach, drop }
}
