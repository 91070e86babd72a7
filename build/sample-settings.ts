import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const EXAMPLE = new URL('../.env.example', import.meta.url)

/** A build without the operator's settings runs well in the preview and nowhere else, so it says what it lacks. */
export function warnOfSampleSettings(): Plugin {
  return {
    name: 'voltara:sample-settings',
    apply: (_config, { command, mode }) => command === 'build' && mode === 'production',

    closeBundle() {
      const { env, logger } = this.environment.config
      const samples = readFileSync(EXAMPLE, 'utf8').matchAll(/^(VITE_\w+)=(.*)$/gm)
      const left = [...samples].filter(([, name = '', sample]) => (env[name] ?? sample) === sample)
      if (left.length)
        logger.warn(
          `Not for service: these settings still have the samples of .env.example: ${left.map(([, name]) => name).join(', ')}`,
        )
    },
  }
}
