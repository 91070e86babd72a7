// Draws the captcha's pictures: a landscape with a gap, and the piece that fills it on a strip as high as the picture.
import { randomInt } from 'node:crypto'

const WIDTH = 310
const HEIGHT = 155
const STRIP_WIDTH = 47
const PIECE = 'M1 9h12a6.5 6.5 0 1 1 10 0h13v13a6.5 6.5 0 1 1 0 10v12H1V32a6.5 6.5 0 1 0 0-10z'

/** Sky above, sky below, sun, then the ridges from far to near. */
const PALETTES = [
  ['#3f7df0', '#cfe6ff', '#fff6c9', '#8fb4ee', '#4f9f9a', '#2c7a68'],
  ['#5b4bb7', '#ffc79a', '#fff1d0', '#d98a97', '#96588f', '#553a7a'],
  ['#1fa3c4', '#e9fbe6', '#ffffff', '#9ed8b4', '#e8c66a', '#d39a3c'],
]

function ridge(level: number, color: string) {
  const bends = [1, 2, 3, 4].map(step => `S${step * 78 - 39} ${level + randomInt(-30, 14)} ${step * 78} ${level}`)
  return `<path d="M0 ${HEIGHT}V${level}${bends.join('')}V${HEIGHT}z" fill="${color}"/>`
}

function landscape() {
  const [above, below, sun, ...ridges] = PALETTES[randomInt(PALETTES.length)] ?? []
  const sunAt = `cx="${randomInt(50, 260)}" cy="${randomInt(32, 52)}" fill="${sun}"`
  return `
    <linearGradient id="sky" x2="0" y2=".7"><stop stop-color="${above}"/><stop offset="1" stop-color="${below}"/></linearGradient>
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>
    <circle ${sunAt} r="26" opacity=".25"/><circle ${sunAt} r="16"/>
    ${ridges.map((color, index) => ridge(84 + index * 24, color)).join('')}`
}

function picture(width: number, content: string) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${HEIGHT}" viewBox="0 0 ${width} ${HEIGHT}">${content}</svg>`
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
}

/** `gapX` is where the strip's left edge belongs, on the width of 310. */
export function drawPuzzle() {
  const [gapX, gapY] = [randomInt(90, 250), randomInt(30, 95)]
  const scene = landscape()
  const shape = (x: number, paint = '') => `<path d="${PIECE}" transform="translate(${x} ${gapY})" ${paint}/>`
  return {
    gapX,
    originalImageBase64: picture(WIDTH, scene + shape(gapX, 'fill-opacity=".55" stroke="#fff" stroke-opacity=".8"')),
    jigsawImageBase64: picture(
      STRIP_WIDTH,
      `<clipPath id="piece">${shape(0)}</clipPath>
       <g clip-path="url(#piece)"><g transform="translate(${-gapX})">${scene}</g></g>
       ${shape(0, 'fill="none" stroke="#fff" stroke-width="1.5"')}`,
    ),
  }
}
