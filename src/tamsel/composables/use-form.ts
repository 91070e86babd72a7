import { computed, nextTick, reactive, shallowRef } from 'vue'
import { focusWrongField } from '@/kit/fields'
import { textOf } from '@/tamsel/helper/text'

/** Says what is wrong with a field's value; nothing when it is sound. */
export type Rule<Value, Form = unknown> = (value: Value, form: Form) => string | false | undefined
export type Rules<Form> = { [Field in keyof Form]?: Rule<Form[Field], Form>[] }

export const required = (message: string) => (value: unknown) => textOf(value) === '' && message

/** `satisfying(isMobileNumber, '手机号码格式不正确')` */
export const satisfying =
  <Value>(isSound: (value: Value) => boolean, message: string) =>
  (value: Value) =>
    !isSound(value) && message

/**
 * A form's values with their rules. A field shows no error until it has been validated; from then on its error
 * follows what is typed, so it goes as soon as the value is sound.
 */
export function useForm<Values extends object>(initial: () => Values, rules: Rules<NoInfer<Values>>) {
  type Field = keyof Values
  const form = reactive(initial()) as Values
  const allFields = Object.keys(rules) as Field[]
  const validated = shallowRef<Field[]>([])

  function faultOf<Name extends Field>(field: Name) {
    for (const rule of rules[field] ?? []) {
      const fault = rule(form[field], form)
      if (fault) return fault
    }
    return undefined
  }

  const errors = computed(() => {
    const found: Partial<Record<Field, string>> = {}
    for (const field of allFields) if (validated.value.includes(field)) found[field] = faultOf(field)
    return found
  })

  /**
   * Whether these fields are sound. Without any it is the check of a submit: it asks all, and takes the user to the
   * first that is wrong. That is the first to show its `error`, or else the entry whose `name` is the field's.
   */
  function validate(...fields: Field[]) {
    const asked = fields.length > 0 ? fields : allFields
    validated.value = [...new Set([...validated.value, ...asked])]
    const wrong = asked.find(faultOf)
    if (wrong && fields.length === 0) void nextTick(() => focusWrongField(String(wrong)))
    return !wrong
  }

  function reset() {
    Object.assign(form, initial())
    validated.value = []
  }

  /** In the order of the rules, for a form that says its error in a toast. */
  const firstError = computed(() => allFields.map(field => errors.value[field]).find(Boolean))

  return { form, errors, firstError, validate, reset }
}
