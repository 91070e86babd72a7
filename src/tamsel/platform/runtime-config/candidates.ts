import { httpRequest } from '@/kit/network'

/** The first base after the current one, going round, that has not been tried. */
export function nextApiBaseCandidate(candidates: string[], current: string, tried: string[]) {
  const unique = [...new Set(candidates)]
  const start = unique.indexOf(current) + 1
  return (
    [...unique.slice(start), ...unique.slice(0, start)].find(base => base !== current && !tried.includes(base)) ?? null
  )
}

/** Any answer below 500 shows that a backend is there. */
export function isApiBaseHealthy(base: string, timeout: number) {
  return httpRequest({ url: `${base.replace(/\/+$/, '')}/`, method: 'HEAD', timeout }).then(
    ({ statusCode }) => statusCode >= 200 && statusCode < 500,
    () => false,
  )
}

/** One after another and the active base first, so that a healthy line costs a single request. */
export async function firstHealthyApiBase(
  candidates: string[],
  active: string,
  probe: (base: string) => Promise<boolean>,
) {
  for (const base of new Set(candidates.includes(active) ? [active, ...candidates] : candidates)) {
    if (await probe(base).catch(() => false)) return base
  }
  return null
}
