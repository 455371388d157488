import { globalData } from '@/app/globalData'
import { openPage } from '@/app/stack'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/action'
import { requests } from '@/common/backend'
import { sameCode } from '@/common/codes'
import { sessionUser } from '@/common/session/current'
import { saveCheckLbtk, saveUserClickMenu } from './clicks'
import type { CreditLineChoice } from './records'
import { activityStep, ownProfile, repStep, stepOf, urlStep, type OpenStep, type Step, type TargetEntry } from './steps'

/** Hands over what a page needs and opens it. A target that names no page opens nothing. */
export function openStep({ open, hand }: OpenStep) {
  Object.assign(globalData, hand)
  // An order from the home is the user's own, and so is a profile, whatever shop the last one was of.
  if (open.startsWith('/sfa/pages/placeOrder/')) globalData.zdsuserRecordId = ''
  if (open.startsWith(ownProfile)) globalData.detuserId = sessionUser()?.userId
  return openPage(open)
}

/** Offers the membership that a target needs. */
async function noHy() {
  const text = '您还未注册Velmora会员，注册成功即可获得大额积分~'
  if (await showDialog({ title: '提示', text, confirmText: '去注册' })) openPage('/pages/index/index')
}

/** What the page around does itself. */
export interface TargetHome {
  scan(): void
  /** Opens the binding of a lithium battery, or the question from whom old batteries are bought. */
  ask(question: 'lithium' | 'creditLine'): void
  creditLines(): CreditLineChoice[]
}

/** Every tap of the role home that leads somewhere. */
export function useTargets(home: TargetHome) {
  const check = useAction()

  /** The sales backend says first whether the user may go on. */
  function checked(first: 'supplier' | 'repair', target: string) {
    const go = () => openStep({ open: target })
    if (first === 'supplier')
      return check.run({
        overlay: '加载中',
        send: () => requests.doPostSfa('actOrder/getDistName', { userId: globalData.userListSFA?.userId }),
        then: go,
      })
    return check.run({
      overlay: '加载中',
      send: () => requests.doRequest('/repairOrder/getFWSList', { zdsUserId: sessionUser()?.userId }, 'GET'),
      then: ({ data }) => (sameCode(data?.code, -1) ? showDialog({ text: data.msg, showCancel: false }) : go()),
    })
  }

  function take(step: Step) {
    if ('open' in step) return void openStep(step)
    switch (step.first) {
      case 'scan':
        return home.scan()
      case 'noRight':
        return showToast('抱歉，您无查看此功能权限！')
      case 'member':
        return void noHy()
      case 'supplier':
      case 'repair':
        return void checked(step.first, step.target)
      default:
        return home.ask(step.first)
    }
  }

  return {
    take,
    /** A box of the menus ("tag": of the tabs), a button of the top row, or a banner ("swiper"). */
    openTarget(target?: string, entry?: TargetEntry, origin?: 'tag' | 'swiper') {
      if (origin === 'swiper') saveCheckLbtk(entry?.name, 'banner')
      const step = stepOf(target, entry, home.creditLines())
      take(step)
      const counts = 'open' in step || ['scan', 'creditLine', 'supplier'].includes(step.first)
      if (origin === 'tag' && counts) saveUserClickMenu(entry?.menuTag)
    },
    /** A campaign card, or the picture of a pop-up. */
    toActivity(path?: string, name?: string, origin?: 'popup') {
      const step = activityStep(path, name)
      if (origin === 'popup' && !('first' in step && step.first === 'noRight')) saveCheckLbtk(name, 'popup')
      take(step)
    },
    toUrl(path?: string) {
      if (path === '/activity/karstoTicket/activity') saveCheckLbtk('Karsto券', 'popup')
      take(urlStep(path))
    },
    toYWYItem: (target: string) => take(repStep(target)),
  }
}
