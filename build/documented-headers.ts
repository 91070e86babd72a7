import { readFileSync } from 'node:fs'

const CONFIGURATION = new URL('../docs/nginx.conf', import.meta.url)

/** What the operator's servers are told to send always. Previews and journeys send the same, so the guide stays true. */
export function documentedHeaders(server: 'h5' | 'api' | 'img' | 'storage') {
  const servers = readFileSync(CONFIGURATION, 'utf8').split('\nserver {')
  const headers = servers
    .find(lines => lines.includes(`server_name ${server}.`))
    ?.matchAll(/add_header (\S+) "?(.*?)"? always;/g)
  if (!headers) throw new Error(`docs/nginx.conf has no server "${server}"`)
  return Object.fromEntries([...headers].map(([, name, value]) => [name, value]))
}
