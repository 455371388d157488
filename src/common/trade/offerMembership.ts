import type { Navigation } from '@/app/page'
import { showDialog } from '@/app/ui'

/** Offers the membership that a target needs. */
export async function offerMembership({ openPage }: Navigation) {
  const text = '您还未注册Velmora会员，注册成功即可获得大额积分~'
  if (await showDialog({ title: '提示', text, confirmText: '去注册' })) openPage('/partner/pages/index/index')
}
