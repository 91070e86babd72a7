// The backend's days and hours are those of China, UTC+8, on whatever machine it runs.
const DAY_MS = 86_400_000
const UTC_8_MS = 8 * 3_600_000

/** "2026-03-01 19:30:05" */
export const clockText = (time: number) => new Date(time + UTC_8_MS).toISOString().slice(0, 19).replace('T', ' ')

/** The other way round, in ms. */
export const timeOf = (text: string) => Date.parse(`${text.replace(' ', 'T')}+08:00`)

/** The midnight with which a day began, or one so many days later. */
export const midnight = (time: number, days = 0) => time - ((time + UTC_8_MS) % DAY_MS) + days * DAY_MS

/** "09:30" on the day of a time. */
export const clockOn = (time: number, clock: string) => timeOf(`${clockText(time).slice(0, 10)} ${clock}`)
