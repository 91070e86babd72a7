// What is stored may come from an older release or be damaged. It is checked once, as it is read back: a store that
// took it as it came would fail every tab page, at every start.
import { peekStorage } from '@/kit/storage'
import { fieldsOf, isRecord, withoutNullRows } from '@/tamsel/helper/record'

type Fields = Record<string, unknown>

const kindOf = (value: unknown) => (value === null ? 'null' : Array.isArray(value) ? 'list' : typeof value)

/** The stored fields, with the default in place of each that is absent or of another kind, at any depth. */
export function shapedLike(defaults: Fields, stored: Fields): Fields {
  const fields = Object.entries(defaults).map(([name, standard]) => {
    if (isRecord(standard)) return [name, shapedLike(standard, fieldsOf(stored[name]))]
    return [name, kindOf(stored[name]) === kindOf(standard) ? stored[name] : standard]
  })
  return { ...stored, ...Object.fromEntries(fields) }
}

/** A store's `persist` option. `restore` makes its state of whatever fields are found under the key. */
export const persisted = (key: string, restore: (stored: Fields) => Fields) => ({
  key,
  serializer: { serialize: JSON.stringify, deserialize: () => restore(fieldsOf(withoutNullRows(peekStorage(key)))) },
})
