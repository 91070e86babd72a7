import { defineEvent } from '@/kit/events'

/** The editor has written to the address book. A page that holds an address may now hold an outdated one. */
export const ADDRESS_BOOK_CHANGED = defineEvent<{ removedId?: number }>('ADDRESS_BOOK_CHANGED')
