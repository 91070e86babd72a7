/** A talk of several digital humans, who share the feature of the single one. */
export const DIALOGUE_CODE = 'digital-human-dialogue'

/** The backend's feature keys and capability codes for features of the catalogue. */
export const AI_CREATE_FEATURE_ALIASES = new Map([
  ['copywriting', 'watermarkRemove'],
  ['watermark-remove', 'watermarkRemove'],
  ['watermarkRemove', 'watermarkRemove'],
  ['xhs-generate', 'watermarkRemove'],
  ['xhs-oneclick', 'xhsOneclick'],
  ['xhsOneclick', 'xhsOneclick'],
  ['xhsRewrite', 'xhsRewriteStandalone'],
  ['xhs-rewrite', 'xhsRewriteStandalone'],
  ['copywritingRewrite', 'xhsRewriteStandalone'],
  ['xhsRewriteStandalone', 'xhsRewriteStandalone'],
  ['videoGraphicParse', 'watermarkRemove'],
  ['video-graphic-parse', 'watermarkRemove'],
  ['qc-action-transfer-v9', 'actionTransfer'],
  ['action-transfer', 'actionTransfer'],
  ['actionTransfer', 'actionTransfer'],
  [DIALOGUE_CODE, 'digital'],
  ['digitalHumanDialogue', 'digital'],
])

export const resolveFeatureKey = (name = '') => AI_CREATE_FEATURE_ALIASES.get(name) ?? name
