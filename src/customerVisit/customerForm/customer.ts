import { computed, shallowRef, watch } from 'vue'
import { usePage } from '@/app/page'
import { showDialog, showToast } from '@/app/ui'
import { passes, problemOf, type Check } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { queryDicList } from '@/common/requests/dictionary'
import { useLookUp } from '@/common/records/lookUp'
import type { CurrentPlace } from '@/common/forms/place'
import { useRecordFor } from '@/common/records/recordFor'
import { sessionUser } from '@/common/session/current'
import { inventoryId } from '@/customerVisit/inventory/handOvers'
import { useClockIn } from '@/partner/punchClock/clockIn'
import { visitorOf, type VisitCustomer, type VisitRecord } from '../visits/records'
import { minutesSpent } from '../visits/time'
import { useVisit } from '../visits/visit'
import { checkDealerNo, readBackground, type Background } from './calls'
import {
  goalGroup,
  isDealerClass,
  isTyped,
  linkChecks,
  minimumTime,
  noLink,
  openingLink,
  withClass,
  type DealerLink,
} from './dealerLink'
import { goalsOf, photoOf, textOf } from './texts'

const empty = () => ({
  photos: { bannerPics: '' },
  link: noLink(),
  /** The texts of what the customer is visited for. */
  goals: [] as string[],
  /** The stock count of this visit, and its total. */
  inventoryNo: '',
  krGoodsInventory: '',
  competingGoodsInventory: '0',
  competingGoodsNote: '',
  visitRemark: '',
})

type Entries = ReturnType<typeof empty>

/** A manager's or rep's visit to a customer: its class and dealer, purposes, stock, and a summary. */
export function useCustomerVisit(customer: VisitCustomer, label: unknown) {
  const { openPage, onShow, onClose } = usePage()
  const isManager = sessionUser()?.userType === 'YWJL'
  const clock = useClockIn()
  const background = shallowRef<Background>({ ownCode: '', related: undefined, classes: [], minimums: [] })

  const visit = useVisit<Entries>({
    kind: 2,
    customer,
    empty: empty(),
    async load() {
      background.value = await readBackground(customer, label, isManager)
      if (!form.link.userClass) form.link = openingLink(customer, label, background.value)
    },
    restore: (open: VisitRecord) => ({
      photos: { bannerPics: photoOf(open.bannerPics) },
      link: openingLink(customer, label, background.value, open),
      goals: goalsOf(open.visitGoal),
      inventoryNo: textOf(open.inventoryNo),
      krGoodsInventory: textOf(open.krGoodsInventory),
      competingGoodsInventory: textOf(open.competingGoodsInventory),
      competingGoodsNote: textOf(open.competingGoodsNote),
      visitRemark: textOf(open.visitRemark),
    }),
    fields: ({ photos, link, goals, visitRemark, ...entered }, leaving) => ({
      ...photos,
      ...entered,
      visitRemark: visitRemark + (leaving ? ' ' : ''),
      userDealerNcNo: link.code,
      userClass: link.userClass,
      visitGoal: goals.join(','),
      label,
    }),
    async mayStore(): Promise<boolean> {
      if (isTyped(link())) {
        await dealer.ask()
        // Whoever asked has been told why not.
        if (!link().code || isTyped(link())) return false
      }
      return passes(linkChecks(link()))
    },
    checks(): Check[] {
      const { photos, goals, visitRemark } = form
      const { userClass, code, asked } = link()
      return [
        [isDealerClass(userClass) && !code, '请维护关联经销商!'],
        [asked && !code, '请输入经销商编码'],
        [!goals.length, '本次拜访目的不能为空'],
        [!photos.bannerPics, '请先上传门头照片！'],
        [!visitRemark, '拜访小结不能为空！'],
        [visitRemark === '无', '拜访小结不能为无！'],
      ]
    },
    mayLeave({ province }: CurrentPlace): boolean {
      const { minimums } = background.value
      if (!isManager || !minimums.length) return true
      const minimum = minimumTime(minimums, province, customer, link().userClass)
      return passes([
        [!province, '定位失败'],
        [minimum > minutesSpent(visit.record.value.visitSignInTime), `拜访时长小于${minimum}分钟，无法进行签退`],
      ])
    },
    mayEnter: isManager ? clock.clockIn : undefined,
  })
  const { form } = visit
  const link = (): DealerLink => form.link

  async function enter() {
    if (isManager && !sessionUser()?.kqUser) return showToast('请联系人事维护考勤打卡照片，再进行拜访签到！')
    await visit.enter()
  }

  // The dealer

  const dealer = useLookUp({
    input: () => link().code,
    load: code => checkDealerNo(customer.user_id, code, visitorOf(2).visitorId),
    then: (dealerName, code) => void Object.assign(link(), { dealerName, confirmed: code }),
    refused({ message }) {
      // The customer's own dealer stays, only its name is not known.
      if (!isTyped(link()) && link().confirmed) return
      Object.assign(link(), { code: '', confirmed: '', dealerName: '' })
      void showDialog({ title: '提示', text: message, showCancel: false })
    },
  })
  const findDealer = () => void (link().code && dealer.ask())
  watch(visit.visit.data, () => (link().asked || link().code !== link().confirmed) && findDealer())

  function chooseClass(userClass: string) {
    if (userClass === link().userClass) return
    form.link = withClass(link(), userClass, customer, label)
    form.goals = []
    if (isTyped(link())) findDealer()
  }

  // What it is visited for

  const group = () => goalGroup(customer, label, link().userClass)
  const goals = useRecordFor(group, async () => {
    const asked = group()
    return asked ? queryDicList(asked) : []
  })
  const chips = computed(() => {
    const listed = goals.data.value?.map(({ dic_value }) => dic_value) ?? []
    return [...new Set([...listed, ...form.goals])].map(name => ({
      name,
      value: name,
      check: form.goals.includes(name),
    }))
  })
  function selectGoal(goal: string) {
    form.goals = form.goals.includes(goal) ? form.goals.filter(other => other !== goal) : [...form.goals, goal]
  }

  // The stock

  const visitNo = () => visit.record.value.visitNo
  function toInventory() {
    if (!visit.isSignedIn('请先进行签到!')) return
    const { user_id, user_record_name } = customer
    openPage('/customerVisit/pages/inventory/addInventory', {
      type: 2,
      info: JSON.stringify({ userDealerNcNo: link().code, user_id, user_record_name }),
      ckcjId: form.inventoryNo,
      visitNo: visitNo(),
    })
  }
  function takeCount() {
    if (!visitNo()) return
    const count = inventoryId.take()
    if (!count?.id || !sameCode(count.for, visitNo())) return
    form.inventoryNo = String(count.id)
    form.krGoodsInventory = textOf(count.totalCount)
  }
  onShow(takeCount)
  // After a reload the visit is known later.
  watch(visitNo, takeCount)
  onClose(() => inventoryId.clear())

  return {
    ...visit,
    enter,
    clock,
    isManager,
    background,
    /** Why the dealer can't be entered yet. */
    dealerProblem: computed(() => visit.problem.value ?? problemOf(linkChecks(link()).slice(0, 1))),
    /** Why nothing else can be touched yet. */
    restProblem: computed(() => visit.problem.value ?? problemOf(linkChecks(link()))),
    findDealer,
    chooseClass,
    goals,
    chips,
    selectGoal,
    toInventory,
  }
}
