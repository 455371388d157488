import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { showToast } from '@/app/ui'
import { problemOf } from '@/common/forms/checks'
import { isSet, sameCode } from '@/common/values/codes'
import { useDraft } from '@/common/forms/draft'
import { exact, rounded, smallerOf, type Amount } from '@/common/values/numbers'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { sideRead } from '@/common/records/sideRead'
import type { ReceivingOrder } from '../orders/records'
import { accountOf, type Account } from './account'
import { readCreditSummary, readFactoryLines, readLastPayment, toCarOwner, type CreditLineRow } from './calls'

interface FactoryPaymentOptions {
  total(): Amount
  /** Whether this user may have a factory pay here. The credit lines are read once it holds. */
  applies(): boolean
  /** The payment that the order has from its creation: a factory pays once. */
  recorded?(): ReceivingOrder | undefined
  /** Whose last bank account is offered. */
  sellerId(): string | undefined
  /** What an emptied amount is answered with. */
  emptyAmount?: string
}

const zeroAmount = '代付金额不可为零，如不需工厂代付，请选择“自己支付”'

/** A factory pays the seller, wholly or in part, from the buyer's credit line. `FactoryPayment.vue` shows it. */
export function useFactoryPayment(options: FactoryPaymentOptions) {
  const { sellerId, emptyAmount = zeroAmount } = options
  const total = computed(() => rounded(options.total()))
  /** What a factory pays already. */
  const agreed = computed(() => {
    const record = options.applies() ? options.recorded?.() : undefined
    return record && !sameCode(record.order_status, -1) && exact(record.amount).gt(0) ? record : undefined
  })
  const applies = () => options.applies() && !agreed.value
  const entered = useDraft('payment', {
    byFactory: true,
    factoryId: '',
    /** Which of that factory's lines: it may have granted several. */
    nth: 0,
    account: undefined as Account | undefined,
    /** A typed amount, and the factory that is to pay it. */
    typed: { amount: '', factoryId: '' },
  })
  const amount = ref('')

  const credit = useRecord(
    async () => {
      const [lines, edMap] = await Promise.all([readFactoryLines(), readCreditSummary()])
      return edMap?.type === toCarOwner ? [] : lines
    },
    { lazy: true },
  )
  watch(applies, holds => holds && void credit.reload(), { immediate: true })
  const side = sideRead(credit, '工厂额度', sellerId)

  const lines = computed(() => credit.data.value ?? [])
  const isOffered = computed(() => applies() && lines.value.length > 0)
  const linesOfChosen = () => lines.value.filter(line => sameCode(line.recycleFactoryId, entered.factoryId))
  const factory = computed(() => (lines.value.length === 1 ? lines.value[0] : linesOfChosen().at(entered.nth)))
  /** The most that the chosen factory can pay. */
  const bound = computed(() => (factory.value ? rounded(smallerOf(total.value, factory.value.availableQuota)) : ''))

  /** After every edit of a line, and with another factory, the amount is back at its bound. */
  function reset() {
    amount.value = bound.value
    entered.typed = { amount: '', factoryId: '' }
  }
  const chosenId = () => String(factory.value?.recycleFactoryId ?? '')
  watch(
    [chosenId, bound],
    ([id, most]) => {
      // After a reload, or at a new day's prices, what was typed comes back as long as it fits.
      const { amount: typed, factoryId } = entered.typed
      if (id && id === factoryId && exact(typed).lte(exact(most))) amount.value = typed
      else if (amount.value || bound.value) reset()
    },
    { flush: 'sync' },
  )

  const lastAccount = shallowRef(accountOf())
  watch(
    () => isOffered.value && sellerId(),
    async seller => {
      if (!seller || !isSet(seller)) return
      const last = await quietly(readLastPayment(seller))
      if (last?.pay_company) lastAccount.value = accountOf(last)
    },
  )
  /** The last account until one is typed: half of one and half of another would pay nobody. */
  const shownAccount = () => entered.account ?? lastAccount.value
  const accountField = (field: keyof Account) =>
    computed({
      get: () => shownAccount()[field],
      set: text => void (entered.account = { ...shownAccount(), [field]: text }),
    })
  const account = reactive({
    payCompany: accountField('payCompany'),
    payUser: accountField('payUser'),
    payBank: accountField('payBank'),
    payBankNo: accountField('payBankNo'),
  })

  const isChosen = () => isOffered.value && entered.byFactory
  const isMissing = (text: string) => !String(text).trim()

  /** A factory pays only while the choice is on the screen and stands on it. */
  function fields(): { edInfo?: string } {
    const edGcId = factory.value?.recycleFactoryId
    if (!isChosen() || !edGcId || exact(amount.value).lte(0)) return {}
    return { edInfo: JSON.stringify([{ edGcId, edPrice: rounded(amount.value), ...shownAccount() }]) }
  }

  return {
    total,
    agreed,
    entered,
    account,
    amount,
    side,
    lines,
    factory,
    isOffered,
    applies,
    reload: async () => void (applies() && (await credit.reload())),
    reset,
    choose(line: CreditLineRow) {
      const stays = line === factory.value && exact(amount.value).gt(0)
      entered.factoryId = line.recycleFactoryId ?? ''
      entered.nth = linesOfChosen().indexOf(line)
      if (!stays) reset()
    },
    payBy(byFactory: boolean) {
      entered.byFactory = byFactory
      if (!byFactory) amount.value = '0'
    },
    type(text: string) {
      amount.value = text
      if (!/^\d+\.?\d{0,2}$/.test(text)) {
        showToast('代付金额格式不正确')
        amount.value = ''
      } else if (!factory.value || exact(text).gt(bound.value)) {
        showToast('代付金额不能大于工厂可用额度')
        reset()
      }
      entered.typed = { amount: amount.value, factoryId: chosenId() }
    },
    /** What keeps the order from going out, if anything does. */
    problem() {
      const unread = applies() ? side.problem() : undefined
      if (unread || !isChosen()) return unread
      return problemOf([
        [!factory.value, '请选择工厂'],
        [factory.value?.availableQuota == null, '请输入代付金额'],
        [!amount.value, emptyAmount],
        [exact(amount.value).lte(0), zeroAmount],
        [isMissing(account.payCompany), '请输入收款单位'],
        [isMissing(account.payUser), '请输入收款人'],
        [isMissing(account.payBank), '请输入开户行'],
        [isMissing(account.payBankNo), '请输入银行账号'],
      ])
    },
    fields,
    /** What a factory pays of the total. */
    byFactory: () => agreed.value?.amount ?? (fields().edInfo && amount.value),
  }
}

export type FactoryPayment = ReturnType<typeof useFactoryPayment>
