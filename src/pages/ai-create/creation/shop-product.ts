// A product that the WeChat shop hands over, to make selling material for.
import { ThirdPartyApi, type WxShopProduct } from '@/biz/studio/api'
import { referrerData } from '@/kit/host/launch'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { type CreationQuery, mergeUrlLists } from './query-text'

/**
 * Marks the shop both as sender of the launch data and as source in the query.
 */
export const SHOP_SOURCE = 'wxShopProduct'
export const MOST_PRODUCT_PICTURES = 6

/** The query must survive in an address, when a login comes between. */
const asQuery = (fields: object): CreationQuery =>
  Object.fromEntries(
    Object.entries(fields)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => [key, typeof value === 'object' ? JSON.stringify(value) : String(value)]),
  )

export function mergeShopLaunchContext(query: CreationQuery): CreationQuery {
  const launch = referrerData().find(({ from }) => from === SHOP_SOURCE)
  if (!launch) return query
  const feature = query.feature || launch.feature || launch.genType
  // Fields in the address win over those of the launch. Feature comes after both spreads, so an
  // empty one in the address falls back to the launch's feature or genType; if none is set,
  // asQuery drops it.
  return asQuery({ ...launch, ...query, source: query.source || SHOP_SOURCE, feature })
}

export function mergeShopProduct(product: WxShopProduct, query: CreationQuery) {
  const { headImgs, descImg, img, image, coverImage, sellingPoint } = product
  // Duplicates go before the cut to six, so they take no room. The head pictures lead, and the
  // first picture becomes the cover unless the query has one.
  const images = mergeUrlLists(headImgs, descImg, img, image, coverImage).slice(0, MOST_PRODUCT_PICTURES)
  // Joined here, because asQuery would turn a list into JSON text.
  const point = Array.isArray(sellingPoint) ? sellingPoint.join('，') : sellingPoint || product.productSellingPoint
  // Texts in the query win over the product's, but images is replaced. It becomes JSON text, which
  // mergeUrlLists can read again.
  return asQuery({
    ...query,
    productId: query.productId || product.productId,
    shopAppId: query.shopAppId || product.shopAppId,
    title: query.title || product.title || product.productName || product.name,
    sellingPoint: query.sellingPoint || point,
    promotionLink: query.promotionLink || product.promotionLink || product.shareLink,
    coverImage: query.coverImage || images[0],
    images,
  })
}

/** The query with the product's texts and pictures, which are asked for when it names only the product. */
export async function withShopProduct(query: CreationQuery) {
  const { source, productId, title, images, coverImage } = query
  // The product is fetched only if the title or all pictures are missing.
  if (source !== SHOP_SOURCE || !productId || (title && mergeUrlLists(images, coverImage).length > 0)) return query
  try {
    const product = await ThirdPartyApi.getWxShopProductDetail({ productId })
    return product ? mergeShopProduct(product, query) : query
  } catch (error) {
    // A failed request is shown and the query goes on unchanged, so callers need no catch for it.
    toast(errorText(error, '商品信息加载失败'))
    return query
  }
}
