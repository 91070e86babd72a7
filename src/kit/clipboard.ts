import { KitError } from './error'

/** The clipboard API is missing on plain http and refused by some web views; copying a selection works in both. */
function copySelection(text: string) {
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  field.style.cssText = 'position: fixed; opacity: 0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  return copied
}

export async function setClipboardText(text: string) {
  try {
    await navigator.clipboard.writeText(text)
  } catch (cause) {
    if (!copySelection(text)) throw new KitError('setClipboardText', 'not allowed', { cause })
  }
}

export async function getClipboardText() {
  try {
    return await navigator.clipboard.readText()
  } catch (cause) {
    throw new KitError('getClipboardText', 'not allowed', { cause })
  }
}
