// The two steps of choosing an inviter: who a keyword names, and the write.
import { type InviterPreview, updateParent } from '@/tamsel/api/member/user'
import { sleep } from '@/tamsel/helper/async'
import { newUuidV4 } from '@/tamsel/helper/id'
import { itemsOf } from '@/tamsel/helper/list'
import { textOf } from '@/tamsel/helper/text'
import { answerOf, type Id, isSuccess } from '@/tamsel/request'

export const KEYWORD_LENGTH = 32
const ATTEMPTS = 3
const RETRY_MS = 1500

export interface Preview {
  candidate?: NonNullable<InviterPreview['newParent']>
  isEligible: boolean
  tips: string[]
}

export const NO_PREVIEW: Preview = { isEligible: false, tips: [] }

const isControlCharacter = (character: string) => character < ' ' || character === '\u007f'

export const isValidKeyword = (keyword: string) =>
  keyword !== '' && keyword.length <= KEYWORD_LENGTH && ![...keyword].some(isControlCharacter)

export const readPreview = ({ newParent, eligible, riskTips }: InviterPreview): Preview => ({
  candidate: newParent ?? undefined,
  isEligible: eligible === true && Number(newParent?.userId) > 0,
  tips: itemsOf(riskTips).map(textOf).filter(Boolean),
})

export const objectionOf = ({ tips }: Preview) => tips[0] ?? '该用户不能绑定为邀请人'

export const newBindingNumber = () => `parent-change-${newUuidV4()}`

/** As a number, a 19-digit id would be rounded into somebody else's. */
const wireId = (id: Id) => (Number.isSafeInteger(Number(id)) ? Number(id) : id)

/** Asks again while the backend is still working on it and the member is still there. Resolves the last answer. */
export async function submitInviterChange(userId: Id, requestId: string, isHere: () => boolean) {
  for (let attempt = 1; ; attempt++) {
    const answer = await answerOf(updateParent({ requestId, newParentUserId: wireId(userId) }))
    if (!isSuccess(answer) || answer.data?.status !== 'PROCESSING' || attempt === ATTEMPTS) return answer
    await sleep(RETRY_MS)
    if (!isHere()) return answer
  }
}
