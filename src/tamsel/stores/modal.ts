import { defineStore } from 'pinia'
import { watch } from 'vue'
import { currentPage } from '@/kit/pages'
import { platformName } from '@/tamsel/platform/name'

export type AuthScreen =
  'accountLogin' | 'smsLogin' | 'resetPassword' | 'changeMobile' | 'changePassword' | 'mpAuthorization'

/** Which app-wide popup is open. The uppermost page's frame draws it. */
export const useModalStore = defineStore('modal', {
  state: () => ({
    auth: '' as AuthScreen | '',
    share: false,
    menu: false,
    /** The store-manager verification sheet of the energy activity is open. */
    managerVerification: false,
  }),
  getters: {
    isAnyOpen: ({ auth, share, menu, managerVerification }) => !!auth || share || menu || managerVerification,
  },
})

const signInScreen = (): AuthScreen => (platformName() === 'alipayMiniProgram' ? 'accountLogin' : 'smsLogin')

/** Opens the account popup on a screen; without one, on the platform's way to sign in. The router's `goLogin` opens the login page. */
export const showAuthModal = (screen = signInScreen()) => useModalStore().$patch({ auth: screen })

/** These serve a visitor. The popup's other screens serve a member, and give way to them. */
const VISITOR_SCREENS: (AuthScreen | '')[] = ['accountLogin', 'smsLogin', 'resetPassword']

/** Whoever is about to sign in goes on with what they have typed. */
export function askToSignIn() {
  if (!VISITOR_SCREENS.includes(useModalStore().auth)) showAuthModal()
}

export const closeAuthModal = () => useModalStore().$patch({ auth: '' })
export const showShareModal = () => useModalStore().$patch({ share: true })
export const closeShareModal = () => useModalStore().$patch({ share: false })
export const showMenuTools = () => useModalStore().$patch({ menu: true })
export const closeMenuTools = () => useModalStore().$patch({ menu: false })

/** A popup ends with the turn of the page it was opened on; it would otherwise follow the user to the next one. */
export function closePopupsWithTheirPage() {
  const modal = useModalStore()
  watch(
    currentPage,
    (_page, previous) => {
      if (previous) modal.$patch({ auth: '', share: false, menu: false })
    },
    // Before the next page is built: it may ask for a popup of its own.
    { flush: 'sync' },
  )
}
