import { medians, ms, ratio } from '../measures.mjs'

const FRAMES = 2000
/** Its 120 messages fill the cache, which holds 100. */
const LONG_CONVERSATION = { memberId: 10001, conversationId: '51002', sign: '第 60 题' }
const EMPTY_CONVERSATION = { memberId: 10002, conversationId: '', sign: '你好，今天想聊什么？' }

/** The browser reports only tasks of more than 50 ms. */
function watchLongTasks() {
  window.longestTask = 0
  new PerformanceObserver(tasks => {
    window.longestTask = Math.max(window.longestTask, ...tasks.getEntries().map(({ duration }) => duration))
  }).observe({ type: 'longtask' })
}

/** From the tap on "send" until the stored messages have been read again. */
const longReplyIn = (visit, { memberId, conversationId, sign }) =>
  visit({ signedIn: true, memberId }, async phone => {
    const { page } = phone
    await page.addInitScript(
      id => localStorage.setItem('voltara:tvrn:chat:last-conversation', JSON.stringify(id)),
      conversationId,
    )
    await phone.open('/pages/ai/index', sign)
    await phone.rest()
    await phone.control('nextChatReply', { kind: 'long', frames: FRAMES, thinkMs: 0 })
    await page.fill('textarea', '写一篇很长的游记')
    await page.evaluate(watchLongTasks)
    const script = await phone.scriptTime(async () => {
      // Waiting for something on the screen would itself run a script there, again and again.
      const ended = page.waitForResponse('**/ai/chat/message/list?*', { timeout: 120_000 })
      await page.keyboard.press('Enter')
      await ended
    })
    return { script, longestTask: await page.evaluate(() => window.longestTask) }
  })

export default async function assistant({ visit }) {
  const { empty, long, longestTask } = await medians(async () => {
    const empty = await longReplyIn(visit, EMPTY_CONVERSATION)
    const long = await longReplyIn(visit, LONG_CONVERSATION)
    return { empty: empty.script, long: long.script, longestTask: long.longestTask }
  })
  return {
    'script for 2,000 reply frames: after 120 messages / after none': { measured: ratio(long, empty), aim: '1.1 ×' },
    'longest task meanwhile': { measured: longestTask ? ms(longestTask) : 'under 50 ms', aim: '50 ms' },
  }
}
