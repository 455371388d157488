import { defineHandOver } from '../navigation/handOver'
import { picture } from '../pictures/pictures'

/** How the page of one brand's trade-in campaign looks. Lengths are in units of the design's width. */
export interface TradeInStyle {
  type: string
  backgroundColor: string
  backgroundImg: string
  backgroundImg2: string
  backgroundImgHeight: number
  timeColor: string
  /** Behind words in `timeColor`, which the page's own colour would leave too pale. */
  timeGround?: string
  activityStartImg: string
  activityEndImg: string
  zdsRuleImg: string
  zdsRulePopupImg: string
  zdsRuleTitle: string
  zdsRuleTextColor: string
  zdsRulePopupTitleColor: string
  zdsRulePopupTitlefontSize: number
  zdsRulePopupSerialBg: string
  btnBgColor: string
  timeTop: number
  yqgTop: number
  yqgSize?: number
  cardTop: number
}

function style(
  brand: 'Orvel' | 'ZV' | 'Karsto',
  own: Partial<TradeInStyle> & Pick<TradeInStyle, 'zdsRuleTitle' | 'btnBgColor'>,
): TradeInStyle {
  const name = ({ Orvel: 'tradein-orvel', ZV: 'tradein-zv', Karsto: 'tradein-karsto' } as const)[brand]
  const list = name === 'tradein-karsto' ? 'tradein-zv' : name
  return {
    type: brand,
    backgroundColor: '#FFFFFF',
    backgroundImg: picture(name),
    backgroundImg2: picture(`${list}-list`),
    backgroundImgHeight: 620,
    timeColor: '#FFFFFF',
    activityStartImg: picture(`${list}-running`),
    activityEndImg: picture('tradein-orvel-ended'),
    zdsRuleImg: picture('tradein-rules'),
    zdsRulePopupImg: picture(`${name}-rules`),
    zdsRuleTextColor: '#FFFFFF',
    zdsRulePopupTitleColor: own.btnBgColor,
    zdsRulePopupTitlefontSize: 36,
    zdsRulePopupSerialBg: own.btnBgColor,
    timeTop: 480,
    yqgTop: 540,
    cardTop: 24,
    ...own,
  }
}

/** By the campaign's name. */
export const tradeInStyles: Record<string, TradeInStyle> = {
  Orvel以旧换新: style('Orvel', {
    zdsRuleTitle: '用Orvel电池 为生活蓄力',
    backgroundColor: '#1330B7',
    btnBgColor: '#1D50D5',
  }),
  ZV以旧换新: style('ZV', {
    zdsRuleTitle: '蓄电池·启梦新未来',
    backgroundColor: '#FF780A',
    btnBgColor: '#FFE400',
    zdsRuleTextColor: '#7A3B00',
  }),
  Karsto以旧换新: style('Karsto', {
    zdsRuleTitle: '汽车电池选Karsto 寿命长才是硬道理',
    backgroundColor: '#ffebc2',
    btnBgColor: 'var(--red)',
    timeColor: '#D1352D',
    timeGround: '#fff',
    yqgSize: 28,
  }),
}

/** The look of the trade-in campaign that was opened last, and the name of its coupon reward. */
export const activityInfo = defineHandOver<TradeInStyle>('activityInfo', { kept: true })
export const activityName = defineHandOver<string>('activityName', { kept: true })
