// The privilege shop's categories, the brands under them, and what each brand sells.
import type { RightsCategory, RightsProductRecord } from '@/tamsel/api/rights'
import seeds from '../../data/privileges.json' with { type: 'json' }
import { defineArea, findById, refuse } from '../core/area'

export const PRODUCT_TYPE = { CARD: 1, DIRECT: 2 }
export const WARRANTY_HOURS = 72

export interface Brand {
  id: number
  name: string
  note: string
  offers: 'membership' | 'voucher' | 'points'
  count: number
  /** How its card secrets are delivered; as a JSON text when absent. */
  secret?: 'text' | 'picture'
  /** How its direct recharges end, when not well. */
  ending?: 'FAILED' | 'PARTLY_DONE'
  /** The place of a product that the list still offers and the provider has run out of. */
  soldOut?: number
}

export interface Product {
  id: number
  brand: Brand
  specName: string
  type: number
  vipPrice: number
  facePrice: number
  isSoldOut: boolean
}

const categories = seeds.categories as { id: number; name: string; withChildren: boolean; brands: Brand[] }[]
const brands = categories.flatMap(category => category.brands)

const pointsOffer = (_: unknown, at: number) => ({
  specName: `${(at + 1) * 50}点券`,
  type: at % 2 ? PRODUCT_TYPE.CARD : PRODUCT_TYPE.DIRECT,
  vipPrice: (at + 1) * 475,
  facePrice: (at + 1) * 500,
})

function productsOf(brand: Brand): Product[] {
  const { id, offers, count, soldOut } = brand
  const sold = offers === 'points' ? Array.from({ length: count }, pointsOffer) : seeds.offers[offers].slice(0, count)
  return sold.map((offer, at) => ({ ...offer, id: id * 1000 + at + 1, brand, isSoldOut: soldOut === at + 1 }))
}

const products = brands.flatMap(productsOf)

export const productNamed = (id: unknown) => findById(products, id) ?? refuse(1040001000, '权益商品不存在')

export const nameOf = ({ brand, specName }: Product) => `${brand.name} ${specName}`

const logoOf = ({ id }: Brand) => `https://img.voltara.example/privilege/${id}.webp`

export const brandAnswer = (brand: Brand): RightsCategory => ({
  id: brand.id,
  name: brand.name,
  picUrl: logoOf(brand),
  instructions: { instructions: brand.note },
})

const descriptionOf = ({ brand, type }: Product) =>
  type === PRODUCT_TYPE.CARD
    ? `<p>1、付款后自动发放卡密，可在订单详情中查看。</p><p>2、打开${brand.name}，在“我的-兑换中心”完成兑换。</p><p>3、卡密一经发放，不支持退换。</p>`
    : `请填写${brand.name}的登录手机号或账号。付款后一般 10 分钟内到账。充值失败时，款项将原路退回。`

export const productAnswer = (product: Product): RightsProductRecord => ({
  id: product.id,
  thirdProductId: `Q${product.id}`,
  categoryId: product.brand.id,
  name: nameOf(product),
  specName: product.specName,
  type: product.type,
  picUrl: logoOf(product.brand),
  description: descriptionOf(product),
  vipPrice: product.vipPrice,
  facePrice: product.facePrice,
  stock: 999,
  thirdCardWarrantyHour: product.type === PRODUCT_TYPE.CARD ? WARRANTY_HOURS : undefined,
})

export default defineArea({
  operations: {
    'GET /rights/category/list'({ query: { parentId } }) {
      if (parentId) return findById(categories, parentId)?.brands.map(brandAnswer) ?? []
      return categories.map(({ id, name, withChildren, brands }) => ({
        id,
        name,
        children: withChildren ? brands.map(brandAnswer) : undefined,
      }))
    },

    'GET /rights/category/search': ({ query: { keyword = '' } }) =>
      categories
        .flatMap(({ name, brands }) => brands.filter(brand => [name, brand.name].some(text => text.includes(keyword))))
        .map(brandAnswer),

    'GET /rights/category/get': ({ query }) =>
      brandAnswer(findById(brands, query.id) ?? refuse(1040000000, '权益分类不存在')),

    'GET /rights/product/list'({ query: { categoryId, name = '', pageSize }, member: _signedIn }) {
      const found = products
        .filter(product => (!categoryId || product.brand.id === Number(categoryId)) && nameOf(product).includes(name))
        .slice(0, Number(pageSize) || 10)
      return [...new Set(found.map(product => product.brand))].map(brand => ({
        ...brandAnswer(brand),
        products: found.filter(product => product.brand === brand).map(productAnswer),
      }))
    },
  },
})
