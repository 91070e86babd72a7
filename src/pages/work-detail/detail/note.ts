// A one-click note: first an outline of its pages, then a picture for each, then its copy.
import type { WorkSubTask } from '@/biz/studio/api'
import type { AiWorkView } from '@/biz/studio/work-view'

const STEP_STATES = new Map(
  Object.entries({ completed: '已完成', failed: '失败', deleted: '已删除', processing: '生成中' }),
)

const isKept = ({ status }: WorkSubTask) => status !== 'deleted'
const linesOf = (...lines: (string | undefined)[]) => lines.filter(Boolean).join('\n')

export function noteStages({ subTasks, resultText }: Pick<AiWorkView, 'subTasks' | 'resultText'>) {
  const copyStep = subTasks.find(({ stage, status }) => stage === 'copy' && status === 'completed')
  return {
    outline: subTasks.filter(({ stage }) => stage === 'outline'),
    images: subTasks.filter(step => step.stage === 'image' && isKept(step)),
    isCopyWritten: copyStep !== undefined,
    copy: copyStep?.content || resultText,
  }
}

export const stepStateText = ({ status }: WorkSubTask) => STEP_STATES.get(status) ?? '等待中'

export function outlineStateText(steps: WorkSubTask[]) {
  if (steps.some(({ status }) => status === 'processing' || status === 'pending')) return '生成中'
  return steps.some(({ status }) => status === 'failed') ? '部分失败' : `${steps.length} 页已生成`
}

export const outlinePageText = ({ title, prompt }: WorkSubTask) => linesOf(title, prompt)

export const wholeOutlineText = (steps: WorkSubTask[]) =>
  steps
    .filter(isKept)
    .map(step => linesOf(`P${step.taskIndex} ${step.label ?? ''}`.trim(), outlinePageText(step)))
    .join('\n\n')

/** The first line is the title, with or without "标题：". A copy of one line is its own body too. */
export function splitNoteCopy(text: string) {
  const copy = text.trim()
  const [first = '', ...rest] = copy.split(/\r?\n/)
  const labelled = /^标题[：:]\s*(.+)$/.exec(first.trim())?.[1]
  const lines = labelled ? rest.map(line => line.trimEnd().replace(/^正文[：:]?$/, '')) : rest
  return { title: labelled ?? first.trim(), body: lines.join('\n').trim() || copy }
}
