/*
 * Gives the oil representative sample links to visit forms for dealers and shops, and completes
 * the two sample customers they use. The form address comes from visitKinds, so each kind opens
 * its own page.
 */
import { visitKinds, type VisitKind } from '@/customerVisit/visits/records'
import type { Area, World } from '../../practice'
import { customerOf, sampleOutsiders, visited } from '../../visits/records'

/** The form for a customer, as the pickers open it. */
function oilVisit(world: World, userType: VisitKind, userId: string, label = 1) {
  // The customer travels as encoded JSON, so that its text cannot break up the query.
  const info = encodeURIComponent(JSON.stringify(customerOf(world, userId)))
  return `${visitKinds[userType].form}?userType=${userType}&label=${label}&info=${info}`
}

const superior = { oilUpDealer: '武汉润达油品有限公司', oilUpDealerMobile: '13900000610' }

export default {
  title: '拜访与考勤',
  after: ['visits/visits'],
  // Only null or undefined fields are filled, so a superior dealer already on record stays.
  start({ users }) {
    for (const id of [visited.near, visited.far]) {
      const record = users.get(id)?.record
      if (record) record.oilUpDealer ??= superior.oilUpDealer
      if (record) record.oilUpDealerMobile ??= superior.oilUpDealerMobile
    }
  },
  // The outside customer is passed with label 2; the others use the default 1.
  links: world => [
    { text: '机油经销商拜访', as: 'oilrep', page: oilVisit(world, 3, visited.near) },
    { text: '机油经销商拜访（超出签到范围）', as: 'oilrep', page: oilVisit(world, 3, visited.far) },
    { text: '机油经销商拜访（拜访中）', as: 'oilrep', page: oilVisit(world, 3, visited.dealer) },
    { text: '机油终端拜访', as: 'oilrep', page: oilVisit(world, 4, visited.near) },
    { text: '机油终端拜访（拜访中）', as: 'oilrep', page: oilVisit(world, 4, visited.far) },
    { text: '机油终端拜访（外部客户）', as: 'oilrep', page: oilVisit(world, 4, sampleOutsiders.near, 2) },
  ],
} satisfies Area
