/*
 * Runs the coin purse and the coin lottery of the practice world. A draw uses a free turn if the
 * player has one, or else a coin, then wins or loses by a count kept for each points account, and
 * a win books a prize order. Purses go by the player's user id but draw counts by the worker id of
 * the call, so the two maps have different keys. The balance query, the lottery page and the draw
 * share one purse.
 */
import { addPrizeOrder, playerOf } from '../../points/prizes'
import { shopGoods } from '../../points/goods'
import { done, ok, PracticeFile, refused, type Area, type Handler, type World } from '../../practice'

declare module '../../practice' {
  interface World {
    /** What each user earned and spent of the maker's coins. */
    coins: Map<string, { earned: number; spent: number }>
    /** How often each points account has drawn for coins. */
    coinDraws: Map<string, number>
  }
}

const cost = 1
const prizes = [
  { prizeLvl: '一等奖', prizeText: '100元加油卡' },
  { prizeLvl: '二等奖', prizeText: '10个Karsto币' },
]

/** Every account begins with the same. */
function purseOf({ coins }: World, userId: string) {
  // The starting purse is stored at first sight, even by a mere query. The stored object itself is
  // returned, so draw can raise spent in place. A new user has 12 - 2 = 10 coins.
  const purse = coins.get(userId) ?? { earned: 12, spent: 2 }
  coins.set(userId, purse)
  return purse
}

function coinsOf(world: World, userId: string) {
  const { earned, spent } = purseOf(world, userId)
  return { ky: earned - spent, jl: earned, yy: spent }
}

const info: Handler = ({ call }, world) => {
  const player = playerOf(world, String(call!.workerId))
  return done({
    prizeList: prizes,
    intgralVal: player ? String(coinsOf(world, player.userId).ky) : '',
    drawCust: String(cost),
    drawList: ['王', '王五', '欧阳小明'].map(contactName => ({ contactName, prizeText: prizes[0].prizeText })),
  })
}

/** The first draw wins, the next does not, and so on. */
const draw: Handler = ({ call }, world) => {
  const workerId = String(call!.workerId)
  const player = playerOf(world, workerId)
  if (!player) return refused('用户不存在')
  // A free turn goes first and leaves the purse alone. Otherwise the coin is charged before the
  // result is known, so a losing draw costs one too. A refusal for lack of coins comes before the
  // draw is counted.
  if (Number(player.userFreeCj) > 0) player.userFreeCj = Number(player.userFreeCj) - 1
  else if (coinsOf(world, player.userId).ky < cost) return refused('Karsto币不足')
  else purseOf(world, player.userId).spent += cost
  const drawn = world.coinDraws.get(workerId) ?? 0
  world.coinDraws.set(workerId, drawn + 1)
  // The count is the one before this draw: 0 wins, 1 loses, 2 wins.
  if (drawn % 2) return refused('未中奖')
  // The spread makes a copy, so the prize name does not change the shop's own goods entry.
  const goods = { ...shopGoods[0], goodsName: prizes[0].prizeText }
  return done({ ...prizes[0], prizePic: '/card.svg', intRuleId: '1', orderId: addPrizeOrder(world, workerId, goods) })
}

const fuelCard = () =>
  new PracticeFile(
    '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300"><rect x="20" y="65" width="260" height="170" rx="18" fill="#c8221f"/>' +
      '<path d="M20 190h260v27a18 18 0 0 1-18 18H38a18 18 0 0 1-18-18z" fill="#ffd35c"/>' +
      '<text x="150" y="150" font-size="52" font-weight="bold" fill="#fff" text-anchor="middle" font-family="sans-serif">100元</text></svg>',
    'image/svg+xml',
  )

export default {
  title: 'Karsto币',
  after: ['points'],
  start(world) {
    world.coins ??= new Map()
    world.coinDraws ??= new Map()
  },
  endpoints: {
    'battery userService/queryKrb': ({ fields: { userId } }, world) => ok(coinsOf(world, userId)),
    'order dealer.frame.dealer/queryDrawActing1': info,
    'order dealer.frame.dealer/doDrawForPartner1': draw,
    'battery view/images/activity/ZAV/lottery/card.svg': fuelCard,
  },
  links: [
    { text: '乘用车电池Karsto币奖励', as: 'shop', page: '/activity/ZAV/krb' },
    { text: 'Karsto币抽奖', as: 'shop', page: '/activity/ZAV/lottery' },
  ],
} satisfies Area
