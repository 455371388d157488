import { computed, ref, toRef } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import type { PagePath } from '@/app/registry'
import { showLoading, showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { useKept } from '@/common/forms/draft'
import { defineHandOver } from '@/common/navigation/handOver'
import { ownMobile } from '@/common/session/current'
import { hasPartner, isEmployee } from '@/common/session/roles'
import { storage } from '@/platform/storage'
import {
  forgetMember,
  nextStep,
  rememberedKind,
  rememberMember,
  takeMember,
  type MemberAccount,
  type MemberKind,
} from './accounts'
import { askOpenId, findMember } from './calls'
import { invitationPage, inviterText, keepInvitation, logInFirst, type Invitation } from './invitation'

/** The application page opens to correct a rejected application. */
export const correctsApplication = defineHandOver<boolean>('reguser2', { taken: true })

const signUpPages: Record<MemberKind, PagePath> = {
  JS: '/partner/pages/index/reguser1',
  EP: '/partner/pages/index/reguser2',
  JXS: '/partner/pages/index/reguser3',
}
export const memberHome: PagePath = '/jsIndex/pages/krpd'
export const captainHome: PagePath = '/partner/pages/epIndex/epIndex'

/** The way into the member programme: looks the user's account up and leads to its home, or to the sign-up. */
export function useEntry() {
  const page = usePage<Invitation & { q: string }>()
  const kept = useKept('entry', { kind: 'JS' as MemberKind, ledOn: false })
  const kind = toRef(kept, 'kind')
  const asksToEnter = ref(false)
  const action = useAction()

  const mobile = ref(ownMobile())
  page.onShow(() => void (mobile.value = ownMobile()))
  /** An employee is a member through its employer, whose account it must not lose to one of its own. */
  const isMember = () => isEmployee() && hasPartner()
  const needsLogin = computed(() => kind.value === 'JS' && !mobile.value)

  function openSignUp(wanted: MemberKind) {
    kept.ledOn = true
    page.openPage(signUpPages[wanted])
  }

  function follow(account: MemberAccount | undefined) {
    asksToEnter.value = false
    const step = nextStep(kind.value, account, Boolean(storage.getText('openId')))
    if (typeof step === 'object') return showToast(step.tells)
    if (step === 'forget' || step === 'signUp') forgetMember()
    if (step === 'signUp') return openSignUp(kind.value)
    if (!account || (step !== 'home' && step !== 'correct')) return
    takeMember(account)
    if (step === 'correct') {
      correctsApplication.set(true)
      return openSignUp('EP')
    }
    rememberMember(kind.value)
    return kind.value === 'JS' ? page.restartAt(memberHome) : page.replacePage(captainHome)
  }

  const enter = () => action.read({ load: () => findMember(kind.value), then: follow })

  /** Only repair shops are asked once more whether they go in. */
  function join() {
    if (needsLogin.value) return logInFirst(page, invitationPage())
    if (isMember()) return page.restartAt(memberHome)
    return action.read({
      load: async () => {
        await askOpenId(kind.value)
        if (kind.value === 'JS') return () => void (asksToEnter.value = true)
        const account = await findMember(kind.value)
        return () => follow(account)
      },
      then: goOn => goOn(),
    })
  }

  /** The member that the phone remembers goes on without seeing the poster. */
  const looking = ref(false)
  async function lookUpRemembered() {
    const openId = storage.getText('openId')
    if (!openId || isMember()) return
    globalData.openId = openId
    kind.value = rememberedKind()
    if (kind.value === 'JS' && !ownMobile()) return
    looking.value = true
    await enter()
    looking.value = false
  }

  // Whoever comes back from the sign-up is not led there again.
  if (!kept.ledOn) {
    keepInvitation(page.query)
    const closeOverlay = showLoading('数据加载中...')
    setTimeout(closeOverlay, 2000)
    page.onClose(closeOverlay)
    void lookUpRemembered()
  }

  return { inviter: inviterText(), kind, asksToEnter, looking, needsLogin, running: action.running, enter, join }
}
