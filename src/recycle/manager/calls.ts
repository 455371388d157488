import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, messageOf, Refusal, rowsOf } from '@/common/requests/reply'
import { ownUserId } from '@/common/session/recyclingAccount'
import { callOrders } from '../orders/calls'
import type { AccountKind, ManagerAccountRow } from './accounts'
import type { ManagerOrderRow } from './orders'
import type { CampaignReport } from './report'

/** A page of the orders in the manager's charge; `outStatus` 0 asks for those in any state. */
export const readManagerOrders = async (outStatus: number, page: number, limit: number) =>
  rowsOf(
    await requests.recycling<ManagerOrderRow[]>('/outOrderAppController/queryManagerOrderList', {
      outStatus,
      page,
      managerId: ownUserId(),
      limit,
    }),
  )

export const readAccounts = async (userType: AccountKind, searchKey: string) =>
  rowsOf(await callOrders<ManagerAccountRow[]>('managerVlmuserList', { managerId: ownUserId(), userType, searchKey }))

/** Makes a provider the one that collects from a shop. No read tells which one does. */
export const assignProvider = (vlmUserId: string, parentUserId: string): Change => ({
  record: setsOnly(`provider of shop ${vlmUserId}`, { parentUserId }),
  async send() {
    const fields = { managerId: ownUserId(), vlmUserId, parentUserId }
    const reply = await callOrders('updateBatteryParentRecord', fields)
    // The status is 200 also when nothing was changed.
    if (!sameCode(dataOf(reply), 1)) throw new Refusal(reply, messageOf(reply) || '指定失败')
    return reply
  },
})

/** A manager whose units don't take part has a report without figures. */
export const readCampaignReport = async (): Promise<CampaignReport> =>
  dataOf(await callOrders<CampaignReport>('queryActWarrantReport', { managerId: ownUserId() })) ?? {}
