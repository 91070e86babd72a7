import { KitError } from '@/kit/error'

/** A fault of our own code, or of data that it did not expect: "Cannot read properties of null". */
export const isScriptError = (error: unknown) =>
  [TypeError, RangeError, ReferenceError, SyntaxError, URIError].some(kind => error instanceof kind)

/** A failure of the phone may have been given a `message` for the user: "未获得相册权限". */
const isWordedForDevelopers = (error: Error) =>
  isScriptError(error) || error instanceof DOMException || (error instanceof KitError && error.message === error.errMsg)

/** What the user is told of an error: its own words if they were written for a user, else the fallback. */
export const errorText = (error: unknown, fallback: string) =>
  (error instanceof Error && !isWordedForDevelopers(error) && error.message) || fallback
