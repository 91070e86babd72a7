const group = (id: number, name: string, denominations: number[]) => ({
  id,
  name,
  children: denominations.map(denomination => ({ id: id * 1000 + denomination, parentId: id, denomination })),
})

/**
 * A sample phone-product list in the older answer form: `code` 200 for success and the payload under `result`.
 * @public
 */
export const goodsList = {
  success: true,
  message: '操作成功',
  code: 200,
  result: [
    group(1, '移动快充', [50, 100, 200]),
    group(2, '移动慢充', [100, 200]),
    group(3, '联通快充', [50, 100, 200]),
    group(4, '联通慢充', [100, 200]),
    group(5, '电信快充', [50, 100, 200]),
    group(6, '电信慢充', [100, 200]),
    group(7, '广电快充', [50, 100]),
  ],
  timestamp: 1_735_689_600_000,
}
