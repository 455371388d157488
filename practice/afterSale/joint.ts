/*
 * Seeds the practice world with national joint warranties and hands out their ids and numbers.
 * addJointSamples sets up the map and the counter before it builds anything, because batteries and
 * orders both draw ids from jointId. The users must exist by then, as servedBy copies the tester's
 * details from a user's record.
 */
import type { JointBattery, JointOrder } from '@/cloud/jointGuarantee/records'
import { timeText, type World } from '../practice'
import { goodsOf, skus } from '../sales/goods'
import { userByAccount, type PracticeUser } from '../users'
import { partCode } from './orders'

declare module '../practice' {
  interface World {
    /** National joint warranties by their number, the newest first. */
    jointOrders: Map<string, JointOrder>
    /**
     * The last id given out. Batteries, orders and the digits of new order numbers share it.
     */
    lastJointId: number
  }
}

export const sampleJoint = {
  open: 'LB26112500001',
  saved: 'LB26112300002',
  tested: 'LB26111800003',
  ofShop: 'LB26112400004',
}

/**
 * Counts up before it returns, so the first id after 980000 is 980001.
 */
export const jointId = (world: World) => String(++world.lastJointId)

/** Who tests the batteries of an order. */
export const servedBy = ({ record }: PracticeUser): JointOrder => ({
  zdsOrFwsId: record.userId,
  zdsOrFwsName: record.userRecordName,
  zdsOrFwsContactMobile: record.userContactPhone,
  zdsOrFwsAddress: record.userAddress,
})

/** Orders that wait for their test, are half tested, and are done. */
export function addJointSamples(world: World) {
  if (world.jointOrders) return
  world.jointOrders = new Map()
  world.lastJointId = 980000
  const provider = userByAccount(world, 'provider')!
  // The defaults describe an untested battery; more comes last and lays a test result or a
  // warranty state over them.
  const battery = (sku: string, number: number, more: JointBattery = {}): JointBattery => ({
    jointGoodsId: jointId(world),
    goodsBarcode: partCode(sku, number),
    goodsSku: sku,
    goodsBrand: goodsOf(sku).brand,
    goodsSeries: goodsOf(sku).series,
    goodsModel: goodsOf(sku).model,
    carOwnerCarLicense: '鄂A8K66挂',
    isZbk: 0,
    isZbkExpire: 0,
    ...more,
  })
  // The batteries are arguments and so get their ids before their order: the first order has
  // 980001 and 980002 for its batteries and 980003 for itself.
  const add = (
    jointNo: string,
    jointStatus: number,
    carOwnerName: string,
    goodsList: JointBattery[],
    server = provider,
  ) =>
    world.jointOrders.set(jointNo, {
      ...servedBy(server),
      jointId: jointId(world),
      jointNo,
      jointStatus,
      jointType: jointStatus === 1 ? '自行前往门店' : '上门救援',
      carOwnerName,
      carOwnerMobile: '13900000701',
      carOwnerAddress: '湖北省武汉市江汉区新华路特8号泛海国际物流园停车场B区',
      goodsList,
    })

  const { agm60, agm80, truck } = skus
  // A finished test that ended in an exchange. Batteries that were kept must reset isChange and
  // newGoodsBarcode, as the samples below do.
  const result: JointBattery = {
    goodsVoltage: '10.42',
    goodsConductance: '285',
    checkResult: '更换电池',
    isChange: 1,
    newGoodsBarcode: partCode(truck, 8101),
    goodAttachment: '9141,9142',
    remark: '电池单格短路，已为车主更换',
  }
  add(sampleJoint.open, 1, '李建国', [battery(truck, 8001), battery(truck, 8002, { isZbk: 1, isZbkExpire: 1 })])
  // Half tested: the first battery has its result, the second has none.
  add(sampleJoint.saved, 2, '欧阳志远', [
    battery(agm80, 8003, { ...result, newGoodsBarcode: '', isChange: 0 }),
    battery(agm60, 8004),
  ])
  add(sampleJoint.tested, 5, '王海燕', [
    battery(truck, 8005, result),
    battery(truck, 8006, { ...result, checkResult: '电池良好需充电', isChange: 0, newGoodsBarcode: '', remark: '' }),
  ])
  add(sampleJoint.ofShop, 1, '陈晓东', [battery(agm60, 8007)], userByAccount(world, 'shop'))
}

/** The number of a new order: "LB", its day, and five digits. */
export const newJointNo = (world: World) =>
  `LB${timeText().slice(2, 10).replaceAll('-', '')}${jointId(world).slice(-5)}`
