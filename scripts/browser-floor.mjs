// Refuses what Chromium 92 or Safari 15.4 lacks and the build cannot lower. The type library (ES2022) already refuses
// newer built-ins, but it knows no styles, and its DOM has no versions.
// Inside `@supports` a style may use anything. Extras that nobody misses (`overscroll-behavior`, `scrollbar-width`,
// `accent-color`, `content-visibility`, `text-wrap: balance`) are not listed.
import { readdirSync, readFileSync } from 'node:fs'

const TRANSFORM = '`transform: translate(…) rotate(…) scale(…)`, and `transition: transform`'

/** Each entry: what is missing, and what to write instead. */
const STYLES = [
  [/(?<=[\s{;"])(translate|scale|rotate)(?=\s*:[^;{}]*[;}"])/g, TRANSFORM],
  [/(?<=(?:transition|transition-property|will-change)\s*:(?:[^;{}]*[\s,])?)(translate|scale|rotate)\b/g, TRANSFORM],
  [/:has\(/g, 'a class bound in the template, or `ancestorMark` of @/kit/ancestor-mark'],
  [/\d+[dsl]v(h|w|min|max|b|i)\b/g, '`var(--screen-height)`, `var(--page-body)` or `vh`'],
  [
    /@container|\bcontainer(-type|-name)?(?=\s*:\s)|\d+cq(w|h|i|b|min|max)\b/g,
    'percentages, flex or grid, or `useSize`',
  ],
  [/\d+r?lh\b/g, '`em` or `u`'],
  [/\b(color-mix|light-dark|oklch|oklab|lch|lab|hwb)\(|\(from\s/g, 'a token, `rgb(… / 20%)`, or `opacity`'],
  [/(?<=gradient\([^;]*)\bin (srgb|ok|hsl)\w*/g, 'more colour stops'],
  [/(?<![\w.-])(round|mod|rem|abs|sign|sin|cos|tan|pow|sqrt)\(/g, 'a value computed in the script'],
  [/@(layer|scope)\b/g, 'scoped styles, and `:where()` to lower the specificity'],
  [/@property\b/g, 'an animation of `transform` or `opacity`'],
  [/@starting-style|allow-discrete|\bview-transition|\binterpolate-size|\bcalc-size/g, "Vue's `<Transition>`"],
  [/\b(animation|scroll|view)-timeline/g, '`onPageScroll`'],
  [/\bsubgrid\b/g, 'one grid, with `display: contents` on the rows'],
  [/\boverflow(-[xy])?\s*:[^;]*\bclip\b/g, '`overflow: hidden`'],
  [/\btext-wrap(-mode)?\s*:\s*(no)?wrap/g, '`white-space`'],
  [/\bfield-sizing\b/g, '`rows`, or a height set from `scrollHeight`'],
  [/\b(anchor-name|position-anchor|position-area|offset-path)\b/g, '`position: absolute` and `transform`'],
  [/:nth-(last-)?child\([^)]*\bof\b|:user-(in)?valid|:dir\(|:modal|:popover-open/g, 'a class bound in the template'],
]

const SCRIPTS = [
  [/\.findLast(Index)?\(/g, '`.filter(…).at(-1)`, or `.map(…).lastIndexOf(true)`'],
  [/\.to(Sorted|Reversed|Spliced)\(/g, 'a copy: `[...list].sort(…)`'],
  [/\b(Object|Map)\.groupBy\b/g, 'a loop that fills a Map'],
  [/\bPromise\.withResolvers\b/g, '`new Promise(…)`'],
  [/\bstructuredClone\(/g, 'a spread, or a copy through JSON'],
  [/\bAbortSignal\.(timeout|any|abort)\b/g, 'an AbortController and a timer'],
  [/\.throwIfAborted\(|\bsignal\??\.reason\b/g, '`signal.aborted`'],
  [/\bURL\.(canParse|parse)\(/g, '`new URL(…)` inside `try`'],
  [/\b(searchParams|params)\.size\b/g, "`String(params) !== ''`"],
  [/\bcrypto\.(randomUUID|subtle)\b/g, '@/tamsel/helper/id or @noble: it is also missing on plain http'],
  [/\(\?<[=!]/g, 'a capturing group: one lookbehind stops Safari from reading the whole file'],
  [/\bOffscreenCanvas\b/g, 'a canvas element'],
  [/\.roundRect\(|\.createConicGradient\(/g, '`arcTo` and `arc`'],
  [/(?<!\.)\brequestIdleCallback\(/g, 'a timer: Safari has none'],
  [/\bIntl\.(Segmenter|DurationFormat)\b/g, '`[...text]`, or the helpers for dates'],
  [/\.(checkVisibility|showPicker|showPopover|requestSubmit|startViewTransition)\(/g, "the kit's own means"],
  [/\bResponse\.json\(/g, '`new Response(JSON.stringify(…))`'],
  [/[@'"]scrollend\b/g, '`scroll` and a timer'],
]

/** Blanks a match but keeps its line breaks, so that line numbers stay true. */
const blank = text => text.replace(/[^\n]/g, ' ')
const COMMENT = /(?<![\w'"`/*])\/\*[\s\S]*?\*\/|<!--[\s\S]*?-->|^\s*\/\/.*/gm
const SUPPORTS_BLOCK = /@supports[^{]*\{(?:[^{}]|\{[^{}]*\})*\}/g
const STYLE_IN_COMPONENT = /(<style[\s\S]*?<\/style>|\bstyle="[^"]*")/

function faultsIn(file) {
  const text = readFileSync(file, 'utf8').replace(COMMENT, blank).replace(SUPPORTS_BLOCK, blank)
  const styles = file.endsWith('.css')
    ? text
    : text
        .split(STYLE_IN_COMPONENT)
        .map((piece, index) => (index % 2 ? piece : blank(piece)))
        .join('')
  const search = (source, rules) =>
    rules.flatMap(([pattern, instead]) =>
      [...source.matchAll(pattern)].map(({ 0: found, index }) => {
        const line = source.slice(0, index).split('\n').length
        return `${file}:${line}: \`${found}\` is too new for Chromium 92 or Safari 15.4. Write ${instead}.`
      }),
    )
  return [...search(styles, STYLES), ...search(text, SCRIPTS)]
}

const faults = readdirSync('src', { recursive: true })
  .filter(name => /\.(ts|vue|css)$/.test(name) && !name.endsWith('.test.ts'))
  .flatMap(name => faultsIn(`src/${name}`))

for (const fault of faults) console.error(fault)
process.exitCode = faults.length ? 1 : 0
