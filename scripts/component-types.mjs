// Resolving the configuration makes the components plugin write src/components.d.ts, which types the s-… and su-… tags.
import { resolveConfig } from 'vite'

await resolveConfig({ logLevel: 'error' }, 'build')
