import { done, no, noBody, ok, okBody, refused } from '../../practice/replies'

/** The shapes in which the backends reply: the order server, the map service, the newer sales services, all others. */
export type Shape = 'order' | 'map' | 'nested' | 'plain'

/** Told from the normal reply, so that no list of endpoints is needed. */
export function shapeOf(url: string, text: string): Shape {
  if (new URL(url).pathname.startsWith('/map/')) return 'map'
  let reply: { biz?: unknown; data?: unknown } | null = null
  try {
    reply = JSON.parse(text)
  } catch {
    // A file.
  }
  if (reply?.biz) return 'order'
  const data = reply?.data
  return data && typeof data === 'object' && 'code' in data && 'body' in data ? 'nested' : 'plain'
}

export interface Weather {
  name: string
  /** What comes in place of the normal reply; without it, nothing comes. */
  replies?: Record<Shape, unknown>
  /** Worth trying only on a page that gets replies of this shape. */
  only?: Shape
}

const busy = '系统繁忙'
const refusals = { order: refused(busy), map: { status: 310, message: busy }, nested: no(busy), plain: no(busy) }
const empty = (data: null | '') => ({ order: done(data), map: { status: 0, data }, nested: ok(data), plain: ok(data) })

export const badWeathers: Weather[] = [
  { name: 'lost' },
  { name: 'refused', replies: refusals },
  { name: 'data null', replies: empty(null) },
  { name: 'data ""', replies: empty('') },
  // The newer sales services say the same one level deeper.
  { name: 'refused inside', replies: { ...refusals, nested: noBody(busy) }, only: 'nested' },
  { name: 'body null', replies: { ...empty(null), nested: okBody(null) }, only: 'nested' },
  { name: 'body ""', replies: { ...empty(''), nested: okBody('') }, only: 'nested' },
]
