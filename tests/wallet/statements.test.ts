import { settings } from '@/app/settings'
import { expect, test } from 'vitest'
import {
  deliveryBillSheet,
  monthBillSheet,
  offsetSheet,
  statementName,
  statementSheet,
} from '@/cloud/statements/sheets'

const offset = { ncDealerCode: 'D5&1', dedId: 31, dedTime: '2026年11月' }

test.each([
  [statementSheet('500132', { id: 12 }), 'tradeOrderDownload/tradeOrderHhdDz.htm?d={dId:500132,id:12}'],
  [
    offsetSheet({ ...offset, type: '1' }),
    'settlementAccountCheckDownload/downloadStrikeBanlance.htm?ncDealerCode=D5%261&dedId=31',
  ],
  [
    offsetSheet({ ...offset, type: 2 }),
    'settlementAccountCheckDownload/downloadStrikeBanlaceExamine.htm?ncDealerCode=D5%261&cycle=2026%E5%B9%B411%E6%9C%88',
  ],
  [
    deliveryBillSheet('500101', 31),
    'settleAccountDownload/downloadTerminalJSD.htm?d=%7B%22dealerId%22:%22500101%22,%22dedId%22:31%7D',
  ],
  [
    monthBillSheet('500132', '31&x=1'),
    'settleAccountDownload/downloadJSD.htm?d=%7B%22dealerId%22:%22500132%22,%22dedId%22:%2231%26x%3D1%22%7D',
  ],
])('a sheet stands at %s', (address, path) => expect(address).toBe(settings.orderBase + path))

test.each([
  ['十一月对账单', '十一月对账单.xls'],
  ['对账单2026.11', '对账单2026.11.xls'],
  ['对账单.xlsx', '对账单.xlsx'],
  [undefined, '财务对账单.xls'],
])('the statement "%s" is saved as "%s"', (import_name, name) => {
  expect(statementName({ id: 1, import_name })).toBe(name)
})
