const WATCHED_MS = 15_000
/** Watching begins between two reloads, so that none falls on its edge. */
const HALF_A_PAUSE_MS = 2500

async function requestsWhileWatched({ page, control }) {
  const count = async () => (await control('calls')).filter(({ path }) => path.startsWith('/energy/quantum/')).length
  const before = await count()
  await page.waitForTimeout(WATCHED_MS)
  return (await count()) - before
}

async function watchComputer(phone) {
  await phone.open('/pages/quantum/index', '当前计算任务')
  await phone.page.waitForTimeout(HALF_A_PAUSE_MS)
  const shown = await requestsWhileWatched(phone)
  // The page opens no other, so only the phone's home screen or another app can cover it.
  await phone.page.evaluate(() => window.simulatedPhone.leaveApp())
  return { shown, covered: await requestsWhileWatched(phone) }
}

export default async function quantum({ visit }) {
  const { shown, covered } = await visit({ signedIn: true }, watchComputer)
  return {
    'requests in 15 s, shown': { measured: String(shown), aim: '3' },
    'requests in 15 s, covered': { measured: String(covered), aim: '0' },
  }
}
