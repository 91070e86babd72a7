import { aiModelLabel } from '@/biz/studio/work-labels'
import type { CreationForm } from './form'
import { creationLabels } from './labels'
import { filled } from './media-lists'
import type { CreationRules } from './rules'

/** What the member is about to pay for, as the confirmation lists it. */
export function costRows(rules: CreationRules, form: CreationForm) {
  const { hasField } = rules
  const references = filled(form.images).length || filled([form.image]).length
  const rows = {
    生成模型: aiModelLabel(rules.selectedVariant?.modelName || creationLabels(rules).model),
    生成时长: hasField('duration') && form.duration,
    清晰度: hasField('resolution') && form.resolution,
    生成数量: hasField('imageCount') && `${form.imageCount}张`,
    参考图片: references > 0 && `${references}张`,
  }
  return Object.entries(rows).filter(([, value]) => value)
}
