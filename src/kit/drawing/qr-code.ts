import { encode } from 'uqr'

/** Scanners need this many light modules around a code. */
const QUIET_ZONE = 4

/** A QR code as an SVG path of its dark modules, on a square of `side` modules that includes the quiet zone. */
export function qrCodePath(text: string) {
  const { size, data } = encode(text, { ecc: 'M', border: QUIET_ZONE })
  const modules = data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
  return { side: size, path: modules.join('') }
}
