const LOOKS_LIKE_HTML = /<\/?[a-z][^>]*>/i

/** A notice's body as one line of plain text. */
export const noticeSummaryText = (content: string | null | undefined) =>
  (content ?? '')
    .replace(/<[^>]+>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()

/** A notice's body for the rich-text view. Operators write HTML or plain text; plain text keeps its signs and lines. */
export function noticeContentHtml(content: string | null | undefined) {
  const body = content ?? ''
  if (LOOKS_LIKE_HTML.test(body)) return body
  return body
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replace(/\r\n?|\n/g, '<br>')
}
