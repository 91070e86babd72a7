import { expect, type Page } from '@playwright/test'
import axe from 'axe-core'

declare global {
  interface Window {
    axe: typeof axe
  }
}

/** Nothing on screen breaks a WCAG A or AA rule. */
export async function expectAccessible(page: Page) {
  await page.evaluate(axe.source)
  const faults = await page.evaluate(async () => {
    // Half-faded text would be judged by the colour that it has on its way.
    const passing = document.getAnimations().filter(({ effect }) => effect?.getTiming().iterations === 1)
    await Promise.allSettled(passing.map(({ finished }) => finished))

    const { violations } = await window.axe.run('#app', {
      runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa'],
      iframes: false,
    })
    return violations.flatMap(({ id, nodes }) => nodes.map(node => `${id}: ${node.html}\n${node.failureSummary}`))
  })
  expect(faults).toEqual([])
}
