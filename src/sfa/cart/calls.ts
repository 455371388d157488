import { requests } from '@/common/requests/backend'
import { needed } from '@/common/requests/failure'
import { sameCode } from '@/common/values/codes'
import { anyDataOf, dataOf } from '@/common/requests/reply'

type Code = string | number

/** What a write needs to know of a goods. A row of the catalogue and a line of the cart are such. */
export interface CartGoods {
  goodsSku?: Code
  goodsName?: Code
  /** The goods' id within its campaign. */
  actGoodsId?: Code
  /** Without one, that of the cart goes out. */
  actId?: Code
}

export interface CartLine extends CartGoods {
  goodsName?: string
  goodsBrand?: string
  goodsCount?: Code
  lsjPrice?: Code
  zdsPrice?: Code
}

/** upd: adds `goodsCount`. add: sets it. del and delAll: empty the cart. */
export type CartOperation = 'upd' | 'add' | 'del' | 'delAll'

interface CartWrite extends CartGoods {
  userId: string
  goodsType: CartOperation
  goodsCount: Code
}

/** A list counts under any code; nothing when the reply holds none. The coupon purchase has a query of its own. */
export async function readCart(actId: Code, userId: string) {
  const path = sameCode(actId, 6) ? 'actOrder/queryYdSecActCartList' : 'actOrder/querySfaGoodsCartList'
  const lines = anyDataOf(await requests.sfa<CartLine[]>(path, { actId, userId: needed(userId) }))
  return Array.isArray(lines) ? lines : undefined
}

export const writeCart = ({ userId, ...fields }: CartWrite) =>
  requests.sfa('actOrder/updateSfaGoodsCart', { userId: needed(userId), ...fields })

/** Refused when nobody supplies the buyer. */
export const checkSupplier = async (userId: string) =>
  dataOf(await requests.sfa('actOrder/getDistName', { userId: needed(userId) }))
