import type { PageQuery } from '@/app/registry'

/** What a coupon-share or trade-in link brought along; the log-in pages hand it on to each other. */
export interface SharedLink {
  path: string
  ticketId: string
  ticketUserId: string
  ticketUserName: string
  yjhxType: string
  yjhxId: string
  yjhxUserId: string
}

export function readLink(query: Partial<PageQuery>): SharedLink {
  const shared = query.path === 'ticket' || query.path === 'ticket2'
  const trades = Boolean(query.yjhxType)
  return {
    path: (shared && query.path) || '',
    ticketId: (shared && query.ticketId) || '',
    ticketUserId: (shared && query.ticketUserId) || '',
    ticketUserName: (shared && query.ticketUserName) || '',
    yjhxType: query.yjhxType || '',
    yjhxId: (trades && query.yjhxId) || '',
    yjhxUserId: (trades && query.yjhxUserId) || '',
  }
}

/** The query that hands a link on. Should it be both kinds, `first` says which one counts. */
export function linkQuery(link: SharedLink, first: 'ticket' | 'tradeIn'): Record<string, string> {
  const { path, ticketId, ticketUserId, ticketUserName, yjhxType, yjhxId, yjhxUserId } = link
  const tradeIn = yjhxType && { yjhxType, yjhxId, yjhxUserId }
  const ticket = path && { path, ticketId, ticketUserId, ticketUserName }
  return (first === 'ticket' ? ticket || tradeIn : tradeIn || ticket) || {}
}

/** What the entry page understands of an address. Chat apps add keys of their own to every link that they pass on. */
const entryKeys = ['toreg', 'pId', ...Object.keys(readLink({}))]
export const isForEntry = (query: PageQuery) => entryKeys.some(key => key in query)
