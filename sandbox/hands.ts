// What a member does on a page that a unit test has drawn, beyond tapping.
import { onTestFinished, vi } from 'vitest'
import { nextTick } from 'vue'
import { messages } from '@/kit/messages/state'

/** Types into the field with this label or placeholder. */
export function typeInto(root: Element, name: string, text: string) {
  const fields = [...root.querySelectorAll<HTMLInputElement>('input, textarea')]
  const field = fields.find(({ ariaLabel, placeholder, labels }) =>
    [ariaLabel, placeholder, labels?.[0]?.textContent?.trim()].includes(name),
  )
  if (!field) throw new Error(`No field is called ${name} in ${root.textContent}`)
  field.value = text
  field.dispatchEvent(new Event('input'))
  return nextTick()
}

/** Lets more than a second pass: whoever taps again on purpose takes longer than for a double tap. */
export function takeTime() {
  const clock = vi.spyOn(performance, 'now')
  clock.mockReturnValue(performance.now() + 1100)
  onTestFinished(() => void clock.mockRestore())
}

/** Answers the dialog that the page has opened. */
export function answerDialog(choice: 'confirm' | 'dismiss') {
  const [question] = messages.questions
  if (question?.kind !== 'modal') throw new Error('The page asks nothing')
  if (choice === 'confirm') question.confirm('')
  else question.dismiss()
}
