import { expect, test } from 'vitest'
import type { Answer } from '@/tamsel/request'
import { readRecord, readRows } from './answer'

const answering = (answer: object | false) => Promise.resolve(answer as Answer<number[]>)

test.each([
  [{ data: [1] }, [1]],
  [{ data: { list: [1] } }, [1]],
  [{ data: null, result: { records: [1] } }, [1]],
  [{ result: { productTree: [1] } }, [1]],
  [{ data: null }, []],
])('the answer %j has the rows %j', async (fields, rows) => {
  expect(await readRows(answering({ code: 0, ...fields }))).toEqual(rows)
})

test.each([false as const, { code: 7, msg: '不行', data: [1] }])('the failure %j is no empty list', async answer => {
  await expect(readRows(answering(answer))).rejects.toThrow()
})

test('a record without its id is a failure, and no record is none', async () => {
  const read = (data: unknown) => readRecord(Promise.resolve({ code: 0, msg: '', data: data as { id: number } }))
  await expect(read({})).rejects.toThrow()
  expect([await read(null), await read({ id: 7 })]).toEqual([undefined, { id: 7 }])
})
