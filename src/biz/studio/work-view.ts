/*
 * Builds the form in which a work is shown by laying computed fields over the order as received.
 * Each field comes from a helper that reads the raw order, while the result helpers get an empty
 * order until the work is complete. Some computed fields replace raw ones of the same name, such
 * as `model`, `errMsg` and `progress`, so the step cannot be repeated on its own output:
 * 'xskill-ark-seedance-2' becomes 'Seedance 2.0', and a second pass would take that for the raw
 * model.
 */
import { itemsOf } from '@/tamsel/helper/list'
import type { AiOrder, WorkSubTask } from './api'
import { formatWorkAmount } from './work-amount'
import { workErrorText } from './work-error'
import { aiModelLabel, formatWorkTime, workConfigTags, workDisplayType, workOrderNoText } from './work-labels'
import { workPromptImages } from './work-references'
import { workPublishQr, workResultAudios, workResultImages, workResultText, workResultVideo } from './work-results'
import { workProgress, workProgressText, workStatusMeta } from './work-status'
import { aiFeatureTitle } from './work-title'

/**
 * Derived from the function, so a field added there appears in the type by itself.
 */
export type AiWorkView = AiOrder & ReturnType<typeof shownFields>

/**
 * Passes on just the fields that can tell of a failure, so the rest of the order, such as its
 * prompt, stays out of the error line.
 */
function failureOf({ errMsg, errorMessage, failedReason, failReason, error, message, resultDetail, data }: AiOrder) {
  return workErrorText({ errMsg, errorMessage, failedReason, failReason, error, message, resultDetail, data })
}

function shownFields(order: AiOrder) {
  const rawModel = String(order.model ?? '')
  // Results count only once the work is complete.
  const made = order.status === 'completed' ? order : {}
  const resultImages = workResultImages(made)
  const promptImages = workPromptImages(order)
  // `??` lets a zero stand: a `computeAmount` of 0 with a price of 5 shows 0.00.
  const amount = order.computeAmount ?? order.finalAmount ?? order.preDeductAmount ?? order.amount ?? order.price
  return {
    rawModel,
    model: aiModelLabel(rawModel),
    errMsg: order.status === 'failed' ? failureOf(order) : '',
    featureTitle: aiFeatureTitle({ ...order, rawModel }),
    displayType: workDisplayType(order),
    statusMeta: workStatusMeta(order.status),
    progress: workProgress(order),
    progressText: workProgressText(order),
    configTags: workConfigTags(order).map(aiModelLabel),
    amountText: formatWorkAmount(amount),
    orderNoText: workOrderNoText(order),
    createTimeText: formatWorkTime(order.createTime || order.date),
    finishTimeText: formatWorkTime(order.finishTime || order.resultDetail?.finishTime),
    resultImages,
    xhsPublishResult: workPublishQr(made),
    promptImages,
    resultVideo: workResultVideo(made),
    resultAudios: workResultAudios(made),
    resultText: workResultText(made),
    previewImage: resultImages[0] ?? promptImages[0] ?? '',
    subTasks: itemsOf<WorkSubTask>(order.subTasks),
    isXhsOneclick: rawModel.toLowerCase() === 'xhs-oneclick',
  }
}

/** The one form in which every screen shows a work. Give it the order as received, never a view. */
export const normalizeAiWork = (order?: AiOrder | null): AiWorkView => ({ ...order, ...shownFields(order ?? {}) })

/** The square leaves the state out of its works: they are all complete. */
export const asPublishedOrder = (order: AiOrder): AiOrder => ({
  ...order,
  status: 'completed',
  inspirationPublished: true,
})
