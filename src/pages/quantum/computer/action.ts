// An action keeps its request number, across restarts too, until the backend has said what became of it.
import {
  auto,
  boost,
  burn,
  type QuantumActionBodies,
  type QuantumActionKind,
  type QuantumActionRequest,
  start,
  upgrade,
} from '@/tamsel/api/energy/quantum'
import { randomText } from '@/tamsel/helper/id'
import type { Answer, Id } from '@/tamsel/request'

const FIRST_BUSINESS_CODE = 1_000_000_000

export interface QuantumPendingAction<Kind extends QuantumActionKind = QuantumActionKind> {
  kind: Kind
  data: QuantumActionRequest<Kind>
}

export type QuantumActionBody = QuantumActionBodies[QuantumActionKind]

const OPERATIONS: { [Kind in QuantumActionKind]: (data: QuantumActionRequest<Kind>) => Promise<Answer> } = {
  start,
  upgrade,
  auto,
  burn,
  boost,
}

export const quantumPendingKey = (userId: Id) => `quantum:pending:${userId}`

export const createQuantumAction = (kind: QuantumActionKind, body: QuantumActionBody): QuantumPendingAction => ({
  kind,
  data: { ...body, requestNo: `q-${Date.now().toString(36)}-${randomText(10)}` },
})

export const sendQuantumAction = <Kind extends QuantumActionKind>({ kind, data }: QuantumPendingAction<Kind>) =>
  OPERATIONS[kind](data)

/** For what comes out of storage. */
export const isSendable = (action: Partial<QuantumPendingAction> | undefined): action is QuantumPendingAction =>
  Object.keys(OPERATIONS).includes(action?.kind ?? '') && !!action?.data?.requestNo

/** Carried out or refused. After a crash of the backend, an ended session or no answer, it may be either. */
export function isDefinite(answer: Answer) {
  if (!answer || typeof answer.code !== 'number') return false
  return (answer.code < 500 && answer.code !== 401) || answer.code >= FIRST_BUSINESS_CODE
}
