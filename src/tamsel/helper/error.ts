import { KitError } from '@/kit/error'

/** Worded for developers: "Cannot read properties of null", "request:fail timeout". */
const TECHNICAL_ERRORS = [TypeError, RangeError, ReferenceError, SyntaxError, URIError, DOMException, KitError]

/** What the user is told of an error: its own words if they were written for a user, else the fallback. */
export const errorText = (error: unknown, fallback: string) =>
  (error instanceof Error && !TECHNICAL_ERRORS.some(kind => error instanceof kind) && error.message) || fallback
