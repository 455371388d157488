import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import type { IncomingHttpHeaders, IncomingMessage } from 'node:http'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { createSecureContext } from 'node:tls'
import { startPractice } from '../../practice'
import type { Certificate } from './certificates'

/** The hosts by their settings, each with the prefix that the gateway cuts off and the practice backend expects. */
const hosts = { ORDER_HOST: '/order', RECYCLE_HOST: '', SALES_HOST: '', MAP_HOST: '/map' }
export type Host = keyof typeof hosts

/** A request as it reached a backend. */
export interface Arrival {
  host: Host
  url: string
  headers: IncomingHttpHeaders
  /** The name that the TLS handshake asked for. */
  serverName?: string
}

/** The practice backend speaks to the app directly. A real sales backend sets cookies, and its load balancer too. */
function withRealCookies(reply: Response) {
  const session = reply.headers.get('x-set-cookie')
  if (!session) return reply
  reply.headers.delete('x-set-cookie')
  reply.headers.append('set-cookie', `${session}; HttpOnly`)
  reply.headers.append('set-cookie', 'SERVERID=node-2; Expires=Fri, 01 Jan 2100 00:00:00 GMT; Path=/')
  return reply
}

/** Accepts a websocket and sends its first short text back. */
function echo({ headers }: IncomingMessage, socket: Duplex) {
  const key = `${headers['sec-websocket-key']}258EAFA5-E914-47DA-95CA-C5AB0DC85B11`
  const accept = createHash('sha1').update(key).digest('base64')
  socket.write(
    `HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: ${accept}\r\n\r\n`,
  )
  socket.on('error', () => socket.destroy())
  socket.once('data', (frame: Buffer) => {
    const text = frame.subarray(6).map((byte, at) => byte ^ frame[2 + (at % 4)])
    socket.end(Buffer.from([0x81, text.length, ...text]))
  })
}

/** Serves the practice backend by https on four hosts, as the real backends stand. `origin` is the site's. */
export async function startBackends(origin: string, { cert, key }: Certificate) {
  const practice = startPractice()
  const arrivals: Arrival[] = []
  const addresses = {} as Record<Host, string>
  let standIn: ((arrival: Arrival) => Response) | undefined

  async function answer(arrival: Arrival, request: IncomingMessage) {
    const body = await buffer(request)
    if (standIn) return standIn(arrival)
    const asked = new Request(origin + hosts[arrival.host] + arrival.url, {
      method: request.method,
      headers: Object.entries(arrival.headers).map(([name, value]): [string, string] => [name, String(value)]),
      body: body.length ? new Uint8Array(body) : undefined,
    })
    return withRealCookies(await practice.answer(asked))
  }

  async function listen(host: Host) {
    const files = { cert: readFileSync(cert), key: readFileSync(key) }
    // Like a shared host, it has no certificate for a handshake without a server name.
    const server = createServer({ SNICallback: (_name, give) => give(null, createSecureContext(files)) })
    function note({ url = '', headers, socket }: IncomingMessage) {
      const arrival = { host, url, headers, serverName: (socket as { servername?: string }).servername }
      arrivals.push(arrival)
      return arrival
    }
    server.on('request', (request, response) => {
      answer(note(request), request)
        .then(async reply => {
          response.writeHead(reply.status, [...reply.headers].flat())
          response.end(Buffer.from(await reply.arrayBuffer()))
        })
        .catch(() => response.destroy())
    })
    server.on('upgrade', (request, socket) => {
      note(request)
      echo(request, socket)
    })
    await once(server.listen(0, '127.0.0.1'), 'listening')
    addresses[host] = `localhost:${(server.address() as AddressInfo).port}`
    return server
  }

  const servers = await Promise.all((Object.keys(hosts) as Host[]).map(listen))
  return {
    practice,
    arrivals,
    addresses,
    /** Answers every request in place of the practice backend. */
    answerWith: (reply: (arrival: Arrival) => Response) => void (standIn = reply),
    stop: () => servers.forEach(server => server.close().closeAllConnections()),
  }
}
