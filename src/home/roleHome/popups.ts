import { sameCode } from '@/common/values/codes'

interface Banner {
  name?: string
  /** A page or one of the home's own targets. */
  path?: string
  bannerUrl?: string
  menuTag?: string
}

/** The banner of a brand's trade-in campaign bears the name of the brand alone. */
export const isTradeInBanner = ({ name }: Banner) => name === 'Orvel' || name === 'ZV'

interface PopUp {
  name?: string
  path?: string
  popupImg?: string
}

interface SecondPopUp extends PopUp {
  /** 4: the place of the shop is to be confirmed. */
  type?: number | string
  dealerId?: string
  dealerInfo?: { d_lat_tx?: number | string; d_lon_tx?: number | string; d_address?: string }
}

/** What the server chose for the user beyond the menus. */
export interface BannersAndPopUps {
  bannerList?: Banner[]
  bannerList2?: Banner[]
  popUpMap?: PopUp | null
  popUpMap2?: SecondPopUp | null
}

declare module '@/app/globalData' {
  interface GlobalData {
    /** The last choice: the next home page begins with it. */
    bannersAndPopUps?: BannersAndPopUps
  }
}

/** Pop-ups that are reminders instead of a picture. Those named first also open later than on the first home page. */
const lasting = ['服务商协议', '服务商提醒']
const reminders = [...lasting, '营业执照引导', '认证店过期提醒']

const pointsTargets = ['/jsIndex/pages/jfcj', '/jsIndex/pages/home/index', 'jfmx']
/** Employees collect no points of their own. */
const isForPoints = ({ path = '' }: PopUp) => pointsTargets.includes(path)
const hasContent = <Record extends object>(record?: Record | null): record is Record =>
  Boolean(record && Object.keys(record).length)

export const asksForPlace = ({ type, name }: SecondPopUp) => sameCode(type, 4) && name !== '终端商签约'

/** What of all that is open. */
interface Open {
  image: boolean
  second: boolean
  reminder: string
  /** The guide is wanted; it comes when nothing else is open. */
  guide: boolean
}

interface Viewer {
  /** The first home page since the log-in, which the user has not left yet. */
  first: boolean
  employee: boolean
}

export const nothingOpen = (): Open => ({ image: false, second: false, reminder: '', guide: false })

const opensSecond = ({ popUpMap2 }: BannersAndPopUps, { first, employee }: Viewer) =>
  first && hasContent(popUpMap2) && !(employee && isForPoints(popUpMap2))

/** What opens when the server's choice has come. */
export function opened(choice: BannersAndPopUps, viewer: Viewer): Open {
  const { popUpMap } = choice
  const open = nothingOpen()
  if (!hasContent(popUpMap)) return { ...open, second: opensSecond(choice, viewer), guide: true }
  const { name = '' } = popUpMap
  if (reminders.includes(name)) return { ...open, reminder: viewer.first || lasting.includes(name) ? name : '' }
  if (viewer.employee && isForPoints(popUpMap)) return { ...open, second: opensSecond(choice, viewer) }
  return { ...open, image: viewer.first }
}

/** What follows when the first picture is tapped away. */
export const afterImage = (choice: BannersAndPopUps, viewer: Viewer): Open => ({
  ...nothingOpen(),
  second: Boolean(choice.popUpMap2?.name) && opensSecond(choice, viewer),
  guide: true,
})

/** A later reply opens nothing: it closes the reminders that the server no longer names. */
export const stillOpen = (open: Open, { popUpMap }: BannersAndPopUps): Open =>
  lasting.includes(open.reminder) && popUpMap?.name !== open.reminder ? { ...open, reminder: '' } : open

/** What stays when the user leaves the page. */
export const afterLeaving = (open: Open): Open => ({
  ...open,
  image: false,
  second: false,
  reminder: open.reminder === '服务商协议' ? open.reminder : '',
})
