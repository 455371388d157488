import type { Change } from '@/common/records/action'
import { setsOnly } from '@/common/records/recordChange'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { rowsOf } from '@/common/requests/reply'
import { addedRow } from '@/common/records/addedRow'
import { removedRow } from '@/common/records/removedRow'
import { neededAccountId, pointsAccountId } from '../account/account'
import type { ReceiverAddress } from './records'

const callAddresses = <Data = unknown>(optCode: string, fields: Fields) =>
  callOrderServer<Data>('dealer.order.service', optCode, fields)

/** All of an owner's addresses, or with `more` the one that it names. */
export const readAddresses = async (dDealerId: string, more?: { dUserId: string; dOrderReceiverId: string }) =>
  rowsOf(await callAddresses<ReceiverAddress[]>('queryDealerReceiverAddress', { dDealerId, ...more }))

/** One of the user's own. */
export async function readAddress(dOrderReceiverId: string) {
  const owner = pointsAccountId()
  return owner ? (await readAddresses(owner, { dUserId: owner, dOrderReceiverId })).at(0) : undefined
}

export const makeDefault = ({ dOrderReceiverId }: ReceiverAddress): Change => ({
  record: setsOnly(`default address of ${pointsAccountId()}`, { dOrderReceiverId }),
  send: () => callAddresses('updateDealerReceiverAddress', { dOrderReceiverId, dIsDefault: '2', deleteStatus: '1' }),
})

export const deleteAddress = ({ dOrderReceiverId }: ReceiverAddress): Change => ({
  record: removedRow(
    `points address ${dOrderReceiverId}`,
    async () => readAddresses(neededAccountId()),
    row => sameCode(row.dOrderReceiverId, dOrderReceiverId),
  ),
  send: () => callAddresses('updateDealerReceiverAddress', { dOrderReceiverId, deleteStatus: '-1' }),
})

export type AddressFields = Required<
  Pick<
    ReceiverAddress,
    | 'dReceiverName'
    | 'dReceiverMobile'
    | 'dReceiverProvince'
    | 'dReceiverCity'
    | 'dReceiverDistrict'
    | 'dReceiverAddress'
    | 'dReceiverZip'
  >
> & {
  /** The district's code. */
  areaId: string
}

const isThisOne = (row: ReceiverAddress, fields: AddressFields) =>
  sameCode(row.dExt1, fields.areaId) &&
  (['dReceiverName', 'dReceiverMobile', 'dReceiverAddress'] as const).every(name => sameCode(row[name], fields[name]))

/** The user's address that reads like this one. */
export const findAddress = async (fields: AddressFields) =>
  (await readAddresses(pointsAccountId())).find(row => isThisOne(row, fields))

/**
 * Adds an address, whose id is the answer, or changes the one that `dOrderReceiverId` names.
 *
 * @param fields are made as the request goes out
 */
export function saveAddress(fields: () => AddressFields, dOrderReceiverId?: string): Change<string | number> {
  const sent = () => {
    const owner = neededAccountId()
    return { dDealerId: owner, dUserId: owner, ...fields(), dReceiverTown: '' }
  }
  if (dOrderReceiverId)
    return {
      record: setsOnly(`points address ${dOrderReceiverId}`, fields()),
      send: () =>
        callAddresses<string>('updateDealerReceiverAddress', { ...sent(), dOrderReceiverId, deleteStatus: '1' }),
    }
  return {
    record: addedRow({
      name: `new points address of ${pointsAccountId()}`,
      // The list, or the order that had no address yet.
      listedOn: 'below',
      entered: fields(),
      readRows: () => readAddresses(neededAccountId()),
      idOf: row => row.dOrderReceiverId,
      isThisOne: row => isThisOne(row, fields()),
    }),
    send: () => callAddresses<string>('insertDealerReceiverAddress', { ...sent(), dIsDefault: 1 }),
  }
}
