import type { Plugin } from 'vite'

/** Two addresses that behave as a bad backend or network does: requests arrive there, and get no answer. */
export const badServer = (): Plugin => ({
  name: 'bad server',
  configureServer({ middlewares }) {
    middlewares.use('/too-slow', request => request.resume())
    middlewares.use('/hangs-up', request => request.resume().on('end', () => request.socket.destroy()))
  },
})
