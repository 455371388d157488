import type { ReceivingOrder } from '../orders/records'

/** The company account that a factory pays a seller on, by the fields in which it is sent. */
export const accountLabels = {
  payCompany: '收款单位',
  payUser: '收款人',
  payBank: '开户行',
  payBankNo: '银行账号',
}
export type Account = Record<keyof typeof accountLabels, string>

export const accountOf = (payment: ReceivingOrder = {}): Account => ({
  payCompany: payment.pay_company ?? '',
  payUser: payment.pay_user ?? '',
  payBank: payment.pay_bank ?? '',
  payBankNo: payment.pay_bank_no ?? '',
})
