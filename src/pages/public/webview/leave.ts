import { navigateBack } from '@/kit/pages'
import { hasHistory, openTab } from '@/tamsel/router'
import { USER_CENTER_PAGE } from '@/tamsel/router/paths'

export const goToUserCentre = () => openTab(USER_CENTER_PAGE)

/** Whoever has no page to go back to ends on the user centre. */
export const resolveWebviewBack = () => (hasHistory() ? navigateBack().catch(goToUserCentre) : goToUserCentre())
