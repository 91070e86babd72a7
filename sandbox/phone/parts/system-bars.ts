import type { IosStatusBar, SystemBarsController } from '@/kit/host/system-bars'
import { provideHostObject } from '../host'
import { remember } from '../memory'
import { HOSTED, playedPlatform } from '../platform'
import { answerNow } from '../script'
import { phoneOs, statusBarHeight } from './runtime'

const CLOCK_TICK_MS = 10_000

const SIGNAL_AND_BATTERY = `
  <svg width="62" height="12" viewBox="0 0 62 12" fill="currentColor">
    <path d="M0 12 12 0v12zM25 12l-8-9a13 13 0 0 1 16 0z" />
    <rect x="39.5" y=".75" width="19" height="10.5" rx="2.5" fill="none" stroke="currentColor" stroke-width="1.3" />
    <path d="M41.5 2.75h13v6.5h-13zM60 4h1.300v4H60z" />
  </svg>`

/** A picture of the phone's status bar over the app. Its text is out of the reach of tests and screen readers. */
function drawStatusBar() {
  const bar = document.createElement('div')
  bar.inert = true
  bar.style.cssText = `
    position: fixed; z-index: 3000; inset: 0 0 auto; display: flex; align-items: center; justify-content: space-between;
    max-width: 480px; height: ${statusBarHeight()}px; margin: auto; padding: 0 20px; overflow: hidden;
    font: 600 14px var(--font-num); pointer-events: none`
  const clock = document.createElement('time')
  const face = bar.attachShadow({ mode: 'closed' })
  face.innerHTML = SIGNAL_AND_BATTERY
  face.prepend(clock)

  const showTime = () => clock.replaceChildren(new Date().toTimeString().slice(0, 5))
  showTime()
  setInterval(showTime, CLOCK_TICK_MS)
  if (HOSTED.includes(playedPlatform())) document.body.append(bar)
  return bar
}

const bar = drawStatusBar()
let applied = { darkIcons: true, statusBarColor: '#00000000' }

/** Tests read the outcome under "systemBars". */
function paint(change: Partial<typeof applied> & { navigationBarColor?: string }) {
  answerNow('systemBars', change, () => {
    applied = { ...applied, ...change }
    bar.style.background = applied.statusBarColor
    bar.style.color = applied.darkIcons ? '#131a33' : '#fff'
    remember('systemBars', applied)
  })
}

if (phoneOs() === 'ios') {
  provideHostObject<IosStatusBar>(
    'VoltaraStatusBar',
    {
      setBackground: statusBarColor => paint({ statusBarColor }),
      setStyle: icons => paint({ darkIcons: icons === 'dark' }),
    },
    HOSTED,
  )
} else {
  provideHostObject<SystemBarsController>(
    'SystemBarsController',
    {
      mainActivity: () => ({ name: 'MainActivity' }),
      apply: (_activity, darkIcons, statusBarColor, navigationBarColor) =>
        paint({ darkIcons, statusBarColor, navigationBarColor }),
    },
    HOSTED,
  )
}
