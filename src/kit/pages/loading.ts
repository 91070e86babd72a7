// Fetching the code of pages: when they are opened, and ahead of that.
import type { Component } from 'vue'
import { mayFetchAhead, whenIdle } from '../idle'
import type { PageDefinition } from './page'

const components = new WeakMap<PageDefinition, Component>()

/** Nothing until the code has been fetched. */
export const componentOf = (definition: PageDefinition) => components.get(definition)

export async function fetchComponent(definition: PageDefinition) {
  const component = components.get(definition) ?? (await definition.load()).default
  components.set(definition, component)
  return component
}

/**
 * Once the page on screen is complete, one after another, so that the line stays free for a tap. A failure ends it: the
 * pages then load when opened.
 */
export async function fetchAhead(definitions: PageDefinition[], onScreen?: PageDefinition) {
  try {
    if (onScreen) await fetchComponent(onScreen)
    for (const definition of definitions) {
      // Its code also runs as it arrives, and several pages in a row would keep a tap waiting.
      await whenIdle()
      if (mayFetchAhead()) await fetchComponent(definition)
    }
  } catch (error) {
    console.warn('[Pages] Fetching ahead was given up', error)
  }
}
