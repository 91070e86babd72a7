/** The styles draw a placeholder for a picture with this attribute, where the browser would draw a broken box. */
const FAILED = 'data-failed'

const marking =
  (hasFailed: boolean) =>
  ({ target }: Event) => {
    if (target instanceof HTMLImageElement) target.toggleAttribute(FAILED, hasFailed)
  }

function fetchAgain() {
  for (const picture of document.querySelectorAll<HTMLImageElement>(`img[${FAILED}]`)) {
    const address = picture.getAttribute('src') ?? ''
    // WebKit ignores an address that the picture has already.
    picture.removeAttribute('src')
    picture.setAttribute('src', address)
  }
}

/** Covers every `img`, those of rich text too. When the line comes back, they are asked for again. */
export function markFailedPictures() {
  document.addEventListener('error', marking(true), { capture: true })
  document.addEventListener('load', marking(false), { capture: true })
  window.addEventListener('online', fetchAgain)
}
