// Resolving the configuration makes the components plugin write src/components.d.ts, which types the s-… and su-… tags.
// It writes the file only when there is none.
import { rmSync } from 'node:fs'
import { resolveConfig } from 'vite'

rmSync('src/components.d.ts', { force: true })
await resolveConfig({ logLevel: 'error' }, 'build')
