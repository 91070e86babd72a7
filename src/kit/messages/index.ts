import { effectScope, watch } from 'vue'
import { KitError } from '../error'
import { topPage } from '../pages/stack'
import { type ModalOptions, type ModalResult, messages, type Question, type Toast } from './state'

export type { ModalOptions, ModalResult }

type ToastOptions = Partial<Pick<Toast, 'mask' | 'icon'>> & { duration?: number }

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** A new toast replaces the one that shows. With `mask` it blocks touches while it shows. */
export function showToast(title: string, { duration = 2000, mask = false, icon }: ToastOptions = {}) {
  hideToast()
  if (!title) return
  messages.toast = { title, mask, icon }
  toastTimer = setTimeout(hideToast, duration)
}

export function hideToast() {
  clearTimeout(toastTimer)
  messages.toast = undefined
}

/**
 * Counted: the indicator stays until every `showLoading` has had its `hideLoading`. A modest one is not seen where the
 * page itself shows that it is at work. The mask leaves the ways out of the page open unless the work `holdsPage`.
 */
export function showLoading(title = '', { mask = true, isModest = false, holdsPage = true } = {}) {
  const { loading } = messages
  const isFirst = loading.count === 0
  messages.loading = {
    count: loading.count + 1,
    title,
    mask: mask || (!isFirst && loading.mask),
    isModest: isModest && (isFirst || loading.isModest),
    holdsPage: holdsPage || (!isFirst && loading.holdsPage),
  }
}

export function hideLoading() {
  messages.loading = { ...messages.loading, count: Math.max(0, messages.loading.count - 1) }
}

/**
 * Shows the indicator for as long as the work takes, however it ends. `endsWithPage` is for reading and
 * uploading: when the user leaves the page, it goes on without the indicator, which would lock the next page.
 */
export async function whileLoading<Result>(
  title: string,
  work: () => Promise<Result>,
  { endsWithPage = false, isModest = false } = {},
) {
  const showing = effectScope(true)
  function end() {
    if (!showing.active) return
    showing.stop()
    hideLoading()
  }

  showLoading(title, { isModest, holdsPage: !endsWithPage })
  if (endsWithPage) showing.run(() => watch(topPage, end, { flush: 'sync' }))
  try {
    return await work()
  } finally {
    end()
  }
}

let lastQuestionId = 0

function ask<Result>(create: (id: number, resolve: (result: Result) => void) => Question) {
  const id = ++lastQuestionId
  return new Promise<Result>(resolve => {
    const question = create(id, result => {
      messages.questions = messages.questions.filter(open => open.id !== id)
      resolve(result)
    })
    messages.questions = [...messages.questions, question]
  })
}

/** A dialog with one question. The back key answers it with `cancel`. */
export function showModal(options: ModalOptions) {
  return ask<ModalResult>((id, answer) => ({
    id,
    kind: 'modal',
    options,
    confirm: content => answer({ confirm: true, cancel: false, content }),
    dismiss: () => answer({ confirm: false, cancel: true, content: '' }),
  }))
}

/** A choice from below. Dismissing it rejects with an `errMsg` that contains "cancel". */
export async function showActionSheet({ title, itemList }: { title?: string; itemList: string[] }) {
  const tapIndex = await ask<number | undefined>((id, answer) => ({
    id,
    kind: 'sheet',
    title,
    itemList,
    choose: answer,
    dismiss: () => answer(undefined),
  }))
  if (tapIndex === undefined) throw new KitError('showActionSheet', 'cancel')
  return { tapIndex }
}

/** Answers every open dialog and sheet as its "取消" would. */
export function dismissQuestions() {
  for (const { dismiss } of messages.questions) dismiss()
}
