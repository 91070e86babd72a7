import { shallowReactive } from 'vue'

export interface Toast {
  title: string
  mask: boolean
  icon?: 'success' | 'error'
}

export interface ModalOptions {
  title?: string
  /** Line breaks are kept. In an editable dialog it is the field's first text. */
  content?: string
  showCancel?: boolean
  cancelText?: string
  confirmText?: string
  /** The answer loses something: it is drawn as a plain button with red text. */
  destructive?: boolean
  editable?: boolean
  placeholderText?: string
}

export interface ModalResult {
  confirm: boolean
  cancel: boolean
  /** What was typed into an editable dialog. */
  content: string
}

export type Question = { id: number; dismiss(): void } & (
  | { kind: 'modal'; options: ModalOptions; confirm(content: string): void }
  | { kind: 'sheet'; title?: string; itemList: string[]; choose(tapIndex: number): void }
)

export const messages = shallowReactive({
  toast: undefined as Toast | undefined,
  /** `holdsPage`: it is for more than reading, which the user may leave. */
  loading: { count: 0, title: '', mask: false, isModest: false, holdsPage: false },
  /** Shown one at a time, in the order they were asked. */
  questions: [] as Question[],
})
