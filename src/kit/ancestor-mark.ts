import type { Directive } from 'vue'

/**
 * A directive for what `:has()` does in newer browsers: while its element is drawn, the closest `selector` around it
 * carries the attribute `data-<mark>`. Where the outer component knows the fact itself, a bound class is simpler.
 */
export function ancestorMark(selector: string, mark: string): Directive<HTMLElement, void> {
  const set = (element: HTMLElement, isOn: boolean) => element.closest(selector)?.toggleAttribute(`data-${mark}`, isOn)
  return { mounted: element => set(element, true), beforeUnmount: element => set(element, false) }
}
