import { settings } from '@/app/settings'
import { callOrderServer } from '@/common/requests/backend'
import { codeOf, dataOf, messageOf, Refusal, type Maybe } from '@/common/requests/reply'
import { readScannedBattery, unreadBattery } from './calls'

/** Names the QR code of a battery's card, and what is asked about it. */
export async function readScene(code: string, dealerId: string) {
  const scene = (await readScannedBattery(code, dealerId))?.eSceneId
  return scene ? String(scene) : undefined
}

/** The picture of the QR code by which a car owner follows the maker's public account. */
export async function readFollowCode(dealerId: string, sceneId: string) {
  const call = { did: dealerId, sceneId }
  const reply = await callOrderServer<{ url?: Maybe<string> }>('weixin.public.service', 'getWeixinPublicCode', call)
  const query = dataOf(reply)?.url
  return query ? `${settings.orderBase}control/qcodeServlet?${query}` : undefined
}

/** Gives a refusal without a word the battery page's text. */
export const naming = <Value>(code: string, read: Promise<Value>) =>
  read.catch((error: unknown) => {
    throw error instanceof Refusal ? new Refusal(error.reply, messageOf(error.reply) || unreadBattery(code)) : error
  })

/** Whether the owner has scanned the code and follows, or has no cards left. Anything else is "not yet". */
export async function readScan(sceneId: string) {
  const code = String(codeOf(await callOrderServer('member.service', 'queryWeixinIsScan', { sceneId })))
  return ({ 1: 'scanned', 102: 'quota' } as const)[code]
}
