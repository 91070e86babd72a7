import DOMPurify from 'dompurify'
import { isWebAddress, localAddress } from './address'

const ALLOWED_TAGS = [
  'p div span br hr h1 h2 h3 h4 h5 h6 blockquote pre code section article figure figcaption',
  'a img b strong i em u s del ins sub sup small mark',
  'ul ol li dl dt dd table caption thead tbody tfoot tr th td',
].flatMap(line => line.split(' '))
const ALLOWED_ATTR = ['href', 'src', 'alt', 'width', 'height', 'colspan', 'rowspan', 'start']

const addressIn = (element: Element, attribute: string) =>
  (element.getAttribute(attribute) ?? '').replace(/^\/\//, 'https://')

function keepWebLink(link: HTMLAnchorElement) {
  const address = addressIn(link, 'href')
  if (isWebAddress(address)) link.href = address
  else link.removeAttribute('href')
}

function keepWebOrDataPicture(picture: HTMLImageElement) {
  const address = addressIn(picture, 'src')
  if (!isWebAddress(address) && !/^data:image\//i.test(address)) return picture.remove()
  picture.setAttribute('loading', 'lazy')
  picture.setAttribute('alt', picture.alt)
  picture.setAttribute('src', localAddress(address))
}

/**
 * What may be shown of HTML written by others: text with its structure, http(s) links, and http(s) and data pictures.
 * The nodes go into the page as they are; turning them back into text and parsing that again would not be safe.
 */
export function cleanHtml(html: string) {
  const nodes =
    DOMPurify.sanitize(html, {
      ALLOWED_TAGS,
      ALLOWED_ATTR,
      ALLOW_DATA_ATTR: false,
      ALLOW_ARIA_ATTR: false,
      RETURN_DOM_FRAGMENT: true,
    }) ?? new DocumentFragment()
  nodes.querySelectorAll('a').forEach(keepWebLink)
  nodes.querySelectorAll('img').forEach(keepWebOrDataPicture)
  return nodes
}
