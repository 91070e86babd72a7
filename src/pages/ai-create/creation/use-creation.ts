import { computed, type InjectionKey, inject, provide } from 'vue'
import { usePageHandover } from '@/kit/pages'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import type { CreationEntry } from './entry'
import { creationLabels } from './labels'
import { useCreationForm } from './use-creation-form'
import { useCreationLogin } from './use-creation-login'
import { useEstimate } from './use-estimate'
import { usePictures } from './use-pictures'
import { usePosterTask } from './use-poster-task'
import { useRecordings } from './use-recordings'
import { useSubmission } from './use-submission'

export function createCreation(entry: CreationEntry) {
  const { applyQuery, applyRegenerateDraft, ...state } = useCreationForm(entry, usePageHandover())
  const login = useCreationLogin(entry)
  const poster = usePosterTask(state, login)
  const estimate = useEstimate(state)

  const takeUpTask = () => poster.loadHandoff().then(applyRegenerateDraft).then(estimate.scheduleEstimate)

  if (poster.task.active) {
    void takeUpTask()
    onSignIn(() => poster.isTaken() || takeUpTask())
  } else {
    applyQuery()
    applyRegenerateDraft()
  }

  return {
    ...state,
    labels: computed(() => creationLabels(state.rules.value)),
    poster,
    estimate,
    submission: useSubmission(state, { login, estimate, poster }),
    pictures: usePictures(state, login),
    recordings: useRecordings(state, login, estimate.scheduleEstimate),
  }
}

type Creation = ReturnType<typeof createCreation>

const CREATION: InjectionKey<Creation> = Symbol('creation')

/** The page's sections all work on one form. */
export function provideCreation(entry: CreationEntry) {
  const creation = createCreation(entry)
  provide(CREATION, creation)
  return creation
}

export const useCreation = () => inject(CREATION) as Creation
