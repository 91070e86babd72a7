import { medians, ms } from '../measures.mjs'

const BRAND_OF_200_GOODS = '/pages/active/privilege/detail?categoryId=435'

const visitGoods = async phone => ({
  drawn: await phone.answerTo('/rights/product/list', { selector: 'li.v-card' }, () => phone.open(BRAND_OF_200_GOODS)),
})

export default async function privileges({ visit }) {
  const { drawn } = await medians(() => visit({ signedIn: true }, visitGoods))
  return { '200 privilege goods, answer to first rows': { measured: ms(drawn), aim: '380 ms' } }
}
