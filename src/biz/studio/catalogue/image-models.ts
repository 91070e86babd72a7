/*
 * Lists the picture models on offer as plain records of labels, price text and choices. Two bases
 * hold what the rows share, and each row spreads one of them before its own settings. Rows on
 * `FROM_TEXT` work without a picture, while those on `FROM_PICTURES` need one to four.
 */
import { range } from '@/tamsel/helper/list'
import type { AiModelOption } from './types'

/**
 * A text for display, shared by several rows: an edit here changes the price shown for each of
 * them.
 */
const OFFICIAL_PRICE = '1k 90豆 / 2k 150豆 / 4k 225豆'
const LOW_PRICE = '1k 60豆 / 2k 100豆 / 4k 150豆'

/**
 * The defaults have to stay among the choices: '9:16' is in the list above it, and each row below
 * offers '2k'. Spreading copies only the top level, so the rows share one array of ratios, and
 * changing it in place would change it for all of them.
 */
const FROM_TEXT = {
  imagesRequired: false,
  aspectRatioOptions: ['9:16', '16:9', '1:1', '4:3', '3:4'],
  defaultAspectRatio: '9:16',
  defaultResolution: '2k',
  defaultImageCount: 1,
}
/**
 * `imagesRequired` has to follow the spread, or the `false` from `FROM_TEXT` would win.
 */
const FROM_PICTURES = { ...FROM_TEXT, imagesRequired: true, minImages: 1, maxImages: 4 }

/**
 * `modelType` is different in each row; those with 't2i' in it build on `FROM_TEXT`, those with
 * 'i2i' on `FROM_PICTURES`. In a new row the base goes first, since a spread placed later would
 * overwrite the row's own values.
 */
export const IMAGE_MODELS: AiModelOption[] = [
  {
    ...FROM_TEXT,
    name: '全能图片 G2.0 官方',
    modelType: 'rh-g2-t2i-official',
    desc: 'RunningHub 官方文生图，质量更稳',
    priceText: OFFICIAL_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 4),
  },
  {
    ...FROM_PICTURES,
    name: '全能图片 G2.0 图生图',
    modelType: 'rh-g2-i2i-official',
    desc: '参考图重绘，官方版细节更稳定',
    priceText: OFFICIAL_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 4),
  },
  {
    ...FROM_TEXT,
    name: '全能图片 G2.0 低价',
    modelType: 'rh-g2-t2i-low',
    desc: '成本更低，适合批量生成和创意草稿',
    priceText: LOW_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 10),
  },
  {
    ...FROM_PICTURES,
    name: '全能图片 G2.0 图生图低价',
    modelType: 'rh-g2-i2i-low',
    desc: '低价参考图重绘，适合批量试稿',
    priceText: LOW_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 6),
  },
  {
    ...FROM_TEXT,
    name: '全能图片 X 官方',
    modelType: 'rh-gx-t2i-official',
    desc: 'RunningHub X 文生图，适合创意海报',
    priceText: OFFICIAL_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 4),
  },
  {
    ...FROM_TEXT,
    name: '全能图片 Pro 低价',
    modelType: 'rh-gpro-t2i-low',
    desc: 'Pro 低价文生图，适合商品图草稿',
    priceText: LOW_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 6),
  },
  {
    ...FROM_TEXT,
    name: '全能图片 V2 低价',
    modelType: 'rh-gv2-t2i-low',
    desc: 'V2 低价文生图，速度和成本更友好',
    priceText: LOW_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 6),
  },
  {
    ...FROM_TEXT,
    name: 'Seedream 5.0 Lite',
    modelType: 'rh-seedream-5-lite-t2i',
    desc: '速度快，适合风格图和海报创意',
    priceText: LOW_PRICE,
    resolutionOptions: ['2k', '1k'],
    imageCountOptions: range(1, 6),
  },
  {
    ...FROM_PICTURES,
    name: 'Seedream 5.0 Lite 图生图',
    modelType: 'rh-seedream-5-lite-i2i',
    desc: 'Seedream 参考图重绘，速度快',
    priceText: LOW_PRICE,
    resolutionOptions: ['2k', '1k'],
    imageCountOptions: range(1, 4),
  },
  {
    ...FROM_TEXT,
    name: 'Seedream 4.0',
    modelType: 'rh-seedream-4-t2i',
    desc: 'Seedream 官方文生图，画面表现更稳定',
    priceText: OFFICIAL_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 4),
  },
  {
    ...FROM_PICTURES,
    name: 'Seedream 4.0 图生图',
    modelType: 'rh-seedream-4-i2i',
    desc: 'Seedream 官方参考图重绘',
    priceText: OFFICIAL_PRICE,
    resolutionOptions: ['2k', '1k', '4k'],
    imageCountOptions: range(1, 4),
  },
]
