const VERSION_WORDS = /版本更新|更新公告|版本升级|热更新|新版本/

/** A notice about a new version offers the update check in place of its usual button. */
export const isVersionNotice = (notice: { title?: string } | null | undefined) =>
  VERSION_WORDS.test(notice?.title ?? '')
