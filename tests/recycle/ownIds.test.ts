import { afterEach, expect, test, vi } from 'vitest'
import type { Change } from '@/common/records/action'
import { http } from '@/platform/http'
import { changeMobile } from '@/recycle/centre/credentials/calls'
import { deleteDriver, saveDriver } from '@/recycle/centre/drivers/calls'
import { driverForm } from '@/recycle/centre/drivers/form'
import { saveChannel } from '@/recycle/channels/calls'
import { entriesOf } from '@/recycle/channels/channels'
import { takeIntoStock, type IntakeRequest } from '@/recycle/intake/calls'
import { assignProvider } from '@/recycle/manager/calls'
import { changeLinks } from '@/recycle/outlets/calls'
import { saveOwnPrices } from '@/recycle/prices/calls'
import { placeOrder, saveTerminal } from '@/recycle/recyclerForm/calls'
import { terminalList } from '@/recycle/recyclerForm/routes'
import { entriesOf as terminalEntries } from '@/recycle/recyclerForm/terminals'
import { cancelOrder, passOrder, refuseOrder } from '@/recycle/recyclerOrders/calls'
import { managerType, supplierType } from '@/recycle/reports/actor'
import * as factory from '@/recycle/reports/factory/calls'
import { fileReportOrder } from '@/recycle/reports/form/calls'
import { addSupplier, deleteSupplier } from '@/recycle/reports/suppliers/calls'
import { emptySupplier, newSupplier } from '@/recycle/reports/suppliers/newSupplier'
import { saveFactoryPrice } from '@/recycle/tabs/calls'
import { saveTransfer } from '@/recycle/transferForm/calls'
import { moveTransfer } from '@/recycle/transfers/calls'

const { send } = http
afterEach(() => void (http.send = send))

const pay = {
  radioChkValue: '2',
  factoryId: '',
  factoryName: '',
  orderMoney: 1,
  otherPrice: 0,
  selfPayMoney: 1,
} as const
const tonnes = { bbReportDate: '', bbQcWeight: '', bbFqcWeight: '', bbFqcWeight1: '', bbReportStatus: '1' }
const order = {
  bbFactoryId: '',
  bbReportId: 1,
  bbExpectDate: '',
  bbType: 1,
  bbManagerId: 1,
  bbManagerName: '',
  buyerVlmUserId: '',
  buyerUserName: '',
  expectBbWeight: '1',
  bbAttachmentImgId: '',
  remark: '',
} as const
const transfer = { recordId: '1', carNo: '', receiver: '', toExceptDate: '', toZyNo: '', toGoodsList: [] }

test.each<[area: string, missing: string, changes: Pick<Change, 'send'>[]]>([
  [
    'accounts and stock',
    '没有回收账号',
    [
      saveDriver(driverForm(), {}),
      deleteDriver({ carId: '1', carUserId: '1' }),
      changeMobile('13800138000', '1234'),
      saveChannel(entriesOf()),
      changeLinks('unlink', ['1']),
      takeIntoStock(() => ({}) as IntakeRequest),
      assignProvider('1', '2'),
      saveOwnPrices('1', () => []),
      saveFactoryPrice('1'),
      saveTransfer(transfer),
      moveTransfer('1', 'void'),
    ],
  ],
  [
    'authorised recyclers',
    '没有回收账号',
    [
      saveTerminal({}, terminalEntries(), terminalList),
      placeOrder({ dgId: 1 }, [], pay),
      cancelOrder({ brOrderId: '1' }, ''),
      refuseOrder({ brOrderId: '1' }, ''),
      passOrder({ brOrderId: '1' }, '', ''),
    ],
  ],
  [
    'reports',
    '没有回收账号',
    [
      fileReportOrder(supplierType, {}, {}),
      fileReportOrder(managerType, {}, { supplierId: 1 }),
      addSupplier(() => newSupplier(emptySupplier())),
      deleteSupplier(1),
    ],
  ],
  [
    "a factory's reports",
    '没有工厂账号',
    [
      factory.releaseTonnes({ ...tonnes, userId: '' }),
      factory.publishPrices({ factoryId: 1, userId: '' }, [], []),
      factory.openNegotiatedOrder({ ...order, userId: '' }, () => []),
      factory.openNegotiatedOrder({ ...order, userId: 1 }, () => []),
    ],
  ],
])('%s: without an own id nothing goes out, and the user reads "%s"', async (_, missing, changes) => {
  http.send = vi.fn<typeof send>()
  for (const change of changes) await expect((async () => change.send())()).rejects.toThrow(missing)
  expect(http.send).not.toHaveBeenCalled()
})
