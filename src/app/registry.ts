import { pageTable, type PagePath } from './pageTable'

export type { PagePath }

/** A page's path, or one with a query behind it as `withQuery` and `pageAt` give it. */
export type PageAddress = PagePath | (string & { readonly checked: 'page address' })

/** How the frame shows a page. */
export interface PageWindow {
  navigationBarTitleText?: string
  /** The page draws its own bar. */
  navigationStyle?: 'custom'
  /** The bar has no back button; the page or the phone's own back key closes it. */
  autoBackButton?: false
  /** Only the lists inside the page scroll. */
  disableScroll?: true
}

export interface RouteEntry {
  path: string
  meta: { isQuit?: true }
  window: PageWindow
}

export type PageQuery = Record<string, string>

export interface Target {
  path: string
  query: PageQuery
}

export const appConfig = {
  appname: 'Velmora',
  entryPagePath: 'pages/login/index',
  networkTimeout: { request: 60000, connectSocket: 60000, uploadFile: 60000, downloadFile: 60000 },
}

const ownBar: PageWindow = { navigationStyle: 'custom' }
const special: Record<string, PageWindow> = {
  'jsIndex/pages/home/index': ownBar,
  'sfa/pages/myCenter/myCenter': ownBar,
  'partner/pages/jdbt/installment': ownBar,
  'partner/pages/jdbt/guide': ownBar,
  'home/pages/newHome': ownBar,
  'cloud/pages/psH5/psd': { autoBackButton: false },
  // A car owner has no account, and so no page to go back to.
  'recycle/pages/batchDeliveryFWS/index': { autoBackButton: false },
  'recycle/pages/batterRecycle/viewAllList': { disableScroll: true },
}

/** Paths that menus and older pages still use, and the pages they mean. */
const moved: Record<string, string> = {
  'jsIndex/pages/jsIndex/krpd': 'jsIndex/pages/krpd',
  'recycleFQ/pages/batterRecycle/modifyRuleTWJL': 'recycle/pages/batterRecycle/modifyRuleTWJL',
  'pages/index/index': 'partner/pages/index/index',
}

/** The class of a page's colours, which what lies above the page takes too. */
export const coloursOf = (path = '') => (path.startsWith('recycle/') ? 'recycle' : undefined)

const entries = new Map<string, RouteEntry>()
for (const [folder, pages] of Object.entries(pageTable))
  for (const [name, title] of Object.entries(pages)) {
    const path = `${folder}/${name}`
    entries.set(path, {
      path: '/' + path,
      meta: path === appConfig.entryPagePath ? { isQuit: true } : {},
      window: { ...(title === null ? {} : { navigationBarTitleText: title }), ...special[path] },
    })
  }

/** Page paths in the order of the table, the entry page first. */
export const pagePaths = [...entries.keys()]

export const findPage = (path: string) => entries.get(path.replace(/^\//, ''))

function decodeOnce(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Reads a query written as text. What can't be decoded stays as it is. */
export function readQuery(text: string): PageQuery {
  const query: PageQuery = {}
  for (const pair of text.split('&')) {
    if (!pair) continue
    const at = pair.indexOf('=')
    const key = at < 0 ? pair : pair.slice(0, at)
    query[decodeOnce(key)] = at < 0 ? '' : decodeOnce(pair.slice(at + 1))
  }
  return query
}

export function writeQuery(query: Record<string, unknown>) {
  return Object.entries(query)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(value == null ? '' : String(value))}`)
    .join('&')
}

/**
 * Finds the page that a target names: an absolute path, or one relative to the folder of the page on top.
 * Gives nothing when no page is registered there.
 */
export function resolveTarget(target: string, topPath = ''): Target | undefined {
  const cut = target.indexOf('?')
  const written = cut < 0 ? target : target.slice(0, cut)
  let path = written.slice(1)
  if (!written.startsWith('/')) {
    const parts = topPath.split('/').slice(0, -1)
    for (const part of written.split('/')) {
      if (part === '..') parts.pop()
      else if (part !== '.') parts.push(part)
    }
    path = parts.join('/')
  }
  path = moved[path] ?? path
  return entries.has(path) ? { path, query: cut < 0 ? {} : readQuery(target.slice(cut + 1)) } : undefined
}

/** A page and its query as one value, for tables of targets. */
export function withQuery(path: PagePath, query: Record<string, unknown>) {
  const text = writeQuery(query)
  return (path + (text && '?' + text)) as PageAddress
}

/** The address of a page that was found in the registry. */
export const addressOf = ({ path, query }: Target) => withQuery(`/${path}` as PagePath, query)

/**
 * Checks a path from outside (a server's menu, a link, a web page), which may be relative to the page `from`.
 * Gives the address to open, or nothing when no page is registered there.
 */
export function pageAt(text: string | undefined, from = '') {
  const target = resolveTarget(text ?? '', from)
  return target && addressOf(target)
}
