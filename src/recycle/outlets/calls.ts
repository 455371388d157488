import type { Change } from '@/common/records/action'
import { batchRecord } from '@/common/records/batchRecord'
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

export const changeLinks = (change: keyof typeof RelationUpdateType, ids: string[]): Change => ({
  record: batchRecord({
    members: ids,
    nameOf: id => `link of outlet ${id}`,
    async read() {
      const linked = idsOf(await readLinkedOutlets())
      return id => linked.includes(id)
    },
    shown: () => change === 'unlink',
    isDone: isLinked => isLinked === (change === 'link'),
  }),
  send: () =>
    requests.recycling('BaseRecordInfoService/updateRecordRelation', {
      type: RelationUpdateType[change],
      sczxId: ownCompanyId(),
      hswdId: ids.join(','),
    }),
})
