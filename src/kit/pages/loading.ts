// Fetching the code of pages: when they are opened, and ahead of that.
import { type Component, shallowRef } from 'vue'
import { mayFetchAhead, whenIdle } from '../idle'
import type { PageDefinition } from './page'

/** A shorter wait is not felt, and a sign for it would only flicker. */
const FELT_WAIT_MS = 150

const components = new WeakMap<PageDefinition, Component>()

/** Whether the user has been waiting for a page long enough to wonder if the tap was heard. */
export const isPageComing = shallowRef(false)

async function fetchComponent(definition: PageDefinition) {
  const component = components.get(definition) ?? (await definition.load()).default
  components.set(definition, component)
  return component
}

/** For a page that the user is waiting for. */
export function awaitComponent(definition: PageDefinition) {
  const timer = setTimeout(() => (isPageComing.value = true), FELT_WAIT_MS)
  return fetchComponent(definition).finally(() => {
    clearTimeout(timer)
    isPageComing.value = false
  })
}

/** One after another, so that the line stays free for a tap. A failure ends it: the pages then load when opened. */
export async function fetchAhead(definitions: PageDefinition[]) {
  await whenIdle()
  try {
    for (const definition of definitions) if (mayFetchAhead()) await fetchComponent(definition)
  } catch (error) {
    console.warn('[Pages] Fetching ahead was given up', error)
  }
}
