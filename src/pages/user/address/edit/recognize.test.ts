import { describe, expect, test } from 'vitest'
import regions from '#sandbox/data/regions.json' with { type: 'json' }
import { findAreaByName, recognizeAddress } from './recognize'

const MOBILE = '13800138000'
const WEST_LAKE = '浙江省 杭州市 西湖区'

describe('a pasted address', () => {
  // biome-ignore format: one case a line
  test.each([
    ['张三 138-0013-8000 北京 朝阳区 望湖路18号', '张三', '北京市 北京市 朝阳区', '望湖路18号'],
    ['张三13800138000浙江省杭州市西湖区文三路100号', '张三', WEST_LAKE, '文三路100号'],
    ['浙江省杭州市西湖区文三路100号，李四，13800138000', '李四', WEST_LAKE, '文三路100号'],
    ['浙江杭州西湖文三路100号李小四13800138000', '李小四', WEST_LAKE, '文三路100号'],
    ['13800138000 杭州市西湖区 竹影巷 7 号 前台代收 沈小姐', '沈小姐', WEST_LAKE, '竹影巷 7 号 前台代收'],
    ['收货人: 林知夏\n手机号码: 13800138000\n所在地区: 浙江省杭州市西湖区\n详细地址: 竹影巷7号', '林知夏', WEST_LAKE, '竹影巷7号'],
    ['地址：浙江省/杭州市/西湖区 竹影巷7号；邮编：310012；收件人：晨曦科技；联系电话：13800138000', '晨曦科技', WEST_LAKE, '竹影巷7号'],
    ['麻烦寄给 王五 13800138000 中国浙江省杭州市西湖区竹影巷7号 310012', '王五', WEST_LAKE, '竹影巷7号'],
    ['Anna Lee +86 138 0013 8000 上海浦东张江路88号 A座', 'Anna Lee', '上海市 上海市 浦东新区', '张江路88号 A座'],
    ['买买提·艾力 13800138000 新疆乌鲁木齐天山区青年路5号', '买买提·艾力', '新疆维吾尔自治区 乌鲁木齐市 天山区', '青年路5号'],
    ['王朝阳 13800138000 吉林长春朝阳区红旗街9号', '王朝阳', '吉林省 长春市 朝阳区', '红旗街9号'],
    ['赵六 13800138000 吉林市船营区北京路3号', '赵六', '吉林省 吉林市 船营区', '北京路3号'],
    ['赵六 13800138000 北京市市辖区海淀区学院路5号', '赵六', '北京市 北京市 海淀区', '学院路5号'],
    ['赵六 13800138000 上海市崇明县城桥镇8号', '赵六', '上海市 上海市 崇明区', '城桥镇8号'],
    ['赵六 13800138000 重庆市丰都县平都大道2号', '赵六', '重庆市 县 丰都县', '平都大道2号'],
    ['赵六 13800138000 海南省琼海市银海路6号', '赵六', '海南省 省直辖县 琼海市', '银海路6号'],
    ['赵六 13800138000 广西南宁青秀区民族大道1号', '赵六', '广西壮族自治区 南宁市 青秀区', '民族大道1号'],
    ['赵六 13800138000 内蒙古呼和浩特赛罕区大学路1号', '赵六', '内蒙古自治区 呼和浩特市 赛罕区', '大学路1号'],
    ['赵六 13800138000 湖北恩施州利川市清江大道4号', '赵六', '湖北省 恩施土家族苗族自治州 利川市', '清江大道4号'],
    ['赵六 13800138000 广东东莞松山湖创新三路9号', '赵六', '广东省 东莞市 松山湖', '创新三路9号'],
    ['赵六 13800138000 海淀区学院路5号', '赵六', '北京市 北京市 海淀区', '学院路5号'],
    ['杭州市西湖区竹影巷7号 1301 13800138000', '', WEST_LAKE, '竹影巷7号 1301'],
    ['杭州市西湖区 金沙苑 13800138000', '', WEST_LAKE, '金沙苑'],
    ['赵六 13800138000 浙江省杭州市西湖区', '赵六', WEST_LAKE, ''],
    ['赵六 13800138000 慈溪市观海卫镇工业园区1号', '赵六', '浙江省 宁波市 慈溪市', '观海卫镇工业园区1号'],
    ['赵六 13800138000 寿光市经济开发区东城街道1号', '赵六', '山东省 潍坊市 寿光市', '经济开发区东城街道1号'],
    ['赵六 13800138000 徐州工业园区东兴路5号', '赵六', '江苏省 徐州市 工业园区', '东兴路5号'],
    ['杭州市西湖区竹影巷7号3幢150213800138000李四', '李四', WEST_LAKE, '竹影巷7号3幢1502'],
    ['赵六 130102199003071234 138 0013 8000 杭州市西湖区竹影巷7号', '赵六', WEST_LAKE, '130102199003071234 竹影巷7号'],
    ['400-188-6666 1301 赵六 13800138000 杭州市西湖区竹影巷7号', '赵六', WEST_LAKE, '400-188-6666 1301 竹影巷7号'],
    // The district is missing, or several cities have one of that name.
    ['赵六 13800138000 上海南京东路100号', '赵六', '', '南京东路100号'],
    ['赵六 13800138000 北京朝阳门内大街2号', '赵六', '', '朝阳门内大街2号'],
    ['赵六 13800138000 江苏省鼓楼区中山路1号', '赵六', '', '中山路1号'],
    ['赵六 13800138000 朝阳区望湖路18号', '赵六', '', '望湖路18号'],
    ['赵六 13800138000 苏州市工业园区星湖街328号', '赵六', '', '工业园区星湖街328号'],
    ['赵六 13800138000 太仓沙溪镇经济开发区1号', '赵六', '', '太仓沙溪镇经济开发区1号'],
    ['赵六 13800138000 胜浦工业园区江浦路50号', '赵六', '', '胜浦工业园区江浦路50号'],
  ])('%j', (text, name, areaName, detail) => {
    const regionMatched = areaName !== ''
    expect(recognizeAddress(text, regions)).toMatchObject({ name, mobile: MOBILE, areaName, detail, regionMatched })
  })

  test.each([
    ['(+86)13800138000', MOBILE],
    ['8613800138000', MOBILE],
    ['1380 0138 000', MOBILE],
    ['１３８００１３８０００', MOBILE],
    ['1380013800012', MOBILE],
    ['0571-87654321', '05718765432'],
    ['', ''],
  ])('gives the phone %j as %j', (phone, mobile) => {
    expect(recognizeAddress(`张三 ${phone} 杭州市西湖区竹影巷7号`, regions)).toMatchObject({
      name: '张三',
      mobile,
      areaId: 330106,
      detail: '竹影巷7号',
    })
  })

  test.each(['今晚一起吃饭吗', '王朝阳 13800138000', '张三 13800138000 幸福里东区3栋', '南京东路100号'])(
    '%j names no region',
    text => expect(recognizeAddress(text, regions)).toBeUndefined(),
  )

  test.each(['北京 朝阳区 ', '浙江省杭州市西湖区'])('in %j still gives the rest when there is no tree', region => {
    expect(recognizeAddress(`张三 ${MOBILE} ${region}望湖路18号`, [])).toMatchObject({
      name: '张三',
      mobile: MOBILE,
      detail: '望湖路18号',
      areaId: null,
      regionMatched: false,
    })
  })

  test('finds every district of the tree that is written out in full', () => {
    const missed = regions.flatMap(province =>
      province.children.flatMap(city =>
        city.children
          .map(district => [province.name, city.name, district.name])
          .filter(names => recognizeAddress(`${names.join('')}望湖路1号`, [province])?.areaName !== names.join(' ')),
      ),
    )
    expect(missed).toEqual([])
  })
})

test.each([
  ['北京', '北京市'],
  [' 香港 ', '香港特别行政区'],
  ['广西壮族', '广西壮族自治区'],
  ['广西', undefined],
  ['省', undefined],
])('the name %j finds the node %j', (text, name) => {
  expect(findAreaByName(regions, text)?.name).toBe(name)
})
