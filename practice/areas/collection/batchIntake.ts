/*
 * Takes old batteries into the stock of the caller's own unit by extending the endpoint that also
 * receives collection orders. A request without a purchaseType is an intake: its supplier is
 * looked up, its lines are checked, and each line then becomes a stock line. The reply carries the
 * totals and the time.
 */
import { sum } from '@/common/values/numbers'
import { types } from '../../oldBatteries/catalogue'
import { channelRow, sampleChannel } from '../../oldBatteries/channels'
import { isFigure, listField } from '../../oldBatteries/fields'
import { addStockLine } from '../../oldBatteries/stock'
import { callerOf, unitOf, type Unit } from '../../oldBatteries/units'
import { no, ok, timeText, type Area, type World } from '../../practice'

interface SentLine {
  goodsType: string
  payType: string
  goodsWeigth: string
  goodsPayPrice: string
}

/**
 * Narrows a parsed line to SentLine. The type must be in the catalogue, the pay type one of four,
 * and weight and price must both pass isFigure.
 */
const isSound = (line: Partial<SentLine>): line is SentLine =>
  Object.values<string | undefined>(types).includes(line.goodsType) &&
  ['ZL', 'AH', 'JB', 'ZS'].includes(line.payType ?? '') &&
  [line.goodsWeigth, line.goodsPayPrice].every(isFigure)

/** `saleRecordType` 1 names a unit of the platform, 2 a channel that the taker has filed. */
function supplierName(world: World, taker: Unit, { saleRecordType, saleRecordId }: Record<string, string>) {
  // A unit cannot supply itself, and a channel counts only for the unit that filed it. Both cases
  // give undefined, which takeIn answers like an unknown supplier.
  if (saleRecordType === '1') return saleRecordId === taker.id ? undefined : unitOf(world, saleRecordId)?.name
  const channel = world.channels.get(saleRecordId)
  return saleRecordType === '2' && channel?.dgDealerId === taker.id ? channel.dgName : undefined
}

function takeIn(world: World, taker: Unit, fields: Record<string, string>) {
  const goodsSaleRecordName = supplierName(world, taker, fields)
  if (!goodsSaleRecordName) return no('回收渠道不存在')
  const lines = listField<SentLine>(fields.goodsInfo) ?? []
  // The whole batch is checked before the first line is stored, so one bad line leaves the stock
  // untouched.
  if (!lines.length || !lines.every(isSound)) return no('旧电信息不完整')
  // A new stock line starts with its whole weight usable: an intake of 1.5 sets both weights to
  // 1.5.
  for (const { goodsType, goodsWeigth } of lines)
    addStockLine(world, {
      goodsRecordId: taker.id,
      goodsType,
      goodsCanuseWeight: Number(goodsWeigth),
      intakeWeight: Number(goodsWeigth),
      goodsSaleRecordName,
    })
  return ok({
    totalWeigth: sum(...lines.map(line => line.goodsWeigth)).toNumber(),
    totalPrice: sum(...lines.map(line => line.goodsPayPrice)).toNumber(),
    addTime: timeText(),
  })
}

const pages = '/recycle/pages/batchRecovery'

export default {
  title: '旧电回收',
  after: ['oldBatteries', 'collection/choosers', 'collection/forms'],
  extends: {
    // A collection order has a `purchaseType`; an intake has none.
    'battery outOrderAppController/recycleAddOutOrderBatch'(request, world, next) {
      // The test is for the field's presence, not its value, so an order with an empty
      // purchaseType still goes on to the next handler.
      if ('purchaseType' in request.fields) return next()
      const taker = callerOf(request, world)?.unit
      return taker ? takeIn(world, taker, request.fields) : no('单位不存在')
    },
  },
  links: [
    {
      text: '批量回收：录入旧电',
      as: 'centre',
      page: `${pages}/recycleBatch`,
      handOver: { addOutOrderBatch: channelRow(sampleChannel), picknew: true },
    },
    {
      text: '批量回收：入库成功',
      as: 'centre',
      page: `${pages}/submitSuccess?totalWeigth=1.5&totalPrice=12525&addTime=${encodeURIComponent('2026-03-18 10:24:06')}`,
    },
  ],
} satisfies Area
