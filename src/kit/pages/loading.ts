// Fetching the code of pages: when they are opened, and ahead of that.
import { type Component, shallowRef } from 'vue'
import { mayFetchAhead, whenIdle } from '../idle'
import type { PageDefinition } from './page'

const components = new WeakMap<PageDefinition, Component>()

/** The page that is on its way, once its `patience` has run out: whatever waits for it then gives a sign. */
export const comingPage = shallowRef<PageDefinition>()

async function fetchComponent(definition: PageDefinition) {
  const component = components.get(definition) ?? (await definition.load()).default
  components.set(definition, component)
  return component
}

/** For a page that the user is waiting for. */
export function awaitComponent(definition: PageDefinition, patienceMs: number) {
  const timer = setTimeout(() => (comingPage.value = definition), patienceMs)
  return fetchComponent(definition).finally(() => {
    clearTimeout(timer)
    comingPage.value = undefined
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
