import { API_BASE_PATH, DEFAULT_API_HOST } from '@/tamsel/config'
import { joinApiUrl } from '@/tamsel/request/transport'

/** The chat service stays on the host of the build, wherever the other requests have moved. */
export const CHAT_API_BASE = joinApiUrl(DEFAULT_API_HOST, API_BASE_PATH)
