import type { Plugin } from 'vite'

const MADE_UP_HOST = /[a-z0-9-]+\.voltara\.example/g

/** A build without the operator's settings runs well in the preview and nowhere else, so it says what it is. */
export function warnOfMadeUpHosts(): Plugin {
  let hosts: string[] = []
  return {
    name: 'voltara:made-up-hosts',
    apply: (_config, { command, mode }) => command === 'build' && mode === 'production',

    writeBundle(_options, bundle) {
      const scripts = Object.values(bundle).flatMap(file => (file.type === 'chunk' ? file.code : []))
      hosts = [...new Set(scripts.flatMap(code => code.match(MADE_UP_HOST) ?? []))].sort()
    },

    closeBundle() {
      if (hosts.length === 0) return
      this.environment.logger.warn(`Not for service: this build points to ${hosts.join(', ')}. See docs/deploying.md.`)
    },
  }
}
