import { readFileSync } from 'node:fs'
import type { Plugin, ResolvedConfig } from 'vite'

/** The settings above the line of .env.example. */
function neededSettings() {
  const [needed] = readFileSync(new URL('../.env.example', import.meta.url), 'utf8').split(/^# -+$/m)
  return needed.match(/^VITE_\w+/gm) ?? []
}

/** Ends a build with the names of the settings that it lacked and without which something fails. */
export function missingSettings(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'missing-settings',
    apply: 'build',
    configResolved: resolved => void (config = resolved),
    closeBundle() {
      const empty = neededSettings().filter(name => !config.env[name])
      if (empty.length)
        config.logger.warn(`\nEmpty settings: ${empty.join(', ')}. .env.example says what fails without them.`)
    },
  }
}
