// Takes a pasted "name, phone, address" apart, in whatever order it comes: phone first, then the region, then the name.
import type { RegionNode } from '@/tamsel/api/system/area'
import { findRegion } from './find-region'

/** Anything longer is not an address, and is not searched to its end. */
const LONGEST_TEXT = 500

const POSTCODE = /(?:邮编|邮政编码)[:：\s]*\d{6}|(?:^|\s)\d{6}(?=\s|$)/g
const LABELS = /收货地址|详细地址|所在地区|联系电话|联系方式|手机号码?|手机(?=[:：\s\d])|邮编|电话|地址/g
const NAME_LABELS = /发件人|寄件人|收货人|收件人|联系人|姓名|收货/g
const LABELLED_NAME = /(?:[发寄收]件人|收货人|联系人|姓名) ?[:：] ?([a-z]+(?: [a-z]+)*|[^\s\d:：;；,，。、]+)/i
const SEPARATORS = /[\s:：;；,，。、]+/g

/** The room in "3幢150213800138000" is not the start of the mobile. */
const ROOM_BEFORE_MOBILE = /([幢栋座楼元](?!861)\d{1,4})(?=1[3-9]\d{9}(?!\d))/
/** The surest shape first: neither an order number nor the room in "1301 13800138000" is the start of a mobile. */
const PHONES = [
  /1[3-9]\d{9}(?!\d)/,
  /1[3-9]\d[\s-]+\d{4}[\s-]*\d{4,}/,
  /1[3-9]\d{9,}/,
  /1[3-9](?:[\s-]?\d){9,}/,
  /0\d{2,3}[\s-]?\d{7,8}/,
  /\d{11,}/,
].map(({ source }) => new RegExp(`(^|\\D)(?:[(（]?(?:\\+|00)?86[)）]?[\\s-]*)?(${source})`))

const SURNAMES =
  '王李张刘陈杨黄赵吴周徐孙马朱胡郭何林高罗郑梁谢宋唐许韩邓冯曹彭曾肖田董潘袁蔡蒋余于杜叶程魏苏吕丁任卢姚沈钟姜崔谭陆范汪廖石金韦贾夏付方邹熊白孟秦邱侯江尹薛闫段雷龙黎史陶贺毛郝顾龚邵万覃武钱戴严欧莫孔向常汤'
const PERSON = `[${SURNAMES}][一-龥]{1,2}|[一-龥]{1,2}(?:先生|女士|小姐|老师)`
const WHOLE_NAME = new RegExp(`^(?:${PERSON}|[小老阿][一-龥]|欧阳[一-龥]{2}|[a-z]{2,}(?: [a-z]+)*)$`, 'i')
const NAME_AFTER_DOOR = new RegExp(`(\\d[号室楼栋幢]?)(${PERSON})$`)
const PLACE = /[路街巷道村镇乡区园苑厦楼栋室店站场馆院厂库门口]$/

const isName = (word: string) => WHOLE_NAME.test(word) && !PLACE.test(word)

/** Blanks part words, except inside a name such as "Anna Lee". */
const wordsOf = (text: string): string[] => text.match(/[a-z]{2,}(?: [a-z]{2,})+(?!\S)|\S+/gi) ?? []

function takePhone(text: string) {
  const pattern = PHONES.find(phone => phone.test(text))
  return pattern
    ? { phone: pattern.exec(text)?.[2] ?? '', rest: text.replace(pattern, '$1 ') }
    : { phone: '', rest: text }
}

/** Any word before the region can be the name; a word behind it has to look like one. */
function nameAndDetail(before: string, after: string, labelledName?: string) {
  const leading = wordsOf(before.replace(/中国\s*$/, ''))
  const callings = leading.filter(word => !/\d/.test(word))
  const leadingName = labelledName ?? callings.find(isName)
  const unglued = leadingName
    ? after
    : after.trim().replace(NAME_AFTER_DOOR, (glued, door, name) => (isName(name) ? `${door} ${name}` : glued))
  const trailing = wordsOf(unglued)
  const name = leadingName ?? trailing.filter(isName).at(-1) ?? callings.at(-1) ?? ''
  const detail = [...leading.filter(word => !callings.includes(word)), ...trailing.filter(word => word !== name)]
  return { name, detail: detail.join(' ') }
}

/** Region names come back as the tree spells them, when it knows them. What is not found is the empty text. */
export function parseAddress(pasted: string, tree: RegionNode[]) {
  const plain = pasted.slice(0, LONGEST_TEXT).replace(/[０-９＋－]/g, wide => wide.normalize('NFKC'))
  const { phone, rest } = takePhone(plain.replace(ROOM_BEFORE_MOBILE, '$1 '))
  const unlabelled = rest.replace(POSTCODE, ' ').replace(LABELS, ' ')
  const labelledName = LABELLED_NAME.exec(unlabelled)?.[1]
  const text = unlabelled.replace(LABELLED_NAME, ' ').replace(NAME_LABELS, ' ').replace(SEPARATORS, ' ')

  const { names = [], start = 0, end = 0 } = findRegion(text, tree) ?? {}
  const [province = '', city = '', district = ''] = names
  return { phone, province, city, district, ...nameAndDetail(text.slice(0, start), text.slice(end), labelledName) }
}
