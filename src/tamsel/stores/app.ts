import { defineStore } from 'pinia'
import { type DiyTemplate, getDiyTemplate, getUsedDiyTemplate } from '@/tamsel/api/promotion/diy'
import { FILE_CDN, ICP_NUMBER, IMAGE_HOST, OPERATOR_LINE } from '@/tamsel/config'
import { getH5BaseUrl } from '@/tamsel/platform/runtime-config'
import { answerOf, type Id, isSuccess } from '@/tamsel/request'
import { persisted, shapedLike } from './persisted'

const APP_LOGO = `${IMAGE_HOST}/static/mall-assets-v20260908/20260908/app-logo.png`

const builtInInfo = () => ({
  name: 'Voltara',
  logo: APP_LOGO,
  version: '2026.07',
  copyright: OPERATOR_LINE,
  copytime: ICP_NUMBER,
  cdnurl: FILE_CDN,
  filesystem: 'qcloud',
})

const posterBackground = (kind: string) => `${IMAGE_HOST}/static/img/shop/config/${kind}-poster-bg.png`

const defaultPlatformConfig = (linkAddress: string) => ({
  share: {
    methods: ['forward', 'poster', 'link'],
    linkAddress,
    posterInfo: {
      user_bg: posterBackground('user'),
      goods_bg: posterBackground('goods'),
      groupon_bg: posterBackground('groupon'),
    },
    forwardInfo: { title: 'Voltara', image: APP_LOGO, desc: '便捷的生活服务与品质商城' },
  },
  bind_mobile: 0,
})

const emptyTemplate = (): DiyTemplate => ({ basic: {}, home: { style: {}, data: [] }, user: { style: {}, data: [] } })

const initialState = () => ({
  /** The query for the tab page being opened, which cannot take one in its address. */
  paramsForTabbar: {} as Record<string, string>,
  info: builtInInfo(),
  platform: defaultPlatformConfig(getH5BaseUrl()),
  template: emptyTemplate(),
})

/** What the app knows about itself. It is persisted, so the last template is there before `initApp` has run. */
export const useAppStore = defineStore('app', {
  state: initialState,

  actions: {
    applyLocalDefaults() {
      this.info = builtInInfo()
      this.platform = defaultPlatformConfig(getH5BaseUrl())
    },

    /** Unless it resolves "loaded", the last template stays. */
    async loadTemplate(templateId?: Id) {
      const answer = await answerOf(templateId ? getDiyTemplate(templateId) : getUsedDiyTemplate())
      if (!answer) return 'unanswered'
      const loaded = isSuccess(answer) && answer.data
      if (!loaded) return 'missing'
      const { basic } = this.template
      const tabbar = loaded.property?.tabBar
      this.template = {
        basic: tabbar ? { tabbar, theme: tabbar.theme || basic.theme } : basic,
        home: loaded.home,
        user: loaded.user,
      }
      return 'loaded'
    },

    setParamsForTabbar(params: Record<string, string> = {}) {
      this.paramsForTabbar = params
    },

    clearParamsForTabbar() {
      this.paramsForTabbar = {}
    },
  },

  // The template's pages come in several forms, and whoever draws one checks it.
  persist: persisted('app-store', stored => shapedLike({ ...initialState(), template: { basic: {} } }, stored)),
})
