import { NetworkError, type HttpReply, type HttpRequest } from '@/platform/http'
import { no, PracticeFile, refused } from './replies'
import { webPageOf } from './webPage'

export * from './replies'

/**
 * The practice backend: answers the six backends' and the map service's requests from records in memory, so that the
 * app works without any server of ours. One function from request to reply; the dev server and the tests both use it.
 */

export type Prefix = 'order' | 'battery' | 'sale' | 'sfa' | 'oem' | 'cap' | 'map' | 'practice'

export interface PracticeRequest {
  method: string
  /** Where the app itself runs: "http://localhost:5173". */
  origin: string
  prefix: Prefix
  /** Behind the prefix, without a leading "/" and without the query. */
  path: string
  query: Record<string, string>
  headers: Record<string, string>
  /** The form's fields; of a GET those of the query. */
  fields: Record<string, string>
  /** The order server's call, taken out of its envelope. */
  call?: Record<string, any>
  file?: Blob
  /** What the endpoint table calls it: "battery appUserService/login", "order distribute.frame.service/getX". */
  endpoint: string
  /** The user that the request's token belongs to. */
  userId?: string
}

/** The records. Each area declares its part here and fills it in its `start`. */
export interface World {
  /** Stored uploads by backend and id: "order 10001". */
  files: Map<string, Blob>
  /** Request tokens and the users they belong to. */
  tokens: Map<string, string>
}

export type Handler = (request: PracticeRequest, world: World, practice: Practice) => unknown

/** A link of /practice: a page of the app, opened by the named account, or any other address. */
export type Link = { text: string; as: string; page: string } | { text: string; href: string }

/**
 * What one business area answers. A file in practice/areas exports one as its default and is found by itself; files
 * beside it without a default export are its own affair.
 *
 * - An endpoint is named "<prefix> <path>", on the order server "order <sid>/<optCode>"; one area answers it.
 * - A handler gives the reply: `ok`, `no`, `okBody` for most backends, `done` and `refused` for the order server, a
 *   `PracticeFile` for anything else. What it throws is a fault of ours and is reported as one.
 * - Records live in `world` only, never in a module: edited files are loaded anew and find them there, and every test
 *   has a world of its own. People and firms are `world.users` (practice/users.ts); an area adds to them.
 * - A changed sample record shows after /practice/reset.
 */
export interface Area {
  /** Shown on /practice. */
  title: string
  /** Fills the area's records where they are missing; `world.users` stand by then. */
  start?(world: World): void
  endpoints: Record<string, Handler>
  /** Endpoints of the recycling backend that answer without the user's token. */
  open?: string[]
  links?: Link[]
  /** Codes to scan, shown as text and picture. */
  codes?: { text: string; code: string }[]
}

/** The call inside an envelope; what can't be read is none and ends up among the unanswered. */
function openEnvelope(text: string): Record<string, any> | undefined {
  try {
    const { sid, biz } = JSON.parse(text)
    return { ...(sid !== undefined && { sid }), ...biz }
  } catch {
    return undefined
  }
}

async function read(request: Request): Promise<PracticeRequest> {
  const url = new URL(request.url)
  const [, prefix = '', path = ''] = url.pathname.match(/^\/+([^/]+)\/*(.*)$/) ?? []
  const query = Object.fromEntries(url.searchParams)
  const fields: Record<string, string> = {}
  let file: Blob | undefined
  if (request.method === 'GET') Object.assign(fields, query)
  else if (request.headers.get('content-type')?.startsWith('multipart/'))
    for (const [name, value] of await request.formData()) {
      if (typeof value === 'string') fields[name] = value
      else file = value
    }
  else Object.assign(fields, Object.fromEntries(new URLSearchParams(await request.text())))

  const call = prefix === 'order' && fields.d ? openEnvelope(fields.d) : undefined
  return {
    method: request.method,
    origin: url.origin,
    prefix: prefix as Prefix,
    path,
    query,
    headers: Object.fromEntries(request.headers),
    fields,
    call,
    file,
    endpoint: `${prefix} ${call && !file ? `${call.sid}/${call.optCode}` : path}`.trim(),
  }
}

/** Answers for ourselves, where no backend would: the HTTP status makes the browser's console report it too. */
const fault = ({ call }: PracticeRequest, message: string, status: number) =>
  new PracticeFile(JSON.stringify(call ? refused(message) : no(message)), 'application/json', {}, status)

const newWorld = () => ({ files: new Map(), tokens: new Map() }) as World

/** In whose name a call to the recycling backend is made. */
const actorOf = ({ fields }: PracticeRequest) => fields.operationUserId || fields.userId || fields.user_id

export function createPractice(areas: Area[], world = newWorld()) {
  const start = () => areas.forEach(area => area.start?.(world))
  const open = new Set(areas.flatMap(area => area.open ?? []))
  const endpoints = new Map<string, Handler>()
  for (const { title, endpoints: own } of areas)
    for (const [name, handler] of Object.entries(own)) {
      if (endpoints.has(name)) console.error(`practice: two areas answer "${name}"; that of "${title}" holds`)
      endpoints.set(name, handler)
    }
  const overrides = new Map<string, (request: PracticeRequest) => unknown>()

  /** Everything that came in, for tests. */
  const requests: PracticeRequest[] = []

  /** Whoever holds a token is refused without it. */
  const lacksToken = (asked: PracticeRequest) =>
    asked.prefix === 'battery' &&
    !asked.userId &&
    !open.has(asked.endpoint) &&
    [...world.tokens.values()].includes(actorOf(asked))

  async function reply(asked: PracticeRequest): Promise<unknown> {
    const { endpoint } = asked
    const override = overrides.get(endpoint)
    if (override) return override(asked)
    const handler = endpoints.get(endpoint) ?? webPageOf(asked)
    if (!handler) {
      const names = Object.keys(asked.call ?? asked.fields).join(', ')
      console.error(`practice: nothing answers "${endpoint}" (fields: ${names || 'none'})`)
      return fault(asked, `练习后台没有 ${endpoint}`, 404)
    }
    if (lacksToken(asked)) {
      console.error(`practice: "${endpoint}" came without its user's token`)
      return no('登录已过期，请重新登录')
    }
    try {
      return await handler(asked, world, practice)
    } catch (error) {
      console.error(`practice: the answer to "${endpoint}" failed:`, error)
      return fault(asked, '练习后台出错了', 500)
    }
  }

  async function answer(request: Request): Promise<Response> {
    const asked = await read(request)
    asked.userId = world.tokens.get(asked.headers.token ?? '')
    requests.push(asked)
    if (requests.length > 1000) requests.shift()
    const result = await reply(asked)
    if (!(result instanceof PracticeFile)) return Response.json(result)
    const { body, status, type, headers } = result
    return new Response(body, { status, headers: { 'content-type': type, ...headers } })
  }

  const practice = {
    world,
    areas,
    answer,
    requests,
    /** Stands in for the network in a test: `http.send = practice.send`. */
    async send({ method, url, headers, body, onProgress }: HttpRequest): Promise<HttpReply> {
      try {
        const response = await answer(new Request(url, { method, headers, body }))
        const text = await response.text()
        onProgress?.(100)
        return { status: response.status, text, header: name => response.headers.get(name) }
      } catch {
        throw new NetworkError(url)
      }
    },
    /** What an endpoint was sent: its fields, or the order server's call. */
    sent: (endpoint: string) =>
      requests.filter(request => request.endpoint === endpoint).map(request => request.call ?? request.fields),
    /** Lets an endpoint answer otherwise until `restore`. Throwing loses the request, as a lost network does. */
    override: (endpoint: string, handler: (request: PracticeRequest) => unknown) =>
      void overrides.set(endpoint, handler),
    lose: (endpoint: string) =>
      void overrides.set(endpoint, () => {
        throw new Error('lost')
      }),
    restore: (endpoint?: string) => void (endpoint ? overrides.delete(endpoint) : overrides.clear()),
    /** Puts all records back to the samples. */
    reset() {
      for (const key of Object.keys(world)) delete (world as unknown as Record<string, unknown>)[key]
      Object.assign(world, newWorld())
      start()
    },
  }
  start()
  return practice
}

export type Practice = ReturnType<typeof createPractice>
