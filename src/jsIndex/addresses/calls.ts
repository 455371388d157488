import type { Change } from '@/common/records/action'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { sameCode } from '@/common/values/codes'
import { rowsOf } from '@/common/requests/reply'
import { neededAccountId, pointsAccountId } from '../account/account'
import type { ReceiverAddress } from './records'

export const callAddresses = <Data = unknown>(optCode: string, fields: Fields) =>
  callOrderServer<Data>('dealer.order.service', optCode, fields)

/** All of an owner's addresses, or with `more` the one that it names. */
export const readAddresses = async (dDealerId: string, more?: { dUserId: string; dOrderReceiverId: string }) =>
  rowsOf(await callAddresses<ReceiverAddress[]>('queryDealerReceiverAddress', { dDealerId, ...more }))

/** One of the user's own. */
export async function readAddress(dOrderReceiverId: string) {
  const owner = pointsAccountId()
  return owner ? (await readAddresses(owner, { dUserId: owner, dOrderReceiverId })).at(0) : undefined
}

const isIt = (dOrderReceiverId: string) => (row: ReceiverAddress) => sameCode(row.dOrderReceiverId, dOrderReceiverId)

export const makeDefault = ({ dOrderReceiverId, dIsDefault }: ReceiverAddress): Change => ({
  key: ['default address', dOrderReceiverId],
  send: () => callAddresses('updateDealerReceiverAddress', { dOrderReceiverId, dIsDefault: '2', deleteStatus: '1' }),
  isDone: async () => sameCode((await readAddresses(pointsAccountId())).find(isIt(dOrderReceiverId))?.dIsDefault, 2),
  heldBefore: sameCode(dIsDefault, 2),
})

export const deleteAddress = ({ dOrderReceiverId }: ReceiverAddress): Change => ({
  key: ['delete address', dOrderReceiverId],
  send: () => callAddresses('updateDealerReceiverAddress', { dOrderReceiverId, deleteStatus: '-1' }),
  isDone: async () => !(await readAddresses(pointsAccountId())).some(isIt(dOrderReceiverId)),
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

/** The user's address that reads like this one. */
export async function findAddress(fields: AddressFields) {
  const { dReceiverName, dReceiverMobile, dReceiverAddress, areaId } = fields
  const wanted = [dReceiverName, dReceiverMobile, dReceiverAddress, areaId].join('\n')
  return (await readAddresses(pointsAccountId())).find(
    row => [row.dReceiverName, row.dReceiverMobile, row.dReceiverAddress, row.dExt1].join('\n') === wanted,
  )
}

/** Adds an address, whose id is the answer, or changes the one that `dOrderReceiverId` names. */
export function saveAddress(fields: AddressFields, dOrderReceiverId?: string): Change<string | number> {
  return {
    key: ['save address', pointsAccountId(), dOrderReceiverId, fields],
    send() {
      const owner = neededAccountId()
      const sent = { dDealerId: owner, dUserId: owner, ...fields, dReceiverTown: '' }
      return dOrderReceiverId
        ? callAddresses('updateDealerReceiverAddress', { ...sent, dOrderReceiverId, deleteStatus: '1' })
        : callAddresses('insertDealerReceiverAddress', { ...sent, dIsDefault: 1 })
    },
    async isDone() {
      const found = await findAddress(fields)
      return Boolean(found) && (!dOrderReceiverId || sameCode(found!.dOrderReceiverId, dOrderReceiverId))
    },
  }
}
