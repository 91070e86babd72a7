// Finds province, city and district in running text, the way people write them: shortened, glued, with levels left out.
import type { RegionNode } from '@/tamsel/api/system/area'

export interface RegionInText {
  /** Province, city and district; the empty text for a level that the text does not settle. */
  names: string[]
  start: number
  end: number
}

/** One way to read a stretch of the text as a path down the tree. */
interface Reading extends RegionInText {
  /** What stands in the text, without the levels that were inferred. */
  written: string[]
  /** More of the text explained weighs more, and a name in full beats a shortened one. */
  weight: number
}

const DISTRICT_DEPTH = 3
/** What can stand between two levels. Shops print the placeholder "市辖区" in a municipality's addresses. */
const GAP = /^[\s/-]*/
const GAP_WITH_PLACEHOLDER = /^[\s/-]*(市辖区[\s/-]*)?/
const RANK = /(特别行政区|自治[区州县旗]|地区|新区|街道|[省市盟区县旗镇])$/
const PEOPLES =
  /^(.{2,}?)(?:[壮回藏苗彝傣白侗瑶羌黎满畲]族|维吾尔|朝鲜族|土家族|哈尼族|布依族|傈僳族|蒙古|哈萨克|柯尔克孜)/
/** "南京东路" and "中山公园" are not in 南京 or 中山. */
const PLACE_NAMED_AFTER = /^[东南西北中]?(路|街|大[道街厦学]|门|公园|广场|花园|小区)/
/** Most towns have a zone of such a name, and the tree knows a few of them. */
const ANY_TOWNS_ZONE = /^(经济|技术|高新|工业|产业|开发|园)+区$/
/** Several cities have a town of the same name, too: the tree knows the 沙溪镇 of 中山, but not that of 太仓. */
const ANY_CITYS_TOWN = /(镇|乡|街道|新区)$/
const BY_RANKS =
  /(?:((?:北京|天津|上海|重庆)市?|(?:黑龙江|[^\s\d]{2})省|[^\s\d]{2,5}自治区) ?)?(?:([^\s\d]{2,8}?(?:市|自治州|地区|盟)) ?)?([^\s\d]{1,7}?[区县旗])?/g

/** "广西壮族自治区" → "广西", "浦东新区" → "浦东" */
function shortName(name: string) {
  const stem = name.replace(RANK, '')
  return PEOPLES.exec(stem)?.[1] ?? stem
}

/** How the text spells this name at its very start, if it does. The rank may be an outdated one: "崇明县". */
function spelling(name: string, text: string) {
  if (text.startsWith(name)) return name
  const short = shortName(name)
  if (short.length < 2 || !text.startsWith(short)) return undefined
  const rest = text.slice(short.length)
  if (PLACE_NAMED_AFTER.test(rest)) return undefined
  return short + (/^(自治[区州县]|[省市区县州])/.exec(rest)?.[0] ?? '')
}

/** The few branches of the tree that the text could mean at all. */
function mentionedIn(text: string, nodes: RegionNode[] | undefined): RegionNode[] {
  return (nodes ?? []).flatMap(node => {
    const children = mentionedIn(text, node.children)
    return children.length || text.includes(node.name.slice(0, 2)) ? { ...node, children } : []
  })
}

function readOn(text: string, soFar: Reading, nodes: RegionNode[] = []): Reading[] {
  const rest = text.slice(soFar.end)
  return nodes.flatMap(({ name, children }) => {
    const inferred = { ...soFar, names: [...soFar.names, name] }
    const leavingItOut = readOn(text, inferred, children)
    const next = soFar.written.length ? rest.replace(name === '市辖区' ? GAP : GAP_WITH_PLACEHOLDER, '') : rest
    const word = spelling(name, next)
    if (!word) return leavingItOut
    const read = {
      ...inferred,
      written: [...soFar.written, word],
      end: text.length - next.length + word.length,
      weight: soFar.weight + word.length + (word === name ? 0.5 : 0),
    }
    return [read, ...readOn(text, read, children), ...leavingItOut]
  })
}

/** A single name can be chance: "王朝阳" is a person and "幸福里东区" an estate. */
function isCredible(text: string, { written: [word = '', second], names, start }: Reading) {
  if (second) return true
  const isInFull = word === names.at(-1)
  const startsWord = start === 0 || text[start - 1] === ' '
  if (isInFull && word.length > 2) return true
  return word.length > 1 && startsWord && (isInFull || names.length < DISTRICT_DEPTH)
}

function findByTree(text: string, tree: RegionNode[]): Reading | undefined {
  const nodes = mentionedIn(text, tree)
  const readings = Array.from({ length: text.length }, (_, start) =>
    readOn(text, { names: [], written: [], weight: 0, start, end: start }, nodes),
  )
    .flat()
    .filter(reading => isCredible(text, reading))
    .sort((one, other) => other.weight - one.weight)
  const [best] = readings
  if (!best) return undefined
  if (best.written.every(word => ANY_TOWNS_ZONE.test(word))) {
    // Only what stands before it can tell whose it is.
    const owner = findByTree(text.slice(0, best.start), tree)
    if (owner && !owner.written.every(word => ANY_CITYS_TOWN.test(word))) return owner
    // It stays in the street, and the user chooses the district.
    const start = text.lastIndexOf(' ', best.start) + 1
    return { ...best, names: ['', '', ...best.written], start, end: start }
  }
  // Several cities have a "鼓楼区". Only what all equally good readings agree on counts: a parcel is not sent on a guess.
  const rivals = readings.filter(reading => reading.start === best.start && reading.weight === best.weight)
  const names = best.names.map((name, level) => (rivals.every(rival => rival.names[level] === name) ? name : ''))
  return { ...best, names }
}

function findByRanks(text: string) {
  const found = [...text.matchAll(BY_RANKS)].find(([stretch]) => stretch)
  if (!found) return undefined
  const [stretch, province = '', city = '', district = ''] = found
  return { names: [province, city, district], start: found.index, end: found.index + stretch.length }
}

/** Without a tree only the ranks (省, 市, 区) tell where the region stands. */
export const findRegion = (text: string, tree: RegionNode[]): RegionInText | undefined =>
  tree.length ? findByTree(text, tree) : findByRanks(text)
