/*
 * Turns generation requests into works of the asking member and answers later questions about
 * them. An order settles type, model and price, passes them to orderWork and returns just a
 * receipt, whose ids are then used to ask for the work or its status. Steps of a note and its
 * publishing code are changed on the work itself, which counts on ownWork handing out the stored
 * object. The picture of that code is drawn on request by the entry under files.
 */
import { renderSVG } from 'uqr'
import type { CapabilityOrderRequest, WorkSubTask } from '@/biz/studio/api/records'
import { type Call, defineArea, refuse } from '../core/area'
import { PICTURE_HOST } from '../core/hosts'
import { nextId, type World } from '../core/world'
import { type Inputs, modelPrice, orderedTool } from './prices'
import { NOTE_COPY, publishPageUrl, publishQr, resultPicture } from './results'
import { orderWork, ownWork, type Work, worksOf } from './work'

/** The operations of the features without a capability: what each makes, and on which model unless the order says. */
const OWN_PATHS: Record<string, [type: string, model: string]> = {
  'nano-banana2': ['image', 'gpt-image2'],
  'xhs-oneclick': ['image', 'xhs-oneclick'],
  'clothing-extract': ['image', 'clothing-extract'],
  video: ['video', 'xskill-super-seed2-lite'],
  'head-tail': ['video', 'head-tail'],
  'hot-video': ['video', 'hot-video'],
  'hot-video-simple': ['video', 'hot-video'],
  'infinite-talk': ['video', 'digital-human'],
  'infinite-talk2': ['video', 'infinite-talk2'],
  'pay-new-year': ['video', 'pay-new-year'],
  tvc: ['tvc', 'tvc'],
  'tvc-line': ['tvc', 'tvc-line'],
  xhs: ['text', 'xhs-generate'],
  'xhs/rewrite': ['text', 'xhs-rewrite'],
  'image-to-text': ['text', 'image-to-text'],
  'watermark-remove': ['text', 'watermark-remove'],
  'prompt-reverse': ['text', 'prompt-reverse'],
}

const receipt = ({ id, taskId }: Work) => ({ orderId: id, taskId })

/**
 * Makes the handler for one path, with the type fixed and the model as a fallback.
 */
const ordering =
  (type: string, defaultModel: string) =>
  ({ world, member, body: inputs }: Call<Inputs>) => {
    // A model named in the order wins, and the price follows it. An order to tvc with no inputs is
    // priced as a video: 60 for one piece of the default length.
    const model = String(inputs.model ?? defaultModel)
    return receipt(orderWork(world, member, { type, model, inputs, price: modelPrice(model, inputs) }))
  }

/**
 * Tries the task id first and then takes the value for an order id, so a caller may send either
 * part of the receipt.
 */
const workOfTask = ({ world, member }: Call, taskId: unknown) =>
  worksOf(world, member).find(work => work.taskId === taskId) ?? ownWork(world, member, taskId)

type StepCall = Call<{ orderId: unknown; taskIndex?: number }>

/** Changes one step of a finished note, free of charge. */
const changingStep =
  (stage: WorkSubTask['stage'], change: (world: World) => Partial<WorkSubTask>) => (call: StepCall) => {
    // A request without taskIndex means step 1 of the stage.
    const { orderId, taskIndex = 1 } = call.body
    const { subTasks } = ownWork(call.world, call.member, orderId)
    // Stage and index must both fit, so an image step is not taken for the outline step with the
    // same number.
    const step = subTasks?.find(step => step.stage === stage && step.taskIndex === taskIndex)
    // A missing step is refused before the change is worked out, so no new id is used up for it.
    // The found step is altered in place and returned.
    return Object.assign(step ?? refuse(1040002003, '该步骤不存在'), change(call.world))
  }

export default defineArea({
  operations: {
    ...Object.fromEntries(
      Object.entries(OWN_PATHS).map(([path, made]) => [`POST /ai/order/${path}/generate`, ordering(...made)]),
    ),
    'POST /ai/order/audio/clone': ordering('audio', 'audio-clone'),

    'POST /ai/order/capability/submit'({ world, member, body }: Call<CapabilityOrderRequest>) {
      const { tool, price } = orderedTool(body)
      // The tool's name is stored as the title, which the gallery searches along with the prompt.
      const kind = { type: tool.type, model: tool.code, featureKey: tool.featureKey, featureTitle: tool.name }
      return receipt(orderWork(world, member, { ...kind, inputs: body.inputs, price }))
    },

    'GET /ai/order/get': ({ world, member, query }) => ownWork(world, member, query.id),
    'GET /ai/order/get-by-task-id': call => workOfTask(call, call.query.taskId),
    'GET /ai/order/:taskId/status': call => workOfTask(call, call.params.taskId).status,

    'POST /ai/order/xhs-oneclick/outline/delete': changingStep('outline', () => ({ status: 'deleted' })),
    'POST /ai/order/xhs-oneclick/image/regenerate': changingStep('image', world => ({
      fileUrl: resultPicture(nextId(world), 0),
    })),
    'POST /ai/order/xhs-oneclick/copy/generate': changingStep('copy', () => ({
      status: 'completed',
      content: NOTE_COPY,
    })),

    'POST /ai/order/xhs/publish-qrcode/refresh'({ world, member, query }) {
      const { resultDetail } = ownWork(world, member, query.id)
      // A work without results falls back to an empty list and so ends in the same refusal as one
      // without a code.
      const results = resultDetail?.results ?? []
      const at = results.findIndex(({ resultRole }) => resultRole === 'xhs_publish_qrcode')
      if (at < 0) refuse(1040002002, '该作品没有发布二维码')
      // A fresh id makes a new code. It takes the old one's place in the list, so the returned
      // detail already holds it.
      results[at] = publishQr(String(nextId(world)))
      return resultDetail
    },
  },

  files: {
    // The image is drawn from the page id in its own address, so nothing has to be stored for a
    // code.
    [`GET ${PICTURE_HOST}/ai/publish-qr/:pageId`]: ({ params }: Call) =>
      new Response(renderSVG(publishPageUrl(params.pageId ?? '')), { headers: { 'content-type': 'image/svg+xml' } }),
  },
})
