import { appConfig, resolveTarget, writeQuery } from '@/app/registry'
import { showToast } from '@/app/ui'
import { copyText } from './clipboard'

export interface ShareCard {
  title: string
  /** A page of the app with its query; the entry page when left out. */
  path?: string
  /** For shells whose cards carry a picture. A browser's share sheet shows the app's own. */
  image?: string
}

/** The address that opens a page of the app from outside. */
export function linkTo(path = '') {
  const target = resolveTarget(path) ?? { path: appConfig.entryPagePath, query: {} }
  const query = writeQuery(target.query)
  const text = query && '?' + query
  const start = new URL(import.meta.env.BASE_URL, location.origin).href
  // The entry page reads what stands before the "#", which chat apps and scanners never cut off.
  return target.path === appConfig.entryPagePath ? start + text : `${start}#/${target.path}${text}`
}

/** Opens the phone's share sheet; a browser without one copies the link. Call it in the tap itself. */
export async function share({ title, path }: ShareCard) {
  const url = linkTo(path)
  if (navigator.share) {
    try {
      await navigator.share({ title, url })
      return
    } catch (error) {
      if ((error as Error).name === 'AbortError') return
    }
  }
  showToast((await copyText(`${title} ${url}`)) ? '链接已复制，去粘贴给好友吧' : '分享失败')
}
