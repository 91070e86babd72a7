import type { PageResult } from '@/tamsel/request'

/** An exact amount: a decimal text, now and then a number. Cut and compare it as text, never calculate with floats. */
export type Decimal = string | number

/** A time stamp, a date text, or a local time as [year, month from 1, day, hour, minute, second]. */
export type BackendTime = number | string | number[]

/** Some operations answer a bare list on one backend version and a page on another. */
export type ListOrPage<Item> = Item[] | PageResult<Item>
