const ROUNDS = Number(process.env.ROUNDS ?? 7)

export const median = values => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

/** Runs `round` again and again; it answers an object of numbers, and so does this: the median of each. */
export async function medians(round) {
  const rounds = []
  while (rounds.length < ROUNDS) rounds.push(await round())
  return Object.fromEntries(Object.keys(rounds[0]).map(key => [key, median(rounds.map(each => each[key]))]))
}

export const ms = time => `${time.toFixed(0)} ms`
export const ratio = (time, baseline) => `${(time / baseline).toFixed(2)} × (${ms(time)} / ${ms(baseline)})`

/** Scrolls a page's list of articles until so many are `loaded`, and times the next page from its answer to its frame. */
export async function appendPage(phone, { url, path, loaded, pageSize }) {
  const row = count => ({ selector: `article:nth-of-type(${count})` })
  const scrollToEnd = () =>
    phone.page.locator('.page-scroll').evaluate(scroller => scroller.scrollTo(0, scroller.scrollHeight))
  await phone.open(url, row(pageSize))
  for (let count = 2 * pageSize; count <= loaded; count += pageSize) {
    await scrollToEnd()
    await phone.page.waitForSelector(row(count).selector)
  }
  return { append: await phone.answerTo(path, row(loaded + pageSize), scrollToEnd) }
}
