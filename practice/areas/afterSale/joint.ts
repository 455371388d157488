/*
 * Plays the service for joint guarantee orders: a car owner reports batteries, and the shop or
 * provider in charge lists the orders, saves test results and closes the test. An order starts at
 * status 1, moves to 2 when results are saved and to 5 when the test is closed, after which it
 * can't be changed. `world.jointOrders` holds the orders by `jointNo`, with new reports in front.
 */
import type { JointBattery, JointOrder, JointType } from '@/cloud/jointGuarantee/records'
import { addJointSamples, jointId, newJointNo, sampleJoint, servedBy } from '../../afterSale/joint'
import { areaRows } from '../../areaData'
import { listField } from '../../oldBatteries/fields'
import { cutPage, noBody, okBody, type Area, type Handler, type Link, type World } from '../../practice'
import { isFound, type Fields } from '../../sales/answer'
import { userByAccount } from '../../users'

const list: Handler = ({ fields }, { jointOrders }) => {
  // The first tab holds what is not closed yet, so '1' asks for new and saved orders; another
  // value asks for just that status.
  const states = fields.jointStatus === '1' ? ['1', '2'] : [fields.jointStatus]
  // Request fields are text, while ids, status and phone number may be numbers in the record, so
  // they are compared as text.
  const rows = [...jointOrders.values()].filter(
    order =>
      String(order.zdsOrFwsId) === fields.userId &&
      states.includes(String(order.jointStatus)) &&
      isFound(fields.keyName, [order.carOwnerName, String(order.carOwnerMobile), order.jointNo]),
  )
  return okBody({ list: cutPage(rows, fields), total: rows.length })
}

const info: Handler = ({ fields }, { jointOrders }) => {
  const order = jointOrders.get(fields.jointNo)
  return order ? okBody(order) : noBody('联保单不存在')
}

/** Saves what was found out about the batteries, or closes the test with it. */
const takeTest =
  (jointStatus: number): Handler =>
  ({ fields }, { jointOrders }) => {
    // The test names the order by `jointId`, but the map is keyed by `jointNo`, hence the search.
    const order = [...jointOrders.values()].find(({ jointId }) => String(jointId) === fields.jointId)
    const tested = listField<JointBattery>(fields.jointPolicyOrderGoodsJson)
    if (!order || !tested) return noBody('联保单不存在')
    if (String(order.zdsOrFwsId) !== fields.zdsOrFwsId) return noBody('该联保单不属于当前账号')
    // Statuses 1 and 2 pass, so results can be saved repeatedly before the test is closed.
    if (order.jointStatus === 5) return noBody('该联保单已检测，不能修改')
    Object.assign(order, {
      jointStatus,
      jointType: fields.jointType,
      goodsList:
        order.goodsList &&
        order.goodsList.map(goods => {
          // Results are matched by `jointGoodsId`, and rows that fit no battery of the order are
          // dropped. Later spreads win: the new barcode is emptied first, so one saved earlier
          // disappears unless it is sent again, and `isChange` ends as a number, '1' as 1.
          const found = tested.find(({ jointGoodsId }) => jointGoodsId === goods.jointGoodsId)
          return { ...goods, newGoodsBarcode: '', ...found, isChange: Number(found?.isChange) }
        }),
    })
    return okBody()
  }

/** The provider serves one city. */
function isServed(areaId: string) {
  // The parent of the given area must be the city, so a district of it passes and the city's own
  // id does not. For an unknown area no parent is found and the answer is false.
  const district = areaRows.find(({ id }) => String(id) === areaId)
  return areaRows.find(({ id }) => id === district?.pid)?.name === '武汉市'
}

/**
 * Needs no account: the order is given to the sample provider, whose account must exist in the
 * world. An unreadable or missing battery list counts as empty and is refused.
 */
function report(fields: Fields, world: World) {
  const goodsList = listField<JointBattery>(fields.jointPolicyOrderGoodsJson) ?? []
  if (!fields.carOwnerName || !fields.carOwnerAddress || !goodsList.length) return noBody('提报信息不完整')
  if (!isServed(fields.carOwnerAreaId)) return noBody('该区域无法匹配到可服务的商家')
  const order: JointOrder = {
    ...servedBy(userByAccount(world, 'provider')!),
    jointId: jointId(world),
    jointNo: newJointNo(world),
    jointStatus: 1,
    jointType: fields.jointType as JointType,
    carOwnerName: fields.carOwnerName,
    carOwnerMobile: fields.carOwnerMobile,
    carOwnerAddress: fields.carOwnerAddress,
    goodsList: goodsList.map(goods => ({ ...goods, jointGoodsId: jointId(world), isZbk: 0, isZbkExpire: 0 })),
  }
  // `set` would put the new order last. Building the map anew puts it first, and so at the top of
  // the list.
  world.jointOrders = new Map([[order.jointNo!, order], ...world.jointOrders])
  return okBody()
}

const pages = '/cloud/pages/joint-guarantee'
const link = (text: string, page: string, as = 'provider'): Link => ({ text, as, page: `${pages}/${page}` })
const { open, saved, tested } = sampleJoint

export default {
  title: '全国联保',
  after: ['sales/records', 'afterSale/orders'],
  start: addJointSamples,
  nested: ['sfa jointPolicy/'],
  endpoints: {
    'sfa jointPolicy/getJointPolicyOrderList': list,
    'sfa jointPolicy/getJointPolicyOrderInfo': info,
    // The service's path ends in a blank, which not every client sends.
    'sfa jointPolicy/saveJointPolicyOrder%20': takeTest(2),
    'sfa jointPolicy/saveJointPolicyOrder': takeTest(2),
    'sfa jointPolicy/checkJointPolicyOrder': takeTest(5),
    'sfa jointPolicy/submitJointPolicyOrder': ({ fields }, world) => report(fields, world),
  },
  links: [
    { text: '全国联保提报（车主，无需登录）', href: `/#${pages}/createOrder?s=practice-open-id` },
    link('联保单检测', 'list'),
    link('联保单检测（终端商）', 'list', 'shop'),
    link('联保检测：待检测', `detection?jointNo=${open}`),
    link('联保检测：已保存', `detection?jointNo=${saved}`),
    link('联保单详情', `orderDetail?jointNo=${tested}&type=list`),
    link('联保单详情（来自消息）', `orderDetail?jointNo=${tested}`),
  ],
} satisfies Area
