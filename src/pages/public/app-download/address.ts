export function parseAddress(value: unknown) {
  try {
    return new URL(String(value))
  } catch {
    return undefined
  }
}

export const hasCredentials = ({ username, password }: URL) => !!(username || password)
