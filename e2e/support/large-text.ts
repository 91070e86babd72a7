import type { Locator, Page } from '@playwright/test'

const TEXT_SIZES = /(?<=[{;])(font|font-size|line-height|--[tn]-\w+):[^;}]+/g

/** Call it before `open`. As a phone's setting does, it doubles the text and its lines, and no other length. */
export const doubleTextSize = (page: Page) =>
  page.route('**/*.css', async route => {
    const doubled = (sizes: string) => sizes.replace(/var\(--u\)|[\d.]+px/g, 'calc(2 * $&)')
    try {
      const response = await route.fetch()
      await route.fulfill({ response, body: (await response.text()).replace(TEXT_SIZES, doubled) })
    } catch (error) {
      // The style of a page that is fetched ahead may still be on its way when the test ends.
      if (!/disposed|closed/.test(String(error))) throw error
    }
  })

/** The texts of the buttons and tabs in `scope` that spill out of them, or lie beyond the screen for good. */
export const cutControls = (scope: Locator) =>
  scope
    .locator('.v-btn, .v-foot button, .v-tabbar button, [role=tab], label, .s-uploader > button')
    .evaluateAll(controls =>
      controls.flatMap(control => {
        const box = control.getBoundingClientRect()
        const texts = document.createTreeWalker(control, NodeFilter.SHOW_TEXT)
        const range = document.createRange()
        let isCut = !control.closest('.v-tabs') && (box.left < -1 || box.right > innerWidth + 1)
        while (texts.nextNode()) {
          if (texts.currentNode.parentElement?.closest('.v-badge, .v-unseen, .v-one-line')) continue
          range.selectNode(texts.currentNode)
          const { left, top, right, bottom, width } = range.getBoundingClientRect()
          if (width > 0 && Math.max(box.left - left, box.top - top, right - box.right, bottom - box.bottom) > 2)
            isCut = true
        }
        return isCut ? [control.textContent?.trim()] : []
      }),
    )
