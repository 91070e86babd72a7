import { computed, nextTick, reactive, shallowReactive, watch } from 'vue'
import { focusWrongField } from '@/kit/fields'
import { textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'

/** Says what is wrong with a field's value; nothing when it is sound. */
export type Rule<Value, Form = unknown> = (value: Value, form: Form) => string | false | undefined
export type Rules<Form> = { [Field in keyof Form]?: Rule<Form[Field], Form>[] }

export const required = (message: string) => (value: unknown) => textOf(value) === '' && message

/** `satisfying(isValidMobile, '手机号码格式不正确')` */
export const satisfying =
  <Value>(isSound: (value: Value) => boolean, message: string) =>
  (value: Value) =>
    !isSound(value) && message

interface FormOptions {
  /** Checks a field as soon as it changes. What is wrong is then said under the fields alone, not in a toast too. */
  live?: boolean
}

/**
 * A form's values with their rules. A field shows no error until a check has found one; from then on it follows what is
 * typed, so it goes as soon as the value is sound.
 */
export function useForm<Values extends object>(
  initial: () => Values,
  rules: Rules<NoInfer<Values>>,
  { live = false }: FormOptions = {},
) {
  type Field = keyof Values
  const form = reactive(initial()) as Values
  const allFields = Object.keys(rules) as Field[]
  const marked = shallowReactive(new Set<Field>())

  function faultOf<Name extends Field>(field: Name) {
    for (const rule of rules[field] ?? []) {
      const fault = rule(form[field], form)
      if (fault) return fault
    }
    return undefined
  }

  const errors = computed(() => {
    const found: Partial<Record<Field, string>> = {}
    for (const field of marked) found[field] = faultOf(field)
    return found
  })

  /**
   * The check behind a button: whether these fields are sound, or all of them. If not, it says what is wrong with the
   * first, by the order of the rules, and takes the user there: to the entry whose `name` is the field's, or else to
   * the first that shows an error.
   */
  function validate(...fields: Field[]) {
    const asked = fields.length > 0 ? fields : allFields
    for (const field of asked) faultOf(field) ? marked.add(field) : marked.delete(field)
    const wrong = asked.find(field => marked.has(field))
    if (wrong === undefined) return true
    if (!live) toast(faultOf(wrong) ?? '')
    void nextTick(() => focusWrongField(String(wrong)))
    return false
  }

  /** Takes these fields back to how they began, or all of them. */
  function reset(...fields: Field[]) {
    const values = initial()
    for (const field of fields.length > 0 ? fields : (Object.keys(values) as Field[])) {
      form[field] = values[field]
      marked.delete(field)
    }
  }

  for (const field of live ? allFields : []) {
    watch(
      () => form[field],
      () => marked.add(field),
      { flush: 'sync' },
    )
  }

  return { form, errors, validate, reset }
}
