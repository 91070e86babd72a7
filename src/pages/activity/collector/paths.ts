export const LEVELS_PAGE = '/pages/activity/collection'
export const JOIN_PAGE = '/pages/activity/collection-confirm'
export const MEMBERSHIP_PAGE = '/pages/activity/my-collector'
