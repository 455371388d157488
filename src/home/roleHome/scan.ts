import { usePage } from '@/app/page'
import { readQuery } from '@/app/registry'
import { showChoice, showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { sessionUser } from '@/common/session/current'
import { hasPartner, saleChannel, wholesaleId } from '@/common/session/roles'
import { useTaps } from '@/common/navigation/taps'
import { scanCode } from '@/platform/scanner'
import { answerTraining } from './calls'
import { useMeeting } from './meeting'
import { useOrderCodes } from '@/sfa/orders/orderCodes'
import { classify, type ScannedCode } from './scannedCode'

/** "扫一扫": reads any code of the network and takes it to whoever deals with it. */
export function useScan() {
  const { openPage } = usePage()
  const { openMeeting } = useMeeting()
  const { openOrderCode } = useOrderCodes()
  const consent = useAction()

  const answer = (agreed: boolean, id: string) =>
    consent.run({
      ...answerTraining(id, agreed),
      overlay: '加载中',
      done: agreed ? '已同意' : '已拒绝',
    })

  /** The trainer's code asks the shop whether the training was done. */
  async function confirmTraining({ userId, recordId, shopName }: Extract<ScannedCode, { kind: 'certifiedShop' }>) {
    if (!sameCode(userId, sessionUser()?.userId)) {
      await showDialog({ text: `请登陆${shopName}认证店扫码`, showCancel: false })
      return
    }
    const agreed = await showChoice({
      text: '我已完成全国异地联保培训，承诺按要求开展异地联保服务',
      confirmText: '同意',
      cancelText: '拒绝',
    })
    if (agreed !== undefined) await answer(agreed, recordId)
  }

  function openCode(text: string) {
    const reader = { userType: sessionUser()?.userType, saleChannel: saleChannel(), hasPartner: hasPartner() }
    const code = classify(text, reader)
    switch (code.kind) {
      case 'certifiedShop':
        return confirmTraining(code)
      case 'meeting':
        return openMeeting(code.meetingId)
      case 'battery':
        return openPage('/home/pages/warranty_index', {
          ...readQuery(code.query),
          did: wholesaleId(),
          businessType: 3,
        })
      case 'unknown':
        return showToast('抱歉，暂不支持扫描此二维码')
      default:
        return openOrderCode(code)
    }
  }

  const taps = useTaps()
  async function scan() {
    if (!taps.counts()) return
    const scanned = await scanCode()
    if (scanned) await openCode(scanned.text)
  }

  return { scan }
}
