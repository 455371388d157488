/*
 * Counts the warranty cards of shops and providers and enrols users for the cash campaign. Cards
 * come from issuedCards, while enrolment is a set of user ids in the world that start fills and
 * cyHNact extends. The three endpoints go through forUser, which refuses an unknown user before
 * the work begins.
 */
import { addCardSamples, issuedCards } from '../../cards/cards'
import { no, ok, timeText, type Area, type Handler, type World } from '../../practice'
import { idsOf, userByAccount } from '../../users'

declare module '../../practice' {
  interface World {
    /** Who has enrolled for the campaign that pays cash for warranty cards, by user id. */
    cashCampaign: Set<string>
  }
}

function countsOf(world: World, userId: string) {
  // Cards name their dealer by the points id, not the user id, so the id has to be translated
  // first.
  const own = issuedCards(world).filter(card => card.dealerId === idsOf(userId).points)
  // Today's cards are found by the date at the start of their time, so nowCount starts again at
  // midnight.
  return {
    nowCount: own.filter(card => card.time.startsWith(timeText().slice(0, 10))).length,
    allCount: own.length,
    isCYact: world.cashCampaign.has(userId) ? 1 : 0,
  }
}

const shopsOf = ({ users }: World, userId: string) =>
  [...users.values()].filter(({ record }) => record.userType === 'ZDS' && record.userPid === userId)

const forUser =
  (answer: (userId: string, world: World) => unknown): Handler =>
  ({ fields }, world) =>
    world.users.has(fields.userId) ? answer(fields.userId, world) : no('用户不存在')

const page = '/zbk/pages/activity/index'

export default {
  title: '质保卡',
  after: ['network'],
  start(world) {
    addCardSamples(world)
    const provider = userByAccount(world, 'provider')!.record.userId
    // Leaves out the account 'shop' and positions 0, 3, 6 and so on, so the samples hold both
    // enrolled and open shops, and 'shop' can still enrol.
    const enrolled = shopsOf(world, provider).filter(({ account }, at) => account !== 'shop' && at % 3)
    // An enrolment set already in the world is kept.
    world.cashCampaign ??= new Set([provider, ...enrolled.map(({ record }) => record.userId)])
  },
  endpoints: {
    'battery zbkController/queryZDSzbkData': forUser((userId, world) => ok(countsOf(world, userId))),
    'battery zbkController/queryFWSzbkData': forUser((userId, world) =>
      ok({
        fwsData: countsOf(world, userId),
        zdsData: shopsOf(world, userId).map(({ record }) => ({
          user_record_name: record.userRecordName,
          ...countsOf(world, record.userId),
        })),
      }),
    ),
    'battery appUserService/cyHNact': forUser((userId, { cashCampaign }) => {
      // The set would ignore a second entry silently; the check is there to tell the user.
      if (cashCampaign.has(userId)) return no('您已报名，请勿重复报名')
      cashCampaign.add(userId)
      return ok()
    }),
  },
  links: [
    { text: '质保卡送现金：终端商', as: 'shop', page },
    { text: '质保卡送现金：服务商', as: 'provider', page },
    { text: '质保卡生成方法', as: 'shop', page: '/home/pages/zbkhd' },
  ],
} satisfies Area
