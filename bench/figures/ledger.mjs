import { appendPage, medians, ms } from '../measures.mjs'

const MEMBER_WITHOUT_ROWS = 10003
const LOADED = 500
const PAGE_SIZE = 20

async function appendToLongLedger(phone) {
  for (let compute = 1; compute <= LOADED + PAGE_SIZE; compute++)
    await phone.control('assets', { memberId: MEMBER_WITHOUT_ROWS, compute })
  return appendPage(phone, {
    url: '/pages/activity/compute-detail',
    path: '/energy/asset/ledger',
    loaded: LOADED,
    pageSize: PAGE_SIZE,
  })
}

export default async function ledger({ visit }) {
  const { append } = await medians(() => visit({ signedIn: true, memberId: MEMBER_WITHOUT_ROWS }, appendToLongLedger))
  return { 'a page appended to 500 ledger rows': { measured: ms(append), aim: '150 ms' } }
}
