/*
 * Builds sample links to the forms and detail pages for shop and customer visits. Each link takes
 * its customer, and an ongoing or finished visit if an account is given, from queryOf and adds the
 * visit type for the page. They are built from the world as it stands, so the visits they refer to
 * must be stored beforehand.
 */
import { withQuery } from '@/app/registry'
import type { Area, World } from '../../practice'
import { userByAccount } from '../../users'
import { customerOf, sampleOutsiders, visited } from '../../visits/records'

const pages = '/customerVisit/pages/FWS'

/** What the lists hand to a visit page: the customer, and the visit where there is one. */
function queryOf(world: World, userId: string, account?: string, visitStatus = 1) {
  // Without an account visitorId stays undefined, and the strict comparison below then matches no
  // visit that names a visitor. Such a link opens a new visit.
  const visitorId = account && userByAccount(world, account)?.record.userId
  const visit = world.fieldVisits.find(
    each => each.visitorId === visitorId && each.visitedUserId === userId && each.visitStatus === visitStatus,
  )
  // Spreading undefined adds nothing, so without a visit `info` holds the customer alone.
  const stored = visit && { visitNo: visit.visitNo, visitType: visit.visitType, visitStatus, visitorId }
  const info = JSON.stringify({ ...customerOf(world, userId), ...stored })
  // Outsiders get label 2, all other customers label 1.
  return { info, label: world.outsiders.has(userId) ? 2 : 1 }
}

export default {
  title: '拜访与考勤',
  after: ['visits/visits'],
  // Links that pass an account use status 1 for a visit in progress, the default, and pass 2 for
  // the detail pages.
  links: world => [
    {
      text: '新增终端拜访',
      as: 'provider',
      page: withQuery(`${pages}/addVisited`, { ...queryOf(world, visited.near), visitType: 1 }),
    },
    {
      text: '终端拜访（超出签到范围）',
      as: 'provider',
      page: withQuery(`${pages}/addVisited`, { ...queryOf(world, visited.far), visitType: 1 }),
    },
    {
      text: '终端拜访（外部客户，没有位置）',
      as: 'provider',
      page: withQuery(`${pages}/addVisited`, { ...queryOf(world, sampleOutsiders.unplaced), visitType: 1 }),
    },
    {
      text: '终端拜访（拜访中）',
      as: 'employee',
      page: withQuery(`${pages}/addVisited`, { ...queryOf(world, visited.near, 'employee'), visitType: 1 }),
    },
    {
      text: '终端拜访详情',
      as: 'provider',
      page: withQuery(`${pages}/zDetail`, { ...queryOf(world, visited.far, 'provider', 2), visitType: 1 }),
    },
    {
      text: '新增客户拜访',
      as: 'rep',
      page: withQuery(`${pages}/addVisited`, { ...queryOf(world, visited.near), visitType: 2 }),
    },
    {
      text: '客户拜访（外部经销商）',
      as: 'manager',
      page: withQuery(`${pages}/addVisited`, { ...queryOf(world, sampleOutsiders.dealer), visitType: 2 }),
    },
    {
      text: '客户拜访（拜访中）',
      as: 'manager',
      page: withQuery(`${pages}/addVisited`, { ...queryOf(world, visited.dealer, 'manager'), visitType: 2 }),
    },
    {
      text: '客户拜访详情',
      as: 'manager',
      page: withQuery(`${pages}/zDetail`, { ...queryOf(world, '100216', 'manager', 2), visitType: 2 }),
    },
  ],
} satisfies Area
