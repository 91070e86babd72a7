import { watch } from 'vue'
import { type Rules, useForm } from '@/tamsel/composables/use-form'

/** A form whose fields are checked as soon as they change. */
export function useAuthForm<Values extends object>(initial: Values, rules: Rules<NoInfer<Values>>) {
  const { form, errors, validate } = useForm(() => initial, rules)
  for (const field in initial) {
    watch(
      () => form[field],
      () => validate(field),
    )
  }
  return { form, errors, validate }
}
