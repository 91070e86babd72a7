/** Folds any number of calls into one, just before the next frame is drawn. In the background no frame comes. */
export function oncePerFrame(work: () => void) {
  let isDue = false
  return () => {
    if (isDue) return
    isDue = true
    requestAnimationFrame(() => {
      isDue = false
      work()
    })
  }
}
