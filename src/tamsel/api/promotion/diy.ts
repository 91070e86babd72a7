import { SILENT } from '@/tamsel/api/options'
import { type Id, request } from '@/tamsel/request'

export interface DiyBackground {
  /** "img" for `bgImg`; anything else for `bgColor`. */
  bgType?: string
  bgColor?: string
  bgImg?: string
}

/** The box of a block. Lengths are px. */
export interface DiyBlockStyle extends DiyBackground {
  marginTop?: number
  marginRight?: number
  marginBottom?: number
  marginLeft?: number
  padding?: number
}

/** One block of a page. `id` is the block's type, which decides what else `property` holds. */
export interface DiyComponent {
  id: string
  property: { style?: DiyBlockStyle; [field: string]: unknown }
}

export interface TabBarItem {
  text: string
  url?: string | null
  iconUrl?: string
  activeIconUrl?: string
  badge?: string | number
  dot?: boolean
  /** `type` "MODULE" opens the native module `moduleCode`. */
  action?: { type?: string; moduleCode?: string }
}

export const TAB_BAR_MODE = { CENTER_ITEM: 2 } as const

export interface TabBarConfig {
  items?: TabBarItem[]
  mode?: number
  theme?: string
  style?: DiyBackground
  badgeStyle?: Record<string, string | number>
}

export interface DiyTemplatePage {
  style?: Record<string, unknown>
  data?: DiyComponent[]
}

/** A template as the backend answers it. */
export interface DiyTemplateRecord {
  id: Id
  name: string
  property?: { tabBar?: TabBarConfig }
  home?: DiyTemplatePage
  user?: DiyTemplatePage
}

/** A template as the app keeps it between runs. */
export interface DiyTemplate extends Pick<DiyTemplateRecord, 'home' | 'user'> {
  basic: { tabbar?: TabBarConfig; theme?: string }
}

export interface DiyNavigationItem {
  /** "text", "image" or "search". */
  type: string
  text?: string
  textColor?: string
  imgUrl?: string
  url?: string
  placeholder?: string
  placeholderPosition?: string
  borderRadius?: number
  backgroundColor?: string
  showScan?: boolean
}

export interface DiyNavigationBar {
  /** "normal" stands above the page; any other bar lies over its top. */
  styleType?: string
  type?: string
  color?: string
  src?: string
  list?: DiyNavigationItem[]
  showType?: string
  alwaysShow?: number
}

export interface DiyPage {
  id: Id
  name: string
  property?: {
    components?: DiyComponent[]
    navigationBar?: DiyNavigationBar
    page?: { backgroundColor?: string; backgroundImage?: string }
  }
}

export const getUsedDiyTemplate = () =>
  request<DiyTemplateRecord | null>({ url: '/promotion/diy-template/used', custom: SILENT })

export const getDiyTemplate = (id: Id) =>
  request<DiyTemplateRecord | null>({ url: '/promotion/diy-template/get', params: { id }, custom: SILENT })

export const getDiyPage = (id: Id) => request<DiyPage>({ url: '/promotion/diy-page/get', params: { id } })
