import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Plugin, ViteDevServer } from 'vite'
import type { Practice, World } from '../practice/practice'

const prefixes = /^\/+(order|battery|sale|sfa|oem|cap|map|practice)(\/|\?|$)/
/** Its own files, which browser tests load. */
const sources = /^\/practice\/.*\.ts(\?|$)/

interface Module {
  startPractice(world?: World): Practice
  greeting: string
}

async function readBody(request: IncomingMessage) {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part)
  return Buffer.concat(parts)
}

/** Lets the dev server answer the backends' prefixes from the practice backend. It is no part of a build. */
export function practiceBackend(): Plugin {
  let loaded: Module | undefined
  let practice: Practice | undefined
  let problem = ''

  const load = (server: ViteDevServer) => server.ssrLoadModule('/practice/index.ts') as Promise<Module>

  async function current(server: ViteDevServer) {
    try {
      const module = await load(server)
      // An edited file answers at once; the records that were there stay.
      if (module !== loaded || !practice) practice = module.startPractice(practice?.world)
      loaded = module
      problem = ''
    } catch (error) {
      // While a file is half written, the last version that could be read goes on.
      if (!practice) throw error
      const text = String(error instanceof Error ? error.message : error)
      if (text !== problem) server.config.logger.error(`practice: goes on without the last change: ${text}`)
      problem = text
    }
    return practice
  }

  async function serve(server: ViteDevServer, request: IncomingMessage, response: ServerResponse) {
    const body = request.method === 'GET' || request.method === 'HEAD' ? undefined : await readBody(request)
    const { answer } = await current(server)
    const scheme = server.config.server.https ? 'https' : 'http'
    const reply = await answer(
      new Request(`${scheme}://${request.headers.host}${request.url}`, {
        method: request.method,
        headers: Object.entries(request.headers).flatMap(([name, value]) =>
          value === undefined || name.startsWith(':') ? [] : [[name, String(value)] as [string, string]],
        ),
        body,
      }),
    )
    response.writeHead(reply.status, Object.fromEntries(reply.headers))
    response.end(Buffer.from(await reply.arrayBuffer()))
  }

  return {
    name: 'practice-backend',
    apply: 'serve',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const url = request.url ?? ''
        if (!prefixes.test(url) || sources.test(url)) return next()
        serve(server, request, response).catch(error => {
          server.config.logger.error(`practice: ${error.stack ?? error}`)
          response.destroy()
        })
      })

      const printUrls = server.printUrls.bind(server)
      server.printUrls = () => {
        printUrls()
        const address = server.resolvedUrls?.local[0] ?? server.resolvedUrls?.network[0]
        if (!address) return
        void load(server).then(
          ({ greeting }) => server.config.logger.info(`\n  Every account: ${address}practice\n  ${greeting}\n`),
          error => server.config.logger.error(`practice: ${error.stack ?? error}`),
        )
      }
    },
  }
}
