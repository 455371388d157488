/*
 * Finds the partners a unit can trade old batteries with and stores the channels it files itself.
 * Buyers and sellers come from the platform's units, while channels live in world.channels under
 * their dgId. Both are brought to rows with the same four text fields, so one search serves the
 * two lists. Saving a channel adds a new one or replaces one that belongs to the same unit.
 */
import { channelRow, channelsOf, sampleChannel, type Channel } from '../../oldBatteries/channels'
import { listField, nextId } from '../../oldBatteries/fields'
import { buyersOf, partnerRow, sellersOf } from '../../oldBatteries/partners'
import { listFor, priceRows } from '../../oldBatteries/prices'
import { factoryKind } from '../../oldBatteries/transfers'
import { signedIn, unitOf, type Unit } from '../../oldBatteries/units'
import { no, ok, type Area, type Handler, type World } from '../../practice'

type Row = Pick<Channel, 'dgName' | 'dgContactName' | 'dgMobile' | 'dgAddress'>

/**
 * An empty or blank text keeps all rows, because every string includes the empty one. The text is
 * trimmed, the fields are not.
 */
const search = (rows: Row[], text = '') =>
  rows.filter(row => [row.dgName, row.dgContactName, row.dgMobile, row.dgAddress].some(it => it.includes(text.trim())))

/**
 * The price list is the one this buyer has for this seller, so the same buyer can show different
 * prices to different units.
 */
const buyerRow = (world: World, buyer: Unit, seller: Unit) => ({
  ...partnerRow(world, buyer),
  record_enterprise_properties: factoryKind(buyer),
  priceList: priceRows(listFor(world, buyer, seller)),
})

/** `type` 1 asks for those who buy from the user, 2 for those who sell to it. */
const orderPartners = signedIn(({ userId, type, recordInfo }, world) => {
  // The user may be in either of two maps; the account's company then decides whose partners are
  // listed.
  const account = world.users.get(userId)?.accounts.battery ?? world.recyclingUsers.get(userId)?.battery
  const own = unitOf(world, account?.userCompanyId)
  if (!own) return no('用户不存在')
  if (type !== '1' && type !== '2') return no('查询类型不正确')
  const rows =
    type === '1'
      ? buyersOf(world, own).map(buyer => buyerRow(world, buyer, own))
      : sellersOf(world, own).map(seller => partnerRow(world, seller))
  return ok(search(rows, recordInfo))
})

const suppliers = signedIn(({ supplierInfo, sysPlatformStrList = '', provinceRecordId }, world) => {
  const own = unitOf(world, provinceRecordId)
  if (!own) return no('单位不存在')
  // Without a platform list the split gives a single empty name, which matches no named platform,
  // and just the unit's channels remain.
  const units = sellersOf(world, own).filter(unit => sysPlatformStrList.split(',').includes(unit.platform))
  const rows = [...channelsOf(world, own.id).map(channelRow), ...units.map(unit => partnerRow(world, unit))]
  return ok(search(rows, supplierInfo))
})

const required = ['dgName', 'dgAreaId', 'dgContactName', 'dgMobile', 'dgAddress', 'dgBatteryUserId'] as const

const saveChannel: Handler = ({ fields }, world) => {
  // The field holds one object as JSON text. The brackets turn it into a list of one, the form
  // that listField reads.
  const sent = listField<Channel>(`[${fields.saleDealerBatterySupplier}]`)?.[0]
  if (fields.platform !== 'HSWD') return no('平台不正确')
  if (!sent || !required.every(name => sent[name]) || !['1', '2'].includes(sent.dgIsDept ?? ''))
    return no('回收单位信息不完整')
  if (!unitOf(world, sent.dgDealerId)) return no('单位不存在')
  // A change is accepted if the stored channel belongs to the unit named in the request. An
  // unknown dgId fails here too, as its owner is undefined.
  if (sent.dgId && world.channels.get(sent.dgId)?.dgDealerId !== sent.dgDealerId) return no('回收渠道不存在')
  const dgId = sent.dgId || nextId(world.channels.keys(), 980001)
  // The entry is replaced, not merged, so stored fields that the request leaves out are lost. dgId
  // comes last to overwrite the empty one a new channel may bring.
  world.channels.set(dgId, { ...(sent as Channel), dgId })
  return ok()
}

const pages = '/recycle/pages'
const form = 'addDealerBatterySupplier'

export default {
  title: '旧电回收',
  after: ['oldBatteries'],
  start(world) {
    // Stores a copy, so the map does not share its object with the imported sample.
    world.channels ??= new Map([[sampleChannel.dgId, { ...sampleChannel }]])
  },
  endpoints: {
    'battery BaseRecordInfoService/queryOrderRecordList': orderPartners,
    'battery BaseRecordInfoService/queryHswdSupplerList': suppliers,
    'sale couponService/addDealerBatterySupplier': saveChannel,
  },
  links(world) {
    // Relies on start having filled the map and on the sample's id still being in it.
    const channel = channelRow(world.channels.get(sampleChannel.dgId)!)
    return [
      { text: '收旧电：选择回收渠道', as: 'provider', page: `${pages}/batchDeliveryFWS/chooseRecyclers` },
      { text: '卖旧电：选择工厂或转运点', as: 'provider', page: `${pages}/JZZYDSale/chooseRecyclers` },
      { text: '卖旧电：网点选择收储中心', as: 'outlet', page: `${pages}/batchDelivery/chooseRecyclers` },
      { text: '批量回收：选择渠道', as: 'centre', page: `${pages}/batchRecovery/chooseRecyclers?supplierType=true` },
      { text: '新增回收渠道', as: 'centre', page: `${pages}/batchRecovery/${form}?supplierType=true` },
      {
        text: '修改回收渠道',
        as: 'centre',
        page: `${pages}/batchRecovery/${form}`,
        handOver: { chooseRecyclers: channel },
      },
      { text: '新增回收渠道：网点', as: 'outlet', page: `${pages}/batchDelivery/${form}?supplierType=true` },
      {
        text: '修改回收渠道：服务商',
        as: 'provider',
        page: `${pages}/batchDeliveryFWS/${form}`,
        handOver: { chooseRecyclers: { ...channel, record_id: channel.dgId, twonId: channel.dgAreaId } },
      },
    ]
  },
} satisfies Area
