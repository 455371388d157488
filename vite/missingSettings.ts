import { readFileSync } from 'node:fs'
import type { Plugin, ResolvedConfig } from 'vite'

/** The settings above the line of .env.example. */
function neededSettings() {
  const [needed] = readFileSync(new URL('../.env.example', import.meta.url), 'utf8').split(/^# -+$/m)
  return needed.match(/^VITE_\w+/gm) ?? []
}

/**
 * Ends a build with the names of the settings that it lacked and without which something fails. A build with no setting
 * at all only tries whether the app can be built, so that is no warning.
 */
export function missingSettings(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'missing-settings',
    apply: 'build',
    configResolved: resolved => void (config = resolved),
    closeBundle() {
      const { env, logger } = config
      if (!Object.keys(env).some(name => name.startsWith('VITE_')))
        return logger.info('\nBuilt without settings, for a trial. For a release, copy .env.example to .env first.')
      const empty = neededSettings().filter(name => !env[name])
      if (empty.length) logger.warn(`\nEmpty settings: ${empty.join(', ')}. .env.example says what fails without them.`)
    },
  }
}
