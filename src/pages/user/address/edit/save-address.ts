import { type AddressDraft, createAddress, getAddressList, updateAddress } from '@/tamsel/api/member/address'
import { answerOf, dataOf, isSettled, isSuccess } from '@/tamsel/request'
import { type AddressForm, addressDraft, addressForm } from './form'

const FIELDS = ['name', 'mobile', 'areaId', 'detailAddress'] as const

/**
 * Saves one form, however often it is tried; resolves whether it worked. A new address whose answer was lost may stand in
 * the address book. The next try looks for it there, and changes that one.
 */
export function addressSaver() {
  let unanswered: AddressDraft | undefined

  return async (form: AddressForm) => {
    if (unanswered) {
      const sent = unanswered
      const book = await dataOf(getAddressList())
      if (!book) return false
      form.id = book.map(addressForm).find(address => FIELDS.every(field => address[field] === sent[field]))?.id
      unanswered = undefined
    }
    const draft = addressDraft(form)
    if (form.id) return isSuccess(await answerOf(updateAddress({ ...draft, id: form.id })))
    const answer = await answerOf(createAddress(draft))
    if (!isSettled(answer)) unanswered = draft
    return isSuccess(answer)
  }
}
