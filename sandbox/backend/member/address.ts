/*
 * Lets members keep their delivery addresses. Each operation fetches the member's own book and
 * changes it in place, so an id from another member's book is simply not found. Create and update
 * share the same field checks and then settle which address is the default.
 */
import type { Address, AddressDraft } from '@/tamsel/api/member/address'
import { memberSeed, memberState } from '../core/accounts'
import { type Call, defineArea, findById, refuse } from '../core/area'
import { nextId } from '../core/world'
import { districtName } from '../system/area'

/** A member's address book. At most one address has `defaultStatus` true. */
export const addressesOf = memberState((world, member) => memberSeed<Address>(world, member, 'addresses'))

const ownAddress = (book: Address[], id: unknown) => findById(book, id) ?? refuse(1004004000, '用户收件地址不存在')

/**
 * Returns only the listed fields, so an `id` in the body never reaches the stored address through
 * here.
 */
function checked({ name, mobile, areaId, detailAddress, defaultStatus }: AddressDraft): Omit<Address, 'id'> {
  const areaName = districtName(areaId)
  if (!name) refuse(400, '收件人名称不能为空')
  if (!mobile) refuse(400, '手机号不能为空')
  if (!areaId || !areaName) refuse(400, '请选择所在地区')
  if (!detailAddress) refuse(400, '收件详细地址不能为空')
  return { name, mobile, areaId, areaName, detailAddress, defaultStatus: defaultStatus === true }
}

/**
 * Saving an address that is not the default leaves the others alone, so a book may have no
 * default.
 */
function keepOneDefault(book: Address[], saved: Address) {
  if (saved.defaultStatus) for (const address of book) address.defaultStatus = address === saved
}

export default defineArea({
  operations: {
    'GET /member/address/list': ({ world, member }) => addressesOf(world, member),

    'GET /member/address/get': ({ world, member, query }) => ownAddress(addressesOf(world, member), query.id),

    'POST /member/address/create'({ world, member, body }: Call<AddressDraft>) {
      const book = addressesOf(world, member)
      const address = { ...checked(body), id: nextId(world) }
      book.unshift(address)
      keepOneDefault(book, address)
      return address.id
    },

    'PUT /member/address/update'({ world, member, body }: Call<AddressDraft & { id: number }>) {
      const book = addressesOf(world, member)
      keepOneDefault(book, Object.assign(ownAddress(book, body.id), checked(body)))
      return true
    },

    'DELETE /member/address/delete'({ world, member, query }) {
      const book = addressesOf(world, member)
      // `ownAddress` refuses an unknown id first; otherwise `indexOf` would give -1 and `splice`
      // would remove the last address.
      book.splice(book.indexOf(ownAddress(book, query.id)), 1)
      return true
    },
  },
})
