export const MODULE_ID_PATTERN = /^[a-z][a-z0-9-]{0,31}$/

/** The id of "module:<id>", or the empty text. */
export function parseModuleTarget(target: string) {
  const id = /^module:(.*)$/s.exec(target)?.[1] ?? ''
  return MODULE_ID_PATTERN.test(id) ? id : ''
}
