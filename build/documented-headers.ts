import { readFileSync } from 'node:fs'

const GUIDE = new URL('../docs/deploying.md', import.meta.url)

/** The headers that the operator is told to send. Previews and journeys take them from the guide, so it stays true. */
export function documentedHeaders(server: 'app' | 'api' | 'pictures' | 'uploads'): Record<string, string> {
  const block = readFileSync(GUIDE, 'utf8').split(`\`\`\`http ${server}\n`)[1]?.split('\n```')[0]
  if (!block) throw new Error(`docs/deploying.md has no headers for "${server}"`)
  return Object.fromEntries(block.split('\n').map(line => line.split(/: (.*)/)))
}
