import { medians, ms } from '../measures.mjs'

const MEMBER_WITH_200_WORKS = 10005
const LOADED = 190
const PAGE_SIZE = 10

const row = count => ({ selector: `article:nth-of-type(${count})` })

async function appendLastPage(phone) {
  const scrollToEnd = () =>
    phone.page.locator('.page-scroll').evaluate(scroller => scroller.scrollTo(0, scroller.scrollHeight))
  await phone.open('/pages/ai-works/index', row(PAGE_SIZE))
  for (let count = 2 * PAGE_SIZE; count <= LOADED; count += PAGE_SIZE) {
    await scrollToEnd()
    await phone.page.waitForSelector(row(count).selector)
  }
  return { append: await phone.answerTo('/ai/order/page', row(LOADED + PAGE_SIZE), scrollToEnd) }
}

export default async function works({ visit }) {
  const { append } = await medians(() => visit({ signedIn: true, memberId: MEMBER_WITH_200_WORKS }, appendLastPage))
  return { 'a page appended to 190 works': { measured: ms(append), aim: '150 ms' } }
}
