// jsdom lacks the streams that every browser has, and the stand-in backend answers with them.
import { ReadableStream } from 'node:stream/web'

Object.assign(globalThis, { ReadableStream })
