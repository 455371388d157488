import { expect, test } from 'vitest'
import { demandsOf, issuerOf, type CardShop } from '@/home/warranty/shopRules'

const points = { user_type: 'ZDS', isJF: 1 }
const soldTo = (...ids: number[]) => ids.map(dealerId => ({ dealerId, dealerName: `店${dealerId}` }))

test.each<[string, CardShop | undefined, object, RegExp[]]>([
  ['no answer', undefined, { dealerId: '', workerId: '', origin: '0' }, []],
  ['a dealer', { dType: 'd', dId: 7 }, { dealerId: 7, workerId: '', origin: '2' }, []],
  ['a wholesaler', { dType: 'wh', dId: 7, userDto: null }, { dealerId: 7, origin: '0' }, []],
  ['a worker', { dType: 'w', dId: 7 }, { dealerId: '', workerId: 7, origin: '0' }, []],
  ['an abnormal state', { dType: 'd', dId: 7, dStatus: -1 }, { dealerId: 7 }, [/^服务商状态异常，请反馈！$/]],
  ['no points', { dType: 'd', dId: 7, userDto: { user_type: 'ZDS', isJF: '0' } }, { origin: '2' }, []],
  [
    'sold to it',
    { dType: 'd', dId: '7', userDto: points, orderDealer: soldTo(3, 7) },
    { dealerId: '7', origin: '1' },
    [],
  ],
  [
    'sold to another',
    { dType: 'd', dId: 7, userDto: points, orderDealer: soldTo(3, 4) },
    { dealerId: 7, origin: '0' },
    [/^该电池码是由服务商销售给“店3”，/],
  ],
  [
    'sold to nobody',
    { dType: 'd', dId: 7, userDto: points, orderDealer: [], dealer: { dId: 9 } },
    { dealerId: 9, origin: '' },
    [/^该电池码暂未销售给终端商，/],
  ],
])('a card is issued in the name of the right shop: %s', (_, shop, issuer, notices) => {
  const found = issuerOf(shop)
  expect(found.issuer).toMatchObject(issuer)
  expect(found.notices).toEqual(notices.map(text => expect.stringMatching(text)))
})

test('the form asks for what the battery and the shop need', () => {
  const parking = { fgk_gs_brand: 'Karsto', fgk_gs_series: '驻车空调', fgk_gs_type: 'R318' }
  expect(demandsOf(parking, { isShDg: '1' })).toMatchObject({ kilometres: true, campaign: true, plate: false })
  expect(demandsOf(parking, {})).toMatchObject({ kilometres: true, campaign: false })
  expect(demandsOf({ ...parking, fgk_gs_series: 'V6' }, { isShDg: 1 })).toMatchObject({
    kilometres: false,
    campaign: false,
  })
  const byPlate = ['', '普通乘用车', '房车', '应急电源'].map(usage => demandsOf({}, { showCPH: '1' }, usage).plate)
  expect(byPlate).toEqual([true, true, false, false])
})
