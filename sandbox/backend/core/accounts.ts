import { randomUUID } from 'node:crypto'
import memberSeeds from '../../data/members.json' with { type: 'json' }
import people from '../../data/people.json' with { type: 'json' }
import { findById } from './area'
import { PICTURE_HOST } from './hosts'
import { seeded } from './seed'
import { type World, worldState } from './world'

/** The heart of an account. Areas keep their own records of a member (cart, addresses) and seed them by `memberSeed`. */
export interface Member {
  id: number | string
  /** The member record as the app is given it. */
  user: {
    id: number | string
    nickname: string
    avatar: string
    mobile: string
    /** Amounts move through `assets/book`. */
    readonly point: number
    readonly energyAssets: { readonly computeAvailable: string }
    readonly earning: { readonly diamond: number }
    [field: string]: unknown
  }
  password: string | null
  disabled: boolean
  readonly wallet: { readonly balance: number }
}

/** Those whom the test members meet in teams, plazas and lookups. They own nothing yet, and sign in by SMS code. */
const bystanders = people.map(({ id, nickname, avatar, storeManager = false }) => ({
  user: {
    id,
    nickname,
    avatar: `https://${PICTURE_HOST}/avatars/${avatar}.webp`,
    mobile: `137000${id}`,
    point: 0,
    tid: '1',
    userInviteCode: `V${id}`,
    storeManager,
    energyAssets: { computeAvailable: '0' },
    earning: { diamond: 0 },
    verification: { password: false, realName: true },
  },
  password: null,
  disabled: false,
  wallet: { balance: 0 },
}))

export const members = worldState<Member[]>(world =>
  seeded<Member[]>(world, [...memberSeeds, ...bystanders]).map(({ user, password, disabled, wallet }) => ({
    id: user.id,
    user,
    password,
    disabled,
    wallet,
  })),
)

/** The member that a control names; 10001 when it names none. */
export function memberNamed(world: World, memberId: Member['id'] = 10001) {
  const member = findById(members(world), memberId)
  if (!member) throw new Error(`There is no member ${memberId}`)
  return member
}

/** A fresh copy of one list of a member's seed record, such as "cart"; empty for members who have none. */
export function memberSeed<Item>(world: World, member: Member, list: keyof (typeof memberSeeds)[number]): Item[] {
  return seeded<Item[]>(world, memberSeeds.find(({ user }) => user.id === member.id)?.[list] ?? [])
}

/** Like `worldState`, once per member: `const cartOf = memberState((world, member) => …)`. */
export function memberState<State>(create: (world: World, member: Member) => State) {
  const states = new WeakMap<Member, State>()
  return (world: World, member: Member) => {
    if (!states.has(member)) states.set(member, create(world, member))
    return states.get(member) as State
  }
}

interface Session {
  member: Member
  accessToken: string
  refreshToken: string
  expiresTime: number
}

export const sessions = worldState(() => ({ open: new Set<Session>(), accessTokenLifeMs: 30 * 24 * 3_600_000 }))

export function openSession(world: World, member: Member) {
  const { open, accessTokenLifeMs } = sessions(world)
  const tokens = { accessToken: randomUUID(), refreshToken: randomUUID(), expiresTime: world.now() + accessTokenLifeMs }
  open.add({ member, ...tokens })
  return { userId: member.id, ...tokens }
}

/** Ends the session that has this access or refresh token, and says whose it was. */
export function closeSession(world: World, token: string | undefined) {
  const { open } = sessions(world)
  const session = [...open].find(({ accessToken, refreshToken }) => token === accessToken || token === refreshToken)
  if (session) open.delete(session)
  return session?.member
}

export const bearerToken = (request: Request) => request.headers.get('authorization')?.replace(/^Bearer\s*/, '')

export function memberOfToken(world: World, token: string | undefined) {
  const session = [...sessions(world).open].find(({ accessToken }) => accessToken === token)
  return session && session.expiresTime > world.now() ? session.member : undefined
}
