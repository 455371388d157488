/*
 * Answers who has how much credit with whom in the old battery trade. Both endpoints filter the
 * same `world.creditLines`, which `start` fills once. The accounts area has to come first, since
 * the grantors of the lines are looked up among its units.
 */
import { addSampleCredit, creditRow, usableCredit } from '../../oldBatteries/credit'
import { unitOf } from '../../oldBatteries/units'
import { ok, type Area, type Handler } from '../../practice'

const factoryLines: Handler = ({ fields }, world) =>
  ok(
    world.creditLines.flatMap(line => {
      // The grantor may have no unit. Then `factory` is undefined, its platform can't equal
      // 'HSGC', and the line is skipped like that of a grantor who is no factory.
      const factory = unitOf(world, line.grantorId)
      if (line.holderId !== fields.creditUserId || factory?.platform !== 'HSGC') return []
      return {
        recycleFactoryId: factory.id,
        recycleFactoryName: factory.name,
        availableQuota: usableCredit(line).toNumber(),
        reservedExt4: line.mode,
      }
    }),
  )

/** An empty id stands for everybody. */
const linesBetween: Handler = ({ fields: { creditUserId, recycleFactoryId } }, world) =>
  ok(
    world.creditLines
      .filter(line => !creditUserId || line.holderId === creditUserId)
      .filter(line => !recycleFactoryId || line.grantorId === recycleFactoryId)
      .map(line => creditRow(world, line)),
  )

export default {
  title: '旧电订单',
  after: ['oldBatteries/accounts'],
  start(world) {
    // Lines that are already there stay, so the samples are not added twice and used credit is not
    // reset.
    if (world.creditLines) return
    world.creditLines = []
    addSampleCredit(world)
  },
  endpoints: {
    'battery baseWeb/queryUserCreditLineList': factoryLines,
    'battery userCreditLine/queryEDlist': linesBetween,
  },
} satisfies Area
