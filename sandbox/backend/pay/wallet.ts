import Big from 'big.js'
import type { Id } from '@/tamsel/request'
import { type Member, members } from '../core/accounts'
import { defineArea, findById } from '../core/area'
import type { World } from '../core/world'

/** An amount of each thing that a member pays with. */
export interface Assets {
  /** Fen. */
  balance: number
  beans: number
  /** A decimal. */
  compute: string
}

export const NO_ASSETS: Assets = { balance: 0, beans: 0, compute: '0' }

export const assetsOf = ({ wallet, user }: Member): Assets => ({
  balance: wallet.balance,
  beans: user.earning.diamond,
  compute: user.energyAssets.computeAvailable,
})

export function setAssets({ wallet, user }: Member, { balance, beans, compute }: Assets) {
  wallet.balance = balance
  user.earning.diamond = beans
  user.energyAssets.computeAvailable = compute
}

const combine = (sign: 1 | -1) => (one: Assets, other: Assets) => ({
  balance: one.balance + sign * other.balance,
  beans: one.beans + sign * other.beans,
  compute: Big(other.compute).times(sign).plus(one.compute).toFixed(),
})

export const plus = combine(1)
export const minus = combine(-1)

export const credit = (member: Member, amounts: Partial<Assets>) =>
  setAssets(member, plus(assetsOf(member), { ...NO_ASSETS, ...amounts }))

/** The member that a control names; 10001 when it names none. */
export function memberNamed(world: World, memberId: Id = 10001) {
  const member = findById(members(world), memberId)
  if (!member) throw new Error(`There is no member ${memberId}`)
  return member
}

export default defineArea({
  operations: {
    'GET /pay/wallet/get': ({ member }) => member.wallet,
  },

  controls: {
    /** Tells a member's balance, beans and compute, after setting those that are given. */
    assets(world, { memberId, ...amounts }: Partial<Assets> & { memberId?: Id }) {
      const member = memberNamed(world, memberId)
      setAssets(member, { ...assetsOf(member), ...amounts })
      return assetsOf(member)
    },
  },
})
