/** Breaks a text between any two characters into lines that fit. What is left over after the last one becomes "…". */
export function wrapText(text: string, maxLines: number, fits: (line: string) => boolean) {
  const lines: string[] = []
  let rest = [...text.replace(/\s+/g, ' ').trim()]

  while (rest.length > 0 && lines.length < maxLines) {
    const isCut = lines.length === maxLines - 1 && !fits(rest.join(''))
    const lineOf = (length: number) => rest.slice(0, length).join('').trimEnd() + (isCut ? '…' : '')
    let length = 1
    while (length < rest.length && fits(lineOf(length + 1))) length++
    lines.push(lineOf(length))
    rest = [...rest.slice(length).join('').trimStart()]
  }
  return lines
}
