import { medians, ms } from '../measures.mjs'

const SELECTED_SEAT = { selector: '[aria-label$="，已选"]' }

/** Tomorrow's show in the hall of 300 seats. */
function largestHall() {
  const date = new Date(Date.now() + (24 + 8) * 3_600_000).toISOString().slice(0, 10)
  return `/pages/movie/seats?cityId=5&cinemaId=301&filmId=2001&date=${date}&showId=301_2001_${date}_4`
}

async function seatsRedrawnByPan(page, seat) {
  await seat.evaluate(({ parentElement: hall }) => {
    window.redrawn = new Set()
    new MutationObserver(changes => {
      for (const { target } of changes) if (target !== hall) window.redrawn.add(target)
    }).observe(hall, { attributes: true, childList: true, subtree: true })
  })
  await seat.hover()
  await page.mouse.down()
  await page.mouse.move(260, 300, { steps: 30 })
  await page.mouse.up()
  return page.evaluate(() => window.redrawn.size)
}

async function visitHall(phone) {
  const drawn = await phone.answerTo('/movie/seat-map', '银幕中央', () => phone.open(largestHall()))
  await phone.rest()
  const seat = phone.page.getByRole('button', { name: /^5排.*，可选$/ }).first()
  const selected = await phone.tapTo(seat, SELECTED_SEAT)
  return { drawn, selected, redrawn: await seatsRedrawnByPan(phone.page, seat) }
}

export default async function films({ visit }) {
  const { drawn, selected, redrawn } = await medians(() => visit({}, visitHall))
  return {
    '300 seats, answer to drawn map': { measured: ms(drawn), aim: '500 ms' },
    'tap to selected seat': { measured: ms(selected), aim: '100 ms' },
    'seats redrawn by a pan': { measured: String(redrawn), aim: '0' },
  }
}
