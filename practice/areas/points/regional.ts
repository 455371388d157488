/*
 * Runs a campaign that gives expired points back once per user. A map in the world holds who takes
 * part and whether they have claimed; the query, the claim and the home banner all read it by user
 * id.
 */
import { no, ok, type Area, type World } from '../../practice'
import { book } from '../../points/purses'
import { idsOf, userByAccount } from '../../users'

interface ReturnedPoints {
  jf: number
  /**
   * 0 until the points are claimed, then 1.
   */
  is_lq: number
}

declare module '../../practice' {
  interface World {
    /** By user, the expired points that the regional campaign gives back. */
    returnedPoints: Map<string, ReturnedPoints>
  }
}

export default {
  title: '积分商城',
  after: ['points/mall', 'home'],
  start(world: World) {
    // An existing map is kept, so claims already made survive another start.
    world.returnedPoints ??= new Map([[userByAccount(world, 'provider')!.record.userId, { jf: 860, is_lq: 0 }]])
  },
  endpoints: {
    'battery userService/xjJfAct': ({ fields }, { returnedPoints }) => ok(returnedPoints.get(fields.userId) ?? ''),
    'battery userService/updateXjJfAct': ({ fields }, world) => {
      const points = world.returnedPoints.get(fields.userId)
      if (!points) return no('您不在活动范围内')
      if (points.is_lq) return no('您已领取过积分')
      // Marking the claim before booking makes a second request stop at the check above, so the
      // 860 points are booked once.
      points.is_lq = 1
      book(world, idsOf(fields.userId).points, '新疆活动：失效积分返还', points.jf)
      return ok()
    },
  },
  extends: {
    /** Only the region's users are told of the campaign. */
    'battery appUserService/queryUserBannerAndPopUp': async ({ fields, origin }, { returnedPoints }, next) => {
      const reply = await next<{ data?: { bannerList?: unknown[] } }>()
      // A user who has claimed stays in the map and still gets the banner. A reply without a
      // banner list is left unchanged.
      if (returnedPoints.has(fields.userId))
        reply.data?.bannerList?.push({
          name: '新疆活动',
          path: '/jsIndex/pages/home/integral-mfs',
          bannerUrl: `${origin}/pictures/points/regional.svg`,
        })
      return reply
    },
  },
  links: [
    { text: '新疆活动', as: 'provider', page: '/jsIndex/pages/home/integral-mfs' },
    { text: '活力商品列表', as: 'provider', page: '/jsIndex/pages/home/vitality-product-list' },
  ],
} satisfies Area
