/*
 * Holds the chat models of a world and decides which of them can still be used. Choosing or using
 * a model goes through enabledModel, which refuses withdrawn ones, while modelsOf keeps them all
 * so that past replies can still be priced.
 */
import type { AiChatModel } from '@/biz/api/chat'
import type { Id } from '@/tamsel/request'
import seeds from '../../data/chat.json' with { type: 'json' }
import { defineArea, findById, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { type World, worldState } from '../core/world'

export interface StoredModel extends AiChatModel {
  /** What is really charged, in compute per million tokens, whichever way the list words the price. */
  rates?: [input: number, output: number]
  /**
   * Without this a composed reply carries no reasoning.
   */
  reasons?: boolean
  withdrawn?: boolean
}

export const modelsOf = worldState(world => seeded<StoredModel[]>(world, seeds.models))

const enabledModels = (world: World) => modelsOf(world).filter(model => !model.withdrawn)

export const enabledModel = (world: World, id: unknown) =>
  findById(enabledModels(world), id) ?? refuse(1040001001, '该模型已下线，请切换模型')

/**
 * Takes out the fields that only the backend works with, so the charged rates do not reach the
 * lists.
 */
const listed = (world: World) => enabledModels(world).map(({ rates, reasons, withdrawn, ...model }) => model)

export default defineArea({
  operations: {
    'GET /ai/chat/model/simple-list': ({ world }) => listed(world),

    'GET /ai/provider/model/simple-list': ({ world, query }) =>
      listed(world).filter(({ platform }) => !query.platform || platform === query.platform),
  },

  controls: {
    /** Withdraws the model, or all of them when none is named. */
    withdrawChatModel(world, { id }: { id?: Id }) {
      // A named model must still be enabled, so withdrawing it twice is refused; without an id,
      // repeating changes nothing.
      for (const model of id ? [enabledModel(world, id)] : modelsOf(world)) model.withdrawn = true
    },
  },
})
