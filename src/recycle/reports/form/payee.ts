import { watch } from 'vue'
import { fillIn } from '@/common/forms/draft'
import { useRecord } from '@/common/records/record'
import type { ManagedSupplier, SupplierSettlementAccount } from '../records'
import { readSettlementAccounts } from './calls'
import type { EditedEntry } from './entry'

const payeeOf = (account: SupplierSettlementAccount = {}) => ({
  settlementName: account.settlement_name ?? '',
  settlementBankName: account.settlement_bank_name ?? '',
  settlementBankNo: account.settlement_bank_no ?? '',
  settlementTaxNo: account.settlement_tax_no ?? '',
})

/**
 * An entry's supplier and the party to be paid. The first of the supplier's settlement accounts fills the payee, unless
 * the user has typed one in the meantime.
 *
 * @param keeps the payee stays until an account of the new supplier replaces it
 */
export function usePayee(entry: EditedEntry, { keeps = false } = {}) {
  let limit = 100
  // Only the newest read counts, so a former supplier's late answer is dropped.
  const accounts = useRecord(() => readSettlementAccounts(entry.supplierId, limit), { lazy: true })

  const typed = () =>
    [entry.settlementName, entry.settlementBankName, entry.settlementBankNo, entry.settlementTaxNo].join('\n')
  const fill = (account?: SupplierSettlementAccount) => void Object.assign(entry, payeeOf(account))

  /** The payee that the awaited answer may replace. */
  let replaceable: string | undefined
  watch(accounts.data, rows => {
    if (rows?.length && typed() === replaceable) fillIn(entry, () => fill(rows[0]))
  })

  function ask(most: number, replaces: boolean) {
    limit = most
    replaceable = replaces ? typed() : undefined
    accounts.data.value = undefined
    void accounts.reload()
  }

  return {
    accounts,
    fill,
    chooseSupplier({ recordId, recordName }: ManagedSupplier) {
      entry.supplierId = recordId ?? ''
      entry.supplierName = recordName ?? ''
      if (!keeps) fill()
      ask(100, true)
    },
    /** For the supplier with which the form starts. */
    start: () => ask(10, !typed().trim()),
  }
}

export type Payee = ReturnType<typeof usePayee>
