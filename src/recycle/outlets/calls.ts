import type { Change } from '@/common/records/action'
import { requests, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { dataOf, listIn, rowsOf, type Maybe } from '@/common/requests/reply'
import { companyId, ownCompanyId } from '@/common/session/recyclingAccount'
import type { GoodsTotalRow } from '../warehouse/goods'
import { idsOf, type OutletRelationRow } from './outlets'

const RelationListType = { linked: '1', linkable: '2' }
const RelationUpdateType = { link: '1', unlink: '2' }

const readOutlets = async (fields: Fields) =>
  rowsOf(
    await requests.recycling<OutletRelationRow[]>('BaseRecordInfoService/queryRecordRelationList', {
      recordId: companyId(),
      ...fields,
    }),
  )

export const readLinkedOutlets = () => readOutlets({ type: RelationListType.linked })

export const readLinkedOutlet = async (id: string) =>
  (await readLinkedOutlets()).find(outlet => sameCode(outlet.record_id, id))

export const readLinkableOutlets = (question: { cityId: string; hswdmc: string }) =>
  readOutlets({ type: RelationListType.linkable, ...question })

/** @param type "1" the batteries that wait for sale, "2" the sold ones */
export async function readOutletGoods(hswdId: string, type: string) {
  const reply = await requests.recycling<{ goodsList?: Maybe<GoodsTotalRow[]> }>(
    'BaseRecordInfoService/queryRecordRelationInfo',
    { hswdId, sczxId: companyId(), type },
  )
  return listIn(dataOf(reply)?.goodsList)
}

export function changeLinks(change: keyof typeof RelationUpdateType, ids: string[]): Change {
  const nameOf = (id: string) => `link of outlet ${id}`
  const statesOf = (isLinked: (id: string) => boolean) => Object.fromEntries(ids.map(id => [nameOf(id), isLinked(id)]))
  return {
    record: {
      name: ids.map(nameOf),
      async read() {
        const linked = idsOf(await readLinkedOutlets())
        return statesOf(id => linked.includes(id))
      },
      shown: statesOf(() => change === 'unlink'),
      isDone: (now: Record<string, boolean>) => Object.values(now).every(isLinked => isLinked === (change === 'link')),
    },
    send: () =>
      requests.recycling('BaseRecordInfoService/updateRecordRelation', {
        type: RelationUpdateType[change],
        sczxId: ownCompanyId(),
        hswdId: ids.join(','),
      }),
  }
}
