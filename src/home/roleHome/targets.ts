import { usePage, type Navigation } from '@/app/page'
import type { PageAddress } from '@/app/registry'
import { showDialog, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { sameCode } from '@/common/values/codes'
import { openedUserId } from '@/common/trade/masterRecord'
import { offerMembership } from '@/common/trade/offerMembership'
import { startPurchase } from '@/common/trade/purchase'
import { codeOf, type Refusal } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { readRepairers, readSupplier } from './calls'
import { countPictureTap, countMenuTap } from './clicks'
import type { CreditLineChoice } from '@/recycle/carOwner/creditLines'
import {
  campaignStep,
  ownProfile,
  repStep,
  stepOf,
  plainStep,
  type OpenStep,
  type Step,
  type TargetEntry,
} from './steps'

/** The pages that fill a cart: the catalogue and its siblings, the coupon purchase, and the campaigns. */
const orderingPages = /^\/(sfa\/pages\/(placeOrder\/|orderTrack\/cgxd)|activity\/)/

/** Hands over what a page needs and opens it. */
export function openStep({ openPage }: Navigation, { open, hand }: OpenStep) {
  if (!open) return
  hand?.()
  // An order from the home is the user's own, and so is a profile, whatever shop the last one was of.
  if (orderingPages.test(open)) startPurchase()
  if (open.startsWith(ownProfile)) openedUserId.set(sessionUser()?.userId)
  openPage(open)
}

/** With the code -1 the backend tells a shop what it must see to first: that stays until it is read. */
const tellNoRepair = ({ reply, message }: Refusal) =>
  sameCode(codeOf(reply), -1) ? showDialog({ text: message, showCancel: false }) : showToast(message)

/** What the page around does itself. */
interface TargetHome {
  scan(): void
  /** Opens the binding of a lithium battery, or the question from whom old batteries are bought. */
  ask(question: 'lithium' | 'creditLine'): void
  creditLines(): CreditLineChoice[]
}

/** Every tap of the role home that leads somewhere. */
export function useTargets(home: TargetHome) {
  const page = usePage()
  const check = useAction()

  /** The sales backend says first whether the user may go on. */
  const checks = { supplier: { load: readSupplier }, repair: { load: readRepairers, refused: tellNoRepair } }
  const checked = (first: keyof typeof checks, open?: PageAddress) =>
    check.read({ ...checks[first], overlay: '加载中', then: () => openStep(page, { open }) })

  function take(step: Step) {
    if ('open' in step) return openStep(page, step)
    switch (step.first) {
      case 'scan':
        return home.scan()
      case 'noRight':
        return showToast('抱歉，您无查看此功能权限！')
      case 'member':
        return void offerMembership(page)
      case 'supplier':
      case 'repair':
        return void checked(step.first, step.target)
      default:
        return home.ask(step.first)
    }
  }

  return {
    take,
    /** A box of the menus, a button of the top row, or a banner. Taps on banners and on the boxes of the tabs are counted. */
    openTarget(target?: string, entry?: TargetEntry, origin?: 'tab' | 'banner') {
      if (origin === 'banner') countPictureTap(entry?.name, 'banner')
      const step = stepOf(target, entry, home.creditLines())
      take(step)
      const counts = 'open' in step || ['scan', 'creditLine', 'supplier'].includes(step.first)
      if (origin === 'tab' && counts) countMenuTap(entry?.menuTag)
    },
    /** A campaign card, or the picture of a pop-up. */
    openCampaign(path?: string, name?: string, origin?: 'popup') {
      const step = campaignStep(path, name)
      if (origin === 'popup' && !('first' in step && step.first === 'noRight')) countPictureTap(name, 'popup')
      take(step)
    },
    openReminder(path?: string) {
      if (path === '/activity/karstoTicket/activity') countPictureTap('Karsto券', 'popup')
      take(plainStep(path))
    },
    openRepBox: (target: string) => take(repStep(target)),
    openEngineerBox: (target: string) => take(plainStep(target)),
  }
}
