import { onMemberChange } from './on-member-change'

/**
 * For what a member has typed or chosen: it goes when they log out, here or in another tab, and when another member
 * signs in. A session that has ended by itself takes nothing, and what a visitor has typed outlives their sign-in.
 */
export const onSignOut = (forget: () => unknown) => onMemberChange(hasLeft => hasLeft && forget())
