import { usePage } from '@/app/page'
import type { Poster } from '@/components/content/PosterPicture.vue'
import { activityName } from '@/common/trade/tradeIn'

/** What a shared link calls a brand's campaign. */
type TradeInLinkType = 'ZV' | 'KR'

/** A brand's campaign that rewards new batteries with trade-in vouchers. */
interface TradeInTheme {
  /** As the campaign's openers put it into `activityName`. */
  name: string
  linkType: TradeInLinkType
  backgroundColor: string
  poster: Poster
}

const lines = ['采购活动电池', '每只都有以旧换新券奖励']
const zv: TradeInTheme = { name: 'ZV以旧换新券奖励', linkType: 'ZV', backgroundColor: '#FF780A', poster: { lines } }
const karsto: TradeInTheme = {
  name: 'Karsto以旧换新券奖励',
  linkType: 'KR',
  backgroundColor: '#ff0000',
  poster: { lines },
}

/** The campaign that a link names, else the one that was opened last. It gives the page its title. */
export function useTheme() {
  const { query, setTitle } = usePage<{ yjhxType: string }>()
  const isZv = query.yjhxType ? query.yjhxType === zv.linkType : activityName.get() === zv.name
  const theme = isZv ? zv : karsto
  setTitle(theme.name)
  return theme
}
