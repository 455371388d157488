import type { Plugin } from 'vite'

const module = /\.(ts|vue|css|js|mjs)(\?|$)/

/**
 * Lets a test browser keep the app's modules from one test file to the next, instead of asking again for each of some
 * hundreds. Only for single runs: nothing that changes meanwhile arrives.
 */
export const keptModules = (): Plugin => ({
  name: 'kept-modules',
  configureServer(server) {
    server.middlewares.use((request, response, next) => {
      if (request.method === 'GET' && module.test(request.url ?? '')) {
        const setHeader = response.setHeader.bind(response)
        response.setHeader = (name, value) =>
          setHeader(name, String(name).toLowerCase() === 'cache-control' ? 'max-age=86400, immutable' : value)
      }
      next()
    })
  },
})
