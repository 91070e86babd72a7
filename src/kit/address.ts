import { hostFiles } from './host/files'

const MADE_UP_HOST = /^(https|wss):\/\/((?:[a-z0-9-]+\.)*voltara\.example)(?=$|[/?#])\/?/i

/**
 * The address to really load. Development uses made-up hosts such as "https://img.voltara.example", so that every
 * check for https and wss stays as strict as in production; they are served by the page's own origin. Call this at
 * the last moment, after all checks, and never store what it gives. A file on the phone gets the address under
 * which the host shows it to the web view. Any other address comes back unchanged.
 */
export function localAddress(url: string) {
  if (url.startsWith('file:')) return hostFiles()?.toWebUrl(url) ?? url
  return url.replace(MADE_UP_HOST, (_match, scheme: string, host: string) => {
    const origin = scheme.toLowerCase() === 'wss' ? location.origin.replace(/^http/, 'ws') : location.origin
    return `${origin}/__hosts/${host.toLowerCase()}/`
  })
}

/** Parsed as the browser would, so that blanks and control characters cannot hide a scheme. */
export const protocolOf = (url: string) => {
  try {
    return new URL(url).protocol
  } catch {
    return ''
  }
}

export const isWebAddress = (url: string) => ['http:', 'https:'].includes(protocolOf(url))
