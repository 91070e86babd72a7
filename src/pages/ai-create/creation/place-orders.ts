import { type CreatedOrder, ThirdPartyApi } from '@/biz/studio/api'
import type { CreationForm } from './form'
import { buying, PartlyPlaced } from './lost-order'
import { type DialoguePair, dialoguePairs, removeDialoguePair } from './media-lists'
import { buildCapabilityOrderRequest, submitOwnOrder } from './order'
import type { CreationRules } from './rules'

/** One order for each pair, one after another, all at the expense of the same member. */
async function placeDialogue(
  form: CreationForm,
  submit: (pair: DialoguePair) => Promise<CreatedOrder>,
  isBuyerHere: () => boolean,
) {
  const answers: CreatedOrder[] = []
  try {
    for (const pair of dialoguePairs(form)) if (isBuyerHere()) answers.push(await submit(pair))
    return answers
  } catch (failure) {
    if (answers.length === 0) throw failure
    // What is paid for leaves the form, which then shows, prices and sends only the rest.
    for (const _ of answers) removeDialoguePair(form, 0)
    throw new PartlyPlaced(answers.length, failure)
  }
}

/** Orders what the form asks for, and resolves the backend's answer to each order. */
export async function placeOrders(rules: CreationRules, form: CreationForm, isBuyerHere: () => boolean) {
  if (!rules.hasCapability) return [await buying(submitOwnOrder(rules, form))]
  const submit = (pair?: DialoguePair) =>
    buying(ThirdPartyApi.submitCapabilityOrder(buildCapabilityOrderRequest(rules, form, pair)))
  return rules.isDialogueFeature ? placeDialogue(form, submit, isBuyerHere) : [await submit()]
}
