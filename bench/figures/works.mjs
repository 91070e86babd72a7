import { appendPage, medians, ms } from '../measures.mjs'

const MEMBER_WITH_200_WORKS = 10005

const appendLastPage = phone =>
  appendPage(phone, { url: '/pages/ai-works/index', path: '/ai/order/page', loaded: 190, pageSize: 10 })

export default async function works({ visit }) {
  const { append } = await medians(() => visit({ signedIn: true, memberId: MEMBER_WITH_200_WORKS }, appendLastPage))
  return { 'a page appended to 190 works': { measured: ms(append), aim: '150 ms' } }
}
