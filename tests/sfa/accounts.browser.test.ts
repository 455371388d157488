import { expect, test } from 'vitest'
import { globalData } from '@/app/globalData'
import { startPractice } from '../../practice'
import { dealers } from '../../practice/sales/dealers'
import { sampleOrders } from '../../practice/sales/samples'
import { userByAccount } from '../../practice/users'
import { openApp, says, tap } from '../app'

interface Case {
  name: string
  as: string
  address: string
  handOver?: Record<string, unknown>
  /** The buttons that lead to the change. */
  taps: string[]
  endpoint: string
}

const address = { deliverId: '3002011', dealerContactName: '李师傅', dealerContactMobile: '13900000777' }
const place = {
  dealerAddress: '仓库',
  dealerAreaId: '420102',
  provName: '湖北省',
  cityName: '武汉市',
  areaName: '江岸区',
}

const cases: Case[] = [
  {
    name: 'takes an order',
    as: 'provider',
    address: `orderTrack/orderDetail?orderId=${sampleOrders.toTake}&type=ps`,
    taps: ['确认接单'],
    endpoint: 'order/robOrder',
  },
  {
    name: 'orders for a shop that the address names',
    as: 'provider',
    address: `placeOrder/orderDetail?type=2&id=7101&dealerId=${dealers.severalShop}`,
    taps: ['提交订单'],
    endpoint: 'order/submitOrders',
  },
  {
    name: 'saves an address',
    as: 'provider',
    address: 'customerList/editAdd?bianji=true&mycenter=true',
    handOver: { addSfaDealerDeliver: { ...address, ...place } },
    taps: ['保存'],
    endpoint: 'sfaDealer/addSfaDealerDeliver',
  },
  {
    name: 'deletes an address',
    as: 'provider',
    address: 'customerList/editAdd?bianji=true&mycenter=true',
    handOver: { addSfaDealerDeliver: { ...address, ...place } },
    taps: ['删除', '确定'],
    endpoint: 'sfaDealer/delectSfaDealerDeliver',
  },
  {
    name: 'takes batteries into stock',
    as: 'shop',
    address: 'uniqueCode/uniqueCode-list',
    handOver: { batteryCodeList: [{ barCode: 'KS-AGM60-L2-9001', type: 0 }] },
    taps: ['确认入库(1只)'],
    endpoint: 'goodsStorage/saveGoodsStorageInfo',
  },
  {
    name: 'links a supplier to a customer',
    as: 'fieldrep',
    address: `customerList/supplierList?gldealerId=${dealers.prospect}`,
    taps: ['确定'],
    endpoint: 'sfaDealer/queryRelevanceSupplier',
  },
]

test.each(cases)('without a sales account nobody $name', async ({ as, address, handOver, taps, endpoint }) => {
  const practice = startPractice()
  delete userByAccount(practice.world, as)!.accounts.sfa
  await openApp(`/sfa/pages/${address}`, as, practice, handOver)
  for (const name of taps) await tap(name)
  await says('没有采购账号')
  expect(practice.sent(`sfa ${endpoint}`)).toEqual([])
})

test('nobody without a number of its own marks the messages of all as read', async () => {
  const practice = await openApp('/sfa/pages/note/index', 'provider')
  await says('共有18未读')
  globalData.masterRecord = { ...globalData.masterRecord!, userRecordNo: '' }
  await tap('清除未读')
  await tap('确定')
  await says('没有用户档案')
  expect(practice.sent('sfa vlmMessage/batchUpdateMessageReadFlag')).toEqual([])
})
