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
      const samples = [...readFileSync(EXAMPLE, 'utf8').matchAll(/^(VITE_\w+)=(.*)$/gm)]
      function warn(fault: string, isFaulty: (value: string, sample: string, name: string) => boolean) {
        const faulty = samples.filter(([, name = '', sample = '']) => isFaulty(env[name] ?? sample, sample, name))
        if (faulty.length) logger.warn(`Not for service: ${fault}: ${faulty.map(([, name]) => name).join(', ')}`)
      }
      const isSecure = (address: string) => address.startsWith('https://')
      const mayBeEmpty = (name: string) => !/_(BASE|HOST)$/.test(name)
      warn(
        'these settings need an https address',
        (value, sample, name) => isSecure(sample) && !isSecure(value) && (value !== '' || !mayBeEmpty(name)),
      )
      warn('these settings still have the samples of .env.example', (value, sample) => value === sample)
    },
  }
}
