// Fills in what the app and its libraries need and the oldest web views lack. Imported before everything else.

// Chromium 93.
Object.hasOwn ??= (object, key) => Reflect.getOwnPropertyDescriptor(Object(object), key) !== undefined

/** Chromium 102, Safari 15.5. Without the property, Vue would even write `:inert="false"` as an attribute that is set. */
function fillInInert() {
  function dropInertFocus() {
    const focused = document.activeElement
    if (focused instanceof HTMLElement && focused.closest('[inert]')) focused.blur()
  }

  Object.defineProperty(HTMLElement.prototype, 'inert', {
    configurable: true,
    get(this: HTMLElement) {
      return this.hasAttribute('inert')
    },
    set(this: HTMLElement, isInert: unknown) {
      // As in the browsers that have it, the focus stays for one more frame: a dialog notes where to give it back.
      if (this.toggleAttribute('inert', !!isInert)) requestAnimationFrame(dropInertFocus)
    },
  })
  document.addEventListener('focusin', dropInertFocus)

  const style = document.createElement('style')
  style.textContent = '[inert], [inert] * { pointer-events: none !important }'
  document.head.append(style)
}

if (!('inert' in HTMLElement.prototype)) fillInInert()
