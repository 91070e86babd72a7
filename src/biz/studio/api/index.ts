import { peekStorage, setStorage } from '@/kit/storage'
import { withQuery } from '@/tamsel/helper/query'
import type { Id } from '@/tamsel/request'
import { capabilities } from './capabilities'
import { extractFirstHttpUrl } from './note-link'
import { postAiOrder } from './post-order'
import type { AiOrder } from './records'
import { shopTasks } from './shop-tasks'
import { submitters } from './submitters'
import { uploadAiFile } from './upload'
import { works } from './works'
import { generateDigitalHumanScriptStream } from './write-stream'

export type * from './records'

const API_TOKEN_KEY = 'thirdPartyApiToken'

/** The client of the AI-order backend. Its members resolve the answer's `data`, and reject in every other case. */
export const ThirdPartyApi = {
  ...submitters,
  ...works,
  ...capabilities,
  ...shopTasks,
  generateDigitalHumanScriptStream,

  refreshXhsPublishQrcode: (id: Id) =>
    postAiOrder<AiOrder['resultDetail']>(withQuery('xhs/publish-qrcode/refresh', { id }), {}, '刷新中...'),
  deleteXhsOneclickOutline: (body: object) => postAiOrder<unknown>('xhs-oneclick/outline/delete', body, '处理中...'),
  regenerateXhsOneclickImage: (body: object) => postAiOrder<unknown>('xhs-oneclick/image/regenerate', body),
  generateXhsOneclickCopy: (body: object) => postAiOrder<unknown>('xhs-oneclick/copy/generate', body),

  uploadImage: (filePath: string) => uploadAiFile(filePath, '图片'),
  uploadAudio: (filePath: string) => uploadAiFile(filePath, '音频'),

  /** No request sends this token: they all carry the member's own. */
  setApiToken: (token: string) => setStorage(API_TOKEN_KEY, token),
  getToken: () => peekStorage<string>(API_TOKEN_KEY),
  extractFirstHttpUrl,
}
