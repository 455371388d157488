import { callSales } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { queryDicList } from '@/common/requests/dictionary'
import { unlessRefused } from '@/common/requests/quietly'
import { codeOf, dataOf, Refusal, type SalesBodyReply } from '@/common/requests/reply'
import type { VisitCustomer } from '../visits/records'
import { textOf } from '../visits/texts'

/** Here a reply without a code says no as well. */
const saysYes = (reply: SalesBodyReply) => sameCode(codeOf(reply), 0)

async function readRelation(userId: unknown) {
  const reply = await callSales('/vlmVisit/queryVisitCustomerIsRelationJXS', { userId }, 'GET')
  return saysYes(reply) ? textOf(reply.nested.msg) : undefined
}

/** The name of the dealer with this code. Throws a `Refusal` when the customer can't be linked to it. */
export async function readDealerName(userId: unknown, userDealerNcNo: string, visitorId: unknown) {
  const fields = { userId, userDealerNcNo, visitorId }
  const reply = await callSales<string>('/vlmVisit/checkDealerNo', fields, 'GET')
  if (!saysYes(reply)) throw new Refusal(reply)
  return textOf(dataOf(reply))
}

/** What the form of a customer visit has to know. It does without what the backend refuses to give. */
export async function readBackground(customer: VisitCustomer, hasMinimum: boolean) {
  const [minimums, related] = await Promise.all([
    hasMinimum ? unlessRefused(queryDicList('visitTime')) : undefined,
    readRelation(customer.user_id),
  ])
  return { related, minimums: minimums ?? [] }
}

export type Background = Awaited<ReturnType<typeof readBackground>>
