/*
 * Turns a `post` function supplied by the caller into methods that steer the backend from a test,
 * each of them sending its input as JSON through `control`.
 */
import type { Fault, LoggedCall } from './faults'

type Post = (path: string, body: string) => Promise<{ status: number; text: string }>

/** The stand-in's controls, the same in unit tests and in browser tests. */
export function backendControls(post: Post) {
  /** Runs a control that an area declares. */
  async function control<Result = unknown>(name: string, input: object = {}): Promise<Result> {
    const { status, text } = await post(`/__sandbox/${name}`, JSON.stringify(input))
    // Thrown before parsing, so a failed control shows its name and raw answer.
    if (status !== 200) throw new Error(`The control "${name}" answered ${status}: ${text}`)
    return JSON.parse(text)
  }

  return {
    control,
    // A given fault replaces the default as a whole: `{ delayMs: 500 }` has no status, so the work
    // is done and the answer merely comes late.
    fail: (path: string, fault: Omit<Fault, 'path'> = { status: 0 }) => control('fail', { path, ...fault }),
    mend: () => control('mend'),
    setHostOnline: (host: string, online: boolean) => control('setHostOnline', { host, online }),
    silenceHost: (host: string) => control('silenceHost', { host }),
    stepTime: (ms: number) => control('stepTime', { ms }),
    // `JSON.stringify` drops an undefined `path`, and the control then returns the calls of all
    // paths.
    calls: (path?: string) => control<LoggedCall[]>('calls', { path }),
    expireTokens: (refreshTokensToo = false) => control('expireTokens', { refreshTokensToo }),
    openSession: (memberId?: number | string) =>
      control<{ userId: number; accessToken: string; refreshToken: string; expiresTime: number }>('openSession', {
        memberId,
      }),
  }
}
