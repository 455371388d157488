import { settings } from '@/app/settings'
import { writeQuery } from '@/app/registry'
import { wholesaleId } from '@/common/session/roles'
import { employeeId } from '../account/account'

const shop = { dealerlvl: 15, businessType: 1, unit: 'krb' }
const member = () => ({ userid: wholesaleId(), dealerid: wholesaleId() })

/** The web pages of the points shop know their visitor by the address: who is no member gets none. */
const addressOf = (page: string, query: Record<string, unknown>) =>
  wholesaleId() && `${settings.orderBase}integralshop/dealer/${page}.jsp?${writeQuery(query)}`

export const shopHomePage = () =>
  addressOf('home/integral.dealer.shop.index', { ...shop, app: 112, ...member(), v: Date.now() })

/** `isGift` is "1" for a pack's goods; the campaign's are sent with a text of their own. */
export const goodsPage = (goodsId: string | number | undefined, isGift = 'undefined') =>
  addressOf('goods/goods.detail', { ...shop, goodsId, ...member(), isGift })

export const cartPage = () => addressOf('order/cart_list', { ...shop, ...member() })

export const prizeOrderPage = (orderId: string | undefined) =>
  addressOf('order/order_confirm_draw', {
    ...shop,
    orderId,
    app: 112,
    ...(employeeId() ? { ygUserId: employeeId(), dealerid: wholesaleId() } : member()),
  })

export interface PackOrder {
  bagType?: string
  giftId?: string
  /** How many packs at once. */
  multiple?: string
}

/** Differs each time it is asked for: the page then begins anew. */
export const packOrderPage = ({ bagType, giftId, multiple }: PackOrder) =>
  addressOf('order/order_confirm', {
    random: Math.random(),
    bagType,
    giftId,
    dealerId1: wholesaleId(),
    multiple: multiple || 1,
  })
