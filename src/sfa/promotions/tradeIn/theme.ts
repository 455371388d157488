import { settings } from '@/app/settings'
import { defineHandOver } from '@/common/navigation/handOver'
import { picture } from '@/common/pictures/pictures'
import { tradeInStyles, type TradeInStyle } from '@/common/trade/tradeIn'

/** The look of the campaign that a provider opened last; an empty record where it has none. */
export const openedCampaignTheme = defineHandOver<Partial<TradeInStyle>>('activityInfo2', { kept: true })

export const themeOf = (theme?: Partial<TradeInStyle>): TradeInStyle => ({
  ...tradeInStyles['Karsto以旧换新'],
  ...(theme?.backgroundColor && { yqgSize: undefined, timeGround: undefined, ...theme }),
})

const icons = new Map([
  ['Karsto', settings.karstoIconUrl || picture('sfa/brand-karsto')],
  ['ZV', settings.zvIconUrl || picture('sfa/brand-zv')],
  ['Orvel', settings.orvelIconUrl || picture('sfa/brand-orvel')],
])

/** Nothing for a brand that runs no trade-in campaigns of its own. */
export const brandOf = (word = '') =>
  icons.has(word)
    ? { name: `${word}蓄电池`, icon: icons.get(word), theme: tradeInStyles[`${word}以旧换新`] }
    : undefined

/** How words stand on the page's own colour, with the class `on-vivid`. */
export const wordStyle = (theme: TradeInStyle) => ({ color: theme.timeColor, background: theme.timeGround })

/** A theme's length as CSS. */
export const units = (length: number) => `${length / 100}rem`
