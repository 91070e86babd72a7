import type { MiniProgramName } from '@/kit/host'
import type { PlatformName } from '@/tamsel/platform/name'
import { recall } from './memory'

export const MINI_PROGRAMS: MiniProgramName[] = ['WechatMiniProgram', 'alipayMiniProgram']

/** The platforms on which something stands around the app, and not just a browser. */
export const HOSTED: PlatformName[] = ['App', ...MINI_PROGRAMS]

/** "plainBrowser" is another way to say "H5". */
export const playedPlatform = () => recall<PlatformName>('platform', recall('plainBrowser', false) ? 'H5' : 'App')

export const playedMiniProgram = () => MINI_PROGRAMS.find(name => name === playedPlatform())
