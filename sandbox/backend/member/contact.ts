// How a member can be reached. Lookups, team cards and the plaza all show this one record.
import type { ContactProfile } from '@/tamsel/api/member/profile'
import memberSeeds from '../../data/members.json' with { type: 'json' }
import people from '../../data/people.json' with { type: 'json' }
import { memberState } from '../core/accounts'
import { type Call, defineArea, findById } from '../core/area'

export const contactOf = memberState((_world, { id }): ContactProfile => {
  // The entry in `people` wins; the contact in the member seeds is read only when there is none.
  const seed: Partial<ContactProfile> | undefined =
    findById(people, id) ?? memberSeeds.find(({ user }) => user.id === id)?.contact
  // A new object is built so that a later save changes this record and not the imported seed data.
  return { wechat: seed?.wechat ?? '', qq: seed?.qq ?? '' }
})

export default defineArea({
  operations: {
    'GET /member/user-profile/contact/get': ({ world, member }) => contactOf(world, member),

    'PUT /member/user-profile/contact/save'({ world, member, body: { wechat, qq } }: Call<ContactProfile>) {
      // Writes into the shared record, so lookups show the new contact at once.
      Object.assign(contactOf(world, member), { wechat, qq })
      return true
    },
  },
})
