import { computed, ref, watch } from 'vue'
import { showToast } from '@/app/ui'
import { problemOf } from '@/common/forms/checks'
import { isSet, sameCode } from '@/common/values/codes'
import { useDraft } from '@/common/forms/draft'
import { exact, rounded, smallerOf, type Amount } from '@/common/values/numbers'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { readCreditSummary, readFactoryLines, readLastPayment, toCarOwner, type CreditLineRow } from './calls'

export interface FactoryPaymentOptions {
  /** Names what is paid, for the draft: "order 910001". */
  name: string
  total(): Amount
  /** Whether this user may have a factory pay here. The credit lines are read once it holds. */
  applies(): boolean
  /** Whose last bank account is offered. */
  sellerId(): string | undefined
  /** What an emptied amount is answered with. */
  emptyAmount?: string
}

/** A factory pays the seller, wholly or in part, from the buyer's credit line. `FactoryPayment.vue` shows it. */
export function useFactoryPayment(options: FactoryPaymentOptions) {
  const { name, applies, sellerId, emptyAmount = '代付金额不可为零' } = options
  const total = computed(() => rounded(options.total()))
  const entered = useDraft(`payment ${name}`, {
    byFactory: true,
    factoryId: '',
    /** Which of that factory's lines: it may have granted several. */
    nth: 0,
    payCompany: '',
    payUser: '',
    payBank: '',
    payBankNo: '',
    /** A typed amount, and the total and factory it was typed under. */
    typed: { amount: '', under: '' },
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

  const lines = computed(() => credit.data.value ?? [])
  const isOffered = computed(() => applies() && lines.value.length > 0)
  const linesOfChosen = () => lines.value.filter(line => sameCode(line.recycleFactoryId, entered.factoryId))
  const factory = computed(() => (lines.value.length === 1 ? lines.value[0] : linesOfChosen().at(entered.nth)))
  /** The most that the chosen factory can pay. */
  const bound = computed(() => (factory.value ? rounded(smallerOf(total.value, factory.value.availableQuota)) : ''))

  /** After every edit of a line, and every choice of a factory, the amount is back at its bound. */
  function reset() {
    amount.value = bound.value
    entered.typed = { amount: '', under: '' }
  }
  const limits = computed(() => `${total.value} ${factory.value?.recycleFactoryId}`)
  watch(
    [limits, bound],
    ([now, most]) => {
      // After a reload what was typed comes back, also when the factory's credit has moved, as long as it fits.
      const { amount: typed, under } = entered.typed
      if (now === under && exact(typed).lte(exact(most))) amount.value = typed
      else if (amount.value || bound.value) reset()
    },
    { flush: 'sync' },
  )

  watch(
    () => isOffered.value && sellerId(),
    async seller => {
      if (!seller || !isSet(seller)) return
      const last = await quietly(readLastPayment(seller))
      const { payCompany, payUser, payBank, payBankNo } = entered
      // Half of one account and half of another would pay nobody.
      if (!last?.pay_company || payCompany || payUser || payBank || payBankNo) return
      Object.assign(entered, {
        payCompany: last.pay_company,
        payUser: last.pay_user ?? '',
        payBank: last.pay_bank ?? '',
        payBankNo: last.pay_bank_no ?? '',
      })
    },
  )

  const isChosen = () => isOffered.value && entered.byFactory
  const isMissing = (text: string) => !String(text).trim()

  return {
    total,
    entered,
    amount,
    credit,
    lines,
    factory,
    isOffered,
    applies,
    reset,
    choose(line: CreditLineRow) {
      entered.factoryId = line.recycleFactoryId ?? ''
      entered.nth = linesOfChosen().indexOf(line)
      reset()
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
      entered.typed = { amount: amount.value, under: limits.value }
    },
    /** What keeps the order from going out, if anything does. */
    problem() {
      if (applies() && credit.state.value !== 'ready') return credit.problem.value || '正在读取工厂额度，请稍候'
      if (!isChosen()) return undefined
      return problemOf([
        [!factory.value, '请选择工厂'],
        [factory.value?.availableQuota == null, '请输入代付金额'],
        [!amount.value, emptyAmount],
        [exact(amount.value).lte(0), '代付金额不可为零'],
        [isMissing(entered.payCompany), '请输入收款单位'],
        [isMissing(entered.payUser), '请输入收款人'],
        [isMissing(entered.payBank), '请输入开户行'],
        [isMissing(entered.payBankNo), '请输入银行账号'],
      ])
    },
    /** A factory pays only while the choice is on the screen and stands on it. */
    fields(): { edInfo?: string } {
      const { recycleFactoryId: edGcId, reservedExt4 } = factory.value ?? {}
      if (!isChosen() || !edGcId || reservedExt4 === toCarOwner || exact(amount.value).lte(0)) return {}
      const { payCompany, payUser, payBank, payBankNo } = entered
      return {
        edInfo: JSON.stringify([{ edGcId, edPrice: rounded(amount.value), payCompany, payUser, payBank, payBankNo }]),
      }
    },
  }
}

export type FactoryPayment = ReturnType<typeof useFactoryPayment>
