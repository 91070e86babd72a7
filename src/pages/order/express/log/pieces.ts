export interface TextPiece {
  text: string
  isNumber: boolean
  isPhone: boolean
}

const plain = (text: string) => [...text].map(text => ({ text, isNumber: false, isPhone: false }))

/** Splitting on a group leaves what it matched at the odd places. */
const isMatch = (index: number) => index % 2 === 1

const withDigitRuns = (text: string) =>
  text
    .split(/(\d+)/)
    .flatMap((text, index) => (isMatch(index) ? { text, isNumber: true, isPhone: false } : plain(text)))

/** Mobile numbers are found anywhere, inside a longer run too; other numbers only after the last of them. */
export function splitNumbers(content: string): TextPiece[] {
  const parts = content.split(/(1[3-9]\d{9})/)
  return parts.flatMap((text, index) => {
    if (isMatch(index)) return { text, isNumber: true, isPhone: true }
    return index === parts.length - 1 ? withDigitRuns(text) : plain(text)
  })
}
