import { expect, test } from 'vitest'
import { KitError } from '@/kit/error'
import { errorText } from './error'

test.each([
  [new Error('库存不足'), '库存不足'],
  [new TypeError("Cannot read properties of null (reading 'id')"), '请重试'],
  [new KitError('request', 'timeout'), '请重试'],
  [Object.assign(new KitError('chooseImage', 'denied'), { message: '未获得相册权限' }), '未获得相册权限'],
  [undefined, '请重试'],
])('of %s the user reads "%s"', (error, text) => expect(errorText(error, '请重试')).toBe(text))
