import { navigateBack, reLaunch, switchTab } from '@/kit/pages'
import { hasHistory, reportFailedMove } from '@/tamsel/router'
import { USER_PAGE } from '@/tamsel/router/paths'

export const goToUserCentre = () =>
  switchTab(USER_PAGE)
    .catch(() => reLaunch(USER_PAGE))
    .catch(reportFailedMove)

/** Whoever has no page to go back to ends on the user centre. */
export const leaveWebview = () => (hasHistory() ? navigateBack().catch(goToUserCentre) : goToUserCentre())
