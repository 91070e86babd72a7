/*
 * Keeps each member's book of saved top-up accounts and lets them list, save and delete entries.
 * The handlers change the array from `savedAccountsOf` in place, so others that read the same book
 * see the changes.
 */
import type { RechargeAccount } from '@/tamsel/api/recharge/account'
import seeds from '../../data/recharge.json' with { type: 'json' }
import { memberState } from '../core/accounts'
import { type Call, defineArea, findById, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { nextId } from '../core/world'

type Saved = RechargeAccount & { id: number }

export const savedAccountsOf = memberState((world, member) =>
  seeded<Saved[]>(world, member.id === seeds.memberId ? seeds.savedAccounts : []),
)

/**
 * The search covers only the caller's own book, so another member's id is answered as one that
 * does not exist.
 */
const ownAccount = (book: Saved[], id: unknown) => findById(book, id) ?? refuse(1020004000, '常用账户不存在')

export default defineArea({
  operations: {
    'GET /recharge/account/list': ({ world, member, query }) =>
      savedAccountsOf(world, member).filter(({ type }) => type === Number(query.type)),

    'POST /recharge/account/save'({ world, member, body: { id, ...fields } }: Call<RechargeAccount>) {
      const book = savedAccountsOf(world, member)
      if (!fields.account) refuse(400, '充值账号不能为空')
      const twin = book.find(({ type, account }) => type === fields.type && account === fields.account)
      // With entries 5 (account A) and 6 (account B), saving B without an id updates 6, while
      // saving B under id 5 is refused, since the twin is then a different entry.
      const known = id ? ownAccount(book, id) : twin
      if (twin && twin !== known) refuse(1020004001, '该账户已在常用账户中')
      if (known) Object.assign(known, fields)
      else book.unshift({ ...fields, id: nextId(world) })
      return true
    },

    'POST /recharge/account/delete'({ world, member, body }: Call<{ id: string }>) {
      const book = savedAccountsOf(world, member)
      book.splice(book.indexOf(ownAccount(book, body.id)), 1)
      return true
    },
  },
})
