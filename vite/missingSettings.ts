import type { Plugin, ResolvedConfig } from 'vite'

/** The first settings of .env.example. */
const needed = [
  'VITE_ORDER_SIGN',
  'VITE_MAP_KEY',
  'VITE_DEEP_LINK_CODE',
  'VITE_POINTS_SHOP_PREFIX',
  'VITE_WARRANTY_DOMAIN',
  'VITE_LABEL_HOST',
]

/** Ends a build with the names of the settings that it lacked and without which something fails. */
export function missingSettings(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'missing-settings',
    apply: 'build',
    configResolved: resolved => void (config = resolved),
    closeBundle() {
      const empty = needed.filter(name => !config.env[name])
      if (empty.length)
        config.logger.warn(`\nEmpty settings: ${empty.join(', ')}. .env.example says what fails without them.`)
    },
  }
}
