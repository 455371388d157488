import { expect, test } from 'vitest'
import type { Change } from '@/common/records/action'
import { saveAddress, type AddressFields } from '@/jsIndex/addresses/calls'
import { drawForPoints } from '@/jsIndex/draws/calls'
import { submitExchange } from '@/jsIndex/exchange/calls'

const address = {} as AddressFields
const priced = { goods: [], delivery: 0, payable: '100', order: 100, cash: 0 }

test.each<[string, Change]>([
  ['new address', saveAddress(() => address)],
  ['edited address', saveAddress(() => address, '7701')],
  ['draw', drawForPoints(false)],
  ['exchange', submitExchange({ goodsId: '1', gsId: '2', goodsCount: '1' }, priced, '')],
])('without an account of the points shop no %s goes out', async (_, { before, send }) => {
  const make = async () => {
    await before?.()
    await send()
  }
  await expect(make).rejects.toThrow('没有积分账号')
})
