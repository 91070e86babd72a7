/*
 * Checks that a work can be traced back to the form it was ordered from. A form is opened and
 * perhaps filled, order turns it into a finished work, and regenerate opens a second form from the
 * address and handover that navigateTo receives. Both tests sign in on the shared backend first
 * and then chain these steps. One compares capability and price across the studio's tools, the
 * other the values that were filled in.
 */
import { expect, it, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { type AiOrder, ThirdPartyApi } from '@/biz/studio/api'
import { regenerateWork } from '@/biz/studio/regenerate'
import { fetchCapabilities } from '@/biz/studio/tool-cards'
import { normalizeAiWork } from '@/biz/studio/work-view'
import { navigateTo } from '@/kit/pages'
import { parseQuery, splitAddress } from '@/kit/pages/query'
import { type CreationDraft, loadCreationEntry } from './entry'
import { askEstimate } from './estimate'
import type { CreationForm } from './form'
import { buildCapabilityOrderRequest } from './order'
import type { CreationQuery } from './query-text'
import { orderIdsOf } from './task-orders'
import { useCreationForm } from './use-creation-form'

const backend = useStandIn()

// Just navigateTo is replaced, so that its recorded arguments can be read; the module's other
// exports stay real.
vi.mock('@/kit/pages', async original => ({ ...(await original()), navigateTo: vi.fn(async () => {}) }))

const openForm = async (query: CreationQuery, draft?: CreationDraft) =>
  useCreationForm(await loadCreationEntry(query, draft), draft)

/** The form that "再次生成" opens for this work. */
async function regenerate(work: AiOrder) {
  regenerateWork(normalizeAiWork(work))
  // The mock isn't cleared between rounds of the loop below, so the last call is the one that
  // belongs to this work.
  const [address = '', opening] = vi.mocked(navigateTo).mock.lastCall ?? []
  const creation = await openForm(parseQuery(splitAddress(address)[1]), opening?.handover as CreationDraft)
  creation.applyRegenerateDraft()
  return creation
}

/** Orders what the form holds, and gives the work as soon as it is made. */
async function order({ rules, form }: Awaited<ReturnType<typeof openForm>>) {
  const placed = await ThirdPartyApi.submitCapabilityOrder(buildCapabilityOrderRequest(rules.value, form))
  // Without moving the time on by 20 seconds, the detail would be asked for at the very moment of
  // ordering.
  await backend.stepTime(20_000)
  return (await ThirdPartyApi.getGenerateDetail(orderIdsOf(placed).aiOrderId)) ?? {}
}

it('reopens every tool of the studio for its own works, at its own price', async () => {
  await backend.signIn()
  // Both records are filled for all tools and compared once at the end, so a failure shows each
  // tool that differs.
  const paid: Record<string, unknown> = {}
  const offered: Record<string, unknown> = {}
  for (const { code = '', featureKey } of await fetchCapabilities()) {
    const work = await order(await openForm({ feature: featureKey, capabilityCode: code }))
    // toEqual tells '5' from 5, so the amount is made a number before it meets the estimate.
    paid[code] = [code, Number(work.computeAmount)]

    const again = await regenerate(work)
    const price = await askEstimate(again.rules.value, again.form)
    offered[code] = [again.rules.value.capability?.code, price?.amount]
  }
  expect(offered).toEqual(paid)
})

it.each<[string, Partial<CreationForm>]>([
  // Not the video that the work has become.
  ['actionTransfer', { image: 'person.png', video: 'dance.mp4' }],
  ['video', { resolution: '480p', duration: '5s', aspectRatio: '16:9' }],
  ['textToSpeech', { text: '大家好', emotion: '开心', speed: '1.2' }],
  ['aiWatermarkRemove', { image: 'poster.png', maskUrl: 'mask.png' }],
  [
    'productReplace',
    { images: ['a.png', 'b.png'], dynamicTextInputs: { targetDescription: '耳环', replaceRegion: '背景' } },
  ],
])('fills %s with what its work was made from: %j', async (feature, values) => {
  await backend.signIn()
  const creation = await openForm({ feature })
  creation.fill(values)
  // toMatchObject looks at the listed values alone; other fields of the form may differ.
  expect((await regenerate(await order(creation))).form).toMatchObject(values)
})
