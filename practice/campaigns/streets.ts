/*
 * Holds the brand streets that providers look after and the shops to be signed up along them, and
 * turns both into the rows that the pages read. addStreetSamples fills world.streets and
 * world.streetTargets once, and needs the users to exist by then. The stored records keep user ids
 * and numeric codes; streetRow, candidateRow and targetRow look up names, contacts and distances
 * on each call, so a changed user shows at once. Whether a target is active can also depend on the
 * warranty cards issued so far.
 */
import {
  signingStates,
  streetMenus,
  streetStates,
  targetMenus,
  shopTypes,
  type BrandStreet,
  type TargetShop,
} from '@/campaigns/streets/records'
import { shopOfCard, issuedCards } from '../cards/cards'
import { daysAgo, type World } from '../practice'
import { areaFields } from '../samples'
import { userByAccount, type PracticeUser } from '../users'

/**
 * The optional parts fill up as a street moves on: in the samples the signature comes first, then
 * the salon, then the video.
 */
export interface PracticeStreet {
  id: string
  /** The provider. */
  userId: string
  name: string
  brand: string
  km: 3 | 5
  centre: string
  /**
   * One of streetStates; streetRow looks up its text in the status menu.
   */
  status: number
  assigned: string
  signed?: string
  salon?: { day: string; districtId: number; address: string }
  video?: string
}

export interface PracticeTarget {
  id: string
  streetId: string
  /** The shop. */
  userId: string
  type: number
  /**
   * One of signingStates, the shop's own progress, kept apart from the state of the street.
   */
  signing: number
  /** Counts as active before it has issued a card here. */
  active?: boolean
}

declare module '../practice' {
  interface World {
    streets: PracticeStreet[]
    streetTargets: PracticeTarget[]
  }
}

/** The streets by the state that they are in. */
export const sampleStreets = { toSign: '2101', salon: '2102', targets: '2103', video: '2104', done: '2105' }
/** The agreement that waits for the shop with all reminders. */
export const waitingTarget = '3101'

const filmId = '9401'

/**
 * Keeps the order in which the users were added. The samples cut slices out of this list, so a
 * different order of users gives the streets different shops.
 */
export const shopsOf = ({ users }: World, providerId: string) =>
  [...users.values()].filter(
    ({ record }) =>
      record.userType === 'ZDS' &&
      String(record.userPid) === providerId &&
      record.cityName === '武汉市' &&
      record.userAuditStatus === '2' &&
      record.userStatus === 1,
  )

/** One street waits for the provider's signature; those of the large provider stand in the later states. */
export function addStreetSamples(world: World) {
  // A second call leaves everything as it is, so changes made during practice survive.
  if (world.streets) return
  const [provider, other] = ['provider', 'largeProvider'].map(name => userByAccount(world, name)!.record.userId)
  const [shop, remindedShop] = ['shop', 'remindedShop'].map(name => userByAccount(world, name)!.record.userId)
  // The same object goes into three streets, so changing it in place would change the salon of all
  // three. Replace it on a street instead.
  const salon = { day: daysAgo(20).slice(0, 10), districtId: 420106, address: '中南路 99 号江城酒店三楼会议厅' }

  world.streets = [
    {
      id: sampleStreets.toSign,
      userId: provider,
      name: '常青路汽配一条街',
      brand: 'Karsto',
      km: 3,
      centre: '江汉区常青路与青年路交汇处',
      status: streetStates.toSign,
      assigned: daysAgo(2),
    },
    {
      id: sampleStreets.targets,
      userId: other,
      name: '中南路、武珞路与民主路沿线汽车后市场品牌示范一条街（武昌区段）',
      brand: 'Karsto',
      km: 5,
      centre: '武昌区中南路 99 号',
      status: streetStates.targets,
      assigned: daysAgo(60),
      signed: daysAgo(56),
      salon,
    },
    {
      id: sampleStreets.salon,
      userId: other,
      name: '友谊大道汽修一条街',
      brand: 'ZV',
      km: 5,
      centre: '青山区友谊大道 1026 号',
      status: streetStates.salon,
      assigned: daysAgo(12),
      signed: daysAgo(9),
    },
    {
      id: sampleStreets.video,
      userId: other,
      name: '雄楚大道汽配一条街',
      brand: 'Karsto',
      km: 3,
      centre: '洪山区雄楚大道 489 号',
      status: streetStates.video,
      assigned: daysAgo(90),
      signed: daysAgo(85),
      salon,
    },
    {
      id: sampleStreets.done,
      userId: other,
      name: '文化大道汽修一条街',
      brand: 'Orvel',
      km: 3,
      centre: '江夏区文化大道 55 号',
      status: streetStates.done,
      assigned: daysAgo(200),
      signed: daysAgo(196),
      salon,
      video: filmId,
    },
  ]

  const { open, signed, started } = signingStates
  // Runs on across all the lists below, so that no id repeats; starting at 3201 also keeps clear
  // of waitingTarget.
  let number = 3201
  // The position sets the type: the first shop gets 1, the next two 2 and the rest 3. All of them
  // are marked active, so their state never depends on issued cards.
  const targets = (streetId: string, shops: PracticeUser[], signing: (at: number) => number): PracticeTarget[] =>
    shops.map(({ record }, at) => ({
      id: String(number++),
      streetId,
      userId: record.userId,
      type: at === 0 ? 1 : at < 3 ? 2 : 3,
      signing: signing(at),
      active: true,
    }))
  const near = shopsOf(world, provider).filter(({ record }) => ![shop, remindedShop].includes(record.userId))
  // The slices taken from this list don't overlap, so none of its shops gets two of the generated
  // agreements. They reach up to position 57; with fewer shops the later streets get fewer targets
  // or none, without an error.
  const far = shopsOf(world, other)
  // The waiting agreement has no active mark, so isActive has to look for a card of that shop. On
  // the targets street, positions 1, 4, 7 and 10 are still open and the other nine of a full
  // thirteen are signed.
  world.streetTargets = [
    { id: waitingTarget, streetId: sampleStreets.targets, userId: remindedShop, type: 3, signing: started },
    ...targets(sampleStreets.toSign, near.slice(0, 7), () => signed),
    ...targets(sampleStreets.targets, far.slice(0, 13), at => (at % 3 === 1 ? open : signed)),
    ...targets(sampleStreets.salon, far.slice(20, 33), () => open),
    ...targets(sampleStreets.video, far.slice(40, 48), () => signed),
    ...targets(sampleStreets.done, far.slice(50, 58), () => signed),
  ]
}

/**
 * Menu values are text, so the code is converted before comparing. A code that the menu lacks
 * throws here, so a new state needs its menu entry too.
 */
const nameOf = (menu: { text: string; value: string }[], code: number) =>
  menu.find(({ value }) => value === String(code))!.text

/**
 * The user has to exist, otherwise this throws. A missing address becomes an empty text.
 */
const contactOf = ({ users }: World, userId: string) => {
  const { record } = users.get(userId)!
  return {
    user_record_name: record.userRecordName,
    user_contact_name: record.userContactName,
    user_contact_phone: record.userContactPhone,
    address: String(record.userAddress ?? ''),
  }
}

/**
 * The salon's address goes out as sq_adder, so it doesn't overwrite the provider's own address
 * when streetRow merges both.
 */
const salonFields = ({ day, districtId, address }: NonNullable<PracticeStreet['salon']>) => {
  const { provinceName, cityName, districtName } = areaFields(districtId)
  return { sq_time: day, sq_adder: address, provinceName, cityName, districtName }
}

/**
 * A street without a salon gets no salon or area fields at all, while a missing video gives an
 * empty sp_id.
 */
export const streetRow = (world: World, street: PracticeStreet): BrandStreet => ({
  id: street.id,
  user_id: street.userId,
  street_name: street.name,
  brand: street.brand,
  street_km: street.km,
  street_zx: street.centre,
  status: street.status,
  status_name: nameOf(streetMenus.status, street.status),
  add_time: street.assigned,
  ...contactOf(world, street.userId),
  ...(street.salon && salonFields(street.salon)),
  sp_id: street.video ?? '',
})

/** Always the same for a shop, and within the smaller radius. */
const distanceOf = (userId: string) => (((Number(userId) * 37) % 28) + 1) / 10

/**
 * The distance comes from the id alone and lies between 0.1 and 2.8: for id 1001, 37037 % 28 is
 * 21, which gives 2.2. targetRow uses the same function, so a shop keeps its distance once it
 * becomes a target.
 */
export const candidateRow = (world: World, userId: string) => ({
  user_id: userId,
  ...contactOf(world, userId),
  jl: distanceOf(userId),
})

/**
 * The mark is tested first, so the cards are searched only for targets without it. One card issued
 * by the shop is enough, whichever battery it belongs to.
 */
export const isActive = (world: World, { userId, active }: PracticeTarget) =>
  active || issuedCards(world).some(({ dealerId }) => shopOfCard(world, dealerId)?.record.userId === userId)

/** The lists add "门店" to the type's name. */
export const typeNameOf = (code: number) => shopTypes.find(({ type }) => type === code)!.name.replace('门店', '')

export const targetRow = (world: World, target: PracticeTarget): TargetShop => ({
  id: target.id,
  ...contactOf(world, target.userId),
  zds_type: target.type,
  zds_type_name: typeNameOf(target.type),
  qy_status: target.signing,
  qy_status_name: nameOf(targetMenus.qy_status, target.signing),
  is_jh: isActive(world, target) ? 1 : 0,
  jl: distanceOf(target.userId),
})

/**
 * Gives an empty list for a street without targets, and otherwise keeps the stored order.
 */
export const targetsOf = ({ streetTargets }: World, streetId: string) =>
  streetTargets.filter(target => target.streetId === streetId)
