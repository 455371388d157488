/*
 * Holds the pop-ups that can be chosen for the role home and works out which two a user gets.
 * choosePopUps stores a choice, popUpChoice reads it back, and popUpsFor calls the chosen makers
 * to build the answer. The first pop-up has two sources: the popUps map, and the signature state
 * isSign on the user's record, which takes precedence.
 */
import type { World } from '../practice'
import type { PracticeUser } from '../users'
import { pictureOf, type Drawn } from './banners'

interface PopUp {
  name?: string
  path?: string
  popupImg?: string
  type?: number
  dealerId?: string
  dealerInfo?: { d_lat_tx: string; d_lon_tx: string; d_address: string }
}

/**
 * Runs when the home asks, not when the choice is made, so it sees the record as it is then.
 */
type Make = (user: PracticeUser, origin: string) => PopUp

/**
 * The name serves twice, as the pop-up's name and as the key of the picture to draw.
 */
const picture =
  (name: Drawn, path: string): Make =>
  (_user, origin) => ({ name, path, popupImg: pictureOf(origin, name, 'tall') })

const ownRecord: Make = ({ record }) => ({
  name: '营业执照引导',
  path: record.userType === 'FWS' ? '/jsIndex/pages/zdsList/zdsSH' : '/pages/login/regtext',
})

const renewal: Make = ({ record }) => ({
  name: '认证店过期提醒',
  path: `/batteryPicture/pages/zdsPicture/writeAuth?authAuditStatus=${record.authAuditStatus}&userId=${record.userId}`,
})

/**
 * Gives an empty object, so the answer still has its field when there is no pop-up.
 */
const none: Make = () => ({})

const agreement: Make = () => ({ name: '服务商协议', path: '/home/pages/vlmht' })

/** What /practice offers for the first pop-up of the role home, and for the second. */
export const firstPopUps = {
  none: ['没有', none],
  agreement: ['服务商协议：未签署', agreement],
  agreementRefused: ['服务商协议：审核未通过', agreement],
  licence: ['营业执照引导', ownRecord],
  renewal: ['认证店过期提醒', renewal],
  notice: ['服务商提醒', () => ({ name: '服务商提醒', path: '' })],
  gift: ['图片：会员礼包', picture('会员礼包', '')],
  city: ['图片：城市挑战', picture('城市挑战', '/home/pages/cstz')],
  draw: ['图片：积分抽奖（员工看不到）', picture('积分抽奖', '/jsIndex/pages/jfcj')],
} satisfies Record<string, [string, Make]>

export const secondPopUps = {
  none: ['没有', none],
  picture: ['图片：Karsto券', picture('Karsto券', '/activity/karstoTicket/activity')],
  signing: ['图片：终端商签约', picture('终端商签约', '/sfa/pages/myCenter/rzd-agreement')],
  draw: ['图片：积分抽奖（员工看不到）', picture('积分抽奖', '/jsIndex/pages/jfcj')],
  position: [
    '门店位置',
    ({ accounts, record }) => ({
      name: '门店位置',
      path: '',
      type: 4,
      dealerId: (accounts.qorda || undefined)?.d_id ?? '',
      dealerInfo: { d_lat_tx: '30.6101', d_lon_tx: '114.2623', d_address: record.userAddress ?? '' },
    }),
  ],
} satisfies Record<string, [string, Make]>

/**
 * The keys come from the two tables, where satisfies checks the entries without widening their
 * keys to string. A new entry there is a valid choice here at once.
 */
export interface PopUpChoice {
  first: keyof typeof firstPopUps
  second: keyof typeof secondPopUps
}

declare module '../practice' {
  interface World {
    /** The pop-ups that were chosen for a user; the others get none. */
    popUps: Map<string, PopUpChoice>
  }
}

/** These stand for the state of the provider's signature. */
const signatures: Record<string, string> = { agreement: '-1', agreementRefused: '2' }

export function popUpChoice({ popUps }: World, { record }: PracticeUser): PopUpChoice {
  const { first, second } = popUps.get(record.userId) ?? { first: 'none', second: 'none' }
  // isSign '-1' gives agreement and '2' gives agreementRefused, whatever the map holds; any other
  // value leaves the stored choice.
  const unsigned = Object.keys(signatures).find(state => signatures[state] === record.isSign)
  return { first: (unsigned as PopUpChoice['first'] | undefined) ?? first, second }
}

export function choosePopUps({ popUps }: World, { record }: PracticeUser, { first, second }: PopUpChoice) {
  // An agreement is kept in isSign alone and stored as none. Choosing agreement with picture
  // stores none and picture and sets isSign to '-1'; popUpChoice joins them again.
  popUps.set(record.userId, { first: first in signatures ? 'none' : first, second })
  // Any other choice sets '1'. Without that, an earlier agreement would go on hiding the new first
  // pop-up.
  record.isSign = signatures[first] ?? '1'
}

export function popUpsFor(world: World, user: PracticeUser, origin: string) {
  const { first, second } = popUpChoice(world, user)
  return { popUpMap: firstPopUps[first][1](user, origin), popUpMap2: secondPopUps[second][1](user, origin) }
}
