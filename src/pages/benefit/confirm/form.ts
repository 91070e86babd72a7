// The checkout form, whose fields the backend defines for each product.
import type { BenefitFormField } from '@/tamsel/api/benefit'
import { isValidMobile, textOf } from '@/tamsel/helper/text'

export type FormValues = Record<string, string | undefined>

const KNOWN_TYPES = ['PHONE', 'TEXT', 'SELECT']

/**
 * Compared as text, since the backend may send a number as an option's value. Gives -1 for no
 * match and for a field without options.
 */
export const optionIndex = ({ options }: BenefitFormField, value: string) =>
  options?.findIndex(option => String(option.value) === value) ?? -1

/**
 * The order counts: an unknown type is a fault even when empty, and an empty value is settled
 * before the checks of format, length and options, so an optional field can be left blank.
 */
function faultOf(field: BenefitFormField, value: string) {
  const { type, label, required, maxLength } = field
  if (!KNOWN_TYPES.includes(type)) return '商品资料配置暂不支持，请联系客服'
  if (!value) return required ? `请填写${label}` : undefined
  if (type === 'PHONE' && !isValidMobile(value)) return `请填写正确的${label}`
  if (maxLength && value.length > maxLength) return `${label}最多${maxLength}字`
  return type === 'SELECT' && optionIndex(field, value) < 0 ? `请选择有效的${label}` : undefined
}

/** The first fault, with its field's key; nothing for a sound form. */
export function validateBenefitForm(fields: readonly BenefitFormField[], values: FormValues) {
  return fields
    .map(field => ({ key: field.key, text: faultOf(field, textOf(values[field.key])) ?? '' }))
    .find(({ text }) => text)
}

/**
 * Built from the fields and not from the values, so leftovers under other keys are not sent.
 */
export const benefitFormValues = (fields: readonly BenefitFormField[], values: FormValues) =>
  Object.fromEntries(fields.map(({ key }) => [key, textOf(values[key])]))
