// Until the user has accepted the policies, once, the app reads nothing about them, sends nothing and loads no page.
import { readonly, ref, watch } from 'vue'
import { isFlagStored, offerStorage } from './storage'

const PRIVACY_CONSENT_KEY = 'privacy-consent'

const consent = ref(isFlagStored(PRIVACY_CONSENT_KEY))
export const hasPrivacyConsent = readonly(consent)

export function givePrivacyConsent() {
  consent.value = true
  offerStorage(PRIVACY_CONSENT_KEY, true)
}

/** Runs the task now, or as soon as the consent is given. */
export function withPrivacyConsent(task: () => unknown) {
  if (consent.value) task()
  else watch(consent, task, { once: true })
}
