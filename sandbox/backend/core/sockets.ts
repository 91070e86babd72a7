// The push connections of the stand-in. The server that holds the real sockets hands each one over as a `PushLine`.
import { type Member, memberOfToken } from './accounts'
import { type World, worldNamed, worldState } from './world'

export interface PushLine {
  send(text: string): void
  cut(): void
}

export const pushLines = worldState(() => ({ open: new Map<PushLine, Member>(), isDown: false }))

/** Nothing when the handshake is refused; otherwise how to enter the line, which in turn gives how to leave. */
export function admitSocket(address: URL, worldName: string | undefined) {
  const world = worldNamed(worldName)
  const { open, isDown } = pushLines(world)
  const member = memberOfToken(world, address.searchParams.get('token') ?? undefined)
  if (!member || isDown || !address.pathname.endsWith('/infra/ws')) return undefined
  return (line: PushLine) => {
    open.set(line, member)
    return () => open.delete(line)
  }
}

export function push(world: World, member: Member, type: string, content: unknown) {
  const text = JSON.stringify({ type, content: JSON.stringify(content) })
  for (const [line, holder] of pushLines(world).open) if (holder === member) line.send(text)
}
