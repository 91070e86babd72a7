// The host measures a package, so that a large file never has to lie in the web view's memory.
import { toFullPath } from '@/kit/files'
import { sleep } from '@/tamsel/helper/async'
import { randomText } from '@/tamsel/helper/id'
import { textOf } from '@/tamsel/helper/text'
import { askBridge, hasBridgeMethod, waitForBridge } from '../native-host/bridge'
import type { BridgeMethod } from '../native-host/direct-bridge'
import { parseHostResult } from '../native-host/result'
import type { UpdateItem } from './items'
import { demand, isSha256 } from './manifest'

const NEEDED_METHODS: BridgeMethod[] = ['verifyApk', 'startFileVerification', 'pollFileVerification']
const POLL_MS = 100
const VERIFICATION_LIMIT_MS = 180_000
const MALFORMED = '安装包校验结果格式错误'

/** Asked before a package is downloaded, too, which would otherwise be for nothing. */
export async function demandVerifier() {
  await waitForBridge()
  demand(NEEDED_METHODS.every(hasBridgeMethod), '当前 App 不支持内存安全校验，请更新原生 App 后重试')
}

/** How the bridge is told a file and what it ought to be. */
export const expectedFile = (
  filePath: string,
  { packageSize, packageSha256 }: UpdateItem,
): [string, string, string] => [toFullPath(filePath), String(packageSize), packageSha256]

function readAnswer(answer: unknown) {
  try {
    return parseHostResult(answer)
  } catch (cause) {
    throw new Error(MALFORMED, { cause })
  }
}

export function parseVerificationResult(answer: unknown) {
  const result = readAnswer(answer)
  demand(result?.ok, result?.message || '安装包完整性校验失败')
  const actualSize = Number(result.actualSize)
  const actualSha256 = textOf(result.actualSha256).toLowerCase()
  demand(Number.isSafeInteger(actualSize) && actualSize > 0 && isSha256(actualSha256), MALFORMED)
  return { actualSize, actualSha256 }
}

async function pollResult(verificationId: string) {
  const deadline = Date.now() + VERIFICATION_LIMIT_MS
  for (;;) {
    const state = askBridge('pollFileVerification', verificationId)
    if (state?.ready) return state.result
    demand(Date.now() < deadline, '更新包校验超时，请重试')
    await sleep(POLL_MS)
  }
}

/** Resolves the verification's id once the file has the published size and hash. An app package may name no size. */
export async function verifyFileNatively(filePath: string, item: UpdateItem) {
  await demandVerifier()
  const verificationId = `update-${Date.now()}-${randomText(12, 16)}`
  const started = askBridge('startFileVerification', verificationId, ...expectedFile(filePath, item))
  demand(started?.ok, started?.message || '无法启动更新包校验')

  const { actualSize, actualSha256 } = parseVerificationResult(await pollResult(verificationId))
  demand(!item.packageSize || actualSize === item.packageSize, '更新包大小校验失败')
  demand(actualSha256 === item.packageSha256.toLowerCase(), '更新包完整性校验失败')
  return verificationId
}
