/*
 * Defines the flat six-field form of a sender or recipient, and makes one from an address book
 * entry, whose region is a single text. An entry with a gap throws a message that sends the user
 * back to the address book.
 */
import type { Address } from '@/tamsel/api/member/address'
import { textOf } from '@/tamsel/helper/text'

export const SHIPMENT_ADDRESS_FIELDS = ['name', 'mobile', 'province', 'city', 'district', 'address'] as const

/** A sender or a recipient. */
export type ShipmentParty = Record<(typeof SHIPMENT_ADDRESS_FIELDS)[number], string>

type AddressBookEntry = Partial<Pick<Address, 'name' | 'mobile' | 'areaName' | 'detailAddress'>>

export function addressBookEntryToParty(entry: AddressBookEntry): ShipmentParty {
  // Any run of whitespace separates the parts. Exactly three are needed: a fourth would leave it
  // unclear which part is the district.
  const [province, city, district, ...surplus] = textOf(entry.areaName).split(/\s+/)
  if (!province || !city || !district || surplus.length > 0) throw new Error('请在地址簿中补全省市区')
  const [name, mobile, address] = [entry.name, entry.mobile, entry.detailAddress].map(textOf)
  if (!name || !mobile || !address) throw new Error('请在地址簿中补全姓名、手机号和详细地址')
  return { name, mobile, province, city, district, address }
}

export const partyAddressText = ({ province, city, district, address }: ShipmentParty) =>
  [province, city, district, address].map(textOf).join('')
