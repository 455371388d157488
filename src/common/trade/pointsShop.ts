import { md5 } from 'js-md5'
import { settings } from '@/app/settings'
import { cloudAccount } from '../session/current'

const shopPage = 'integralshop/dealer/home/integral.dealer.shop.index.jsp'

/** The points shop knows its visitor by a signed query; every other address stays as it is. */
export function signPointsShop(address: string) {
  if (!address.includes(shopPage)) return address
  const { d_id: dealer = '', user_id: user = '', dl_top_dealer_status: level = '' } = cloudAccount()
  const sign = md5(`${settings.pointsShopPrefix}${level}_${dealer}_${user}`)
  return `${address}?dealerid=${dealer}&userid=${user}&businessType=1&dealerlvl=${level}&s=${sign}&app=110`
}
