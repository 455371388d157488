import { queryDicList } from '@/common/requests/dictionary'
import { useRecord } from '@/common/records/record'

/** What the fields of a dealer visit offer. Each list is a record of its own: a lost one is asked again alone. */
export function useChoices() {
  const listOf = (group: string) =>
    useRecord(async () => [...new Set((await queryDicList(group)).map(({ dic_value }) => dic_value))])
  return {
    goals: listOf('visitGoal'),
    paymentPeriods: listOf('payedDay'),
    finishedItems: listOf('finishedItem'),
    staffRatios: listOf('oilratio'),
  }
}
