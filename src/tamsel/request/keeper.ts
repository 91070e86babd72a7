import type { Answer, Id, SessionTokens } from './types'

/** Whoever holds the member's session. The stores stand on the request layer, so it is handed them instead. */
export interface SessionKeeper {
  isLogin(): boolean
  /** Nothing while logged out, and until the member's record has been loaded. */
  memberId(): Id | undefined
  /** Learns at once what another tab has done to the session. The browser may tell later. */
  followOtherTabs(): void
  /** Opens the login popup. */
  askToSignIn(): void
  keepTokens(tokens: SessionTokens & { userId?: Id }): void
  /** Somebody has just signed in. */
  welcome(): void
  /** Asks the backend for new tokens. */
  refresh(refreshToken: string): Promise<Answer>
  end(): void
}

let keeper: SessionKeeper | undefined

export function setSessionKeeper(given: SessionKeeper) {
  keeper = given
}

export function sessionKeeper() {
  if (!keeper) throw new Error('A request was made before connectSession')
  return keeper
}
