import type { AiCapability, AiToolCategory } from '@/biz/studio/api/records'
import seeds from '../../data/ai-tools.json' with { type: 'json' }
import { defineArea } from '../core/area'

export interface Tool extends AiCapability {
  code: string
  featureKey: string
  name: string
  type: string
  /** Compute for one picture at 2k, ten seconds at 720p, or one text. */
  priceConfig: { base: string }
  inputConfig: Record<string, unknown>
}

const tools = seeds.capabilities as Tool[]

export const findTool = ({ capabilityCode, featureKey }: { capabilityCode?: string; featureKey?: string }) =>
  tools.find(tool => (capabilityCode ? tool.code === capabilityCode : tool.featureKey === featureKey))

/** The console stores a configuration as text, and only the detail parses it. */
const listed = (tool: Tool): AiCapability => ({ ...tool, inputConfig: JSON.stringify(tool.inputConfig) })

export default defineArea({
  operations: {
    'GET /ai/order/capability/categories': (): AiToolCategory[] =>
      seeds.zones.map(zone => ({ ...zone, capabilityCount: zone.capabilityCodes.length })),
    'GET /ai/order/capability/list': () => tools.map(listed),
    'GET /ai/order/capability/home-list': () => tools.slice(0, 6).map(listed),
    'GET /ai/order/capability/detail': ({ query }) => findTool(query),
    'GET /ai/order/config': () => ({ models: tools.map(({ code }) => code) }),
  },
})
