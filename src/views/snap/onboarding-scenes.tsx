// The pages of the welcome, standing still.
import { useState } from 'react'
import { dayStartIso } from '../../core/calendar/local-dates.ts'
import type { FirstRunDraft } from '../../core/first-run/draft.ts'
import * as steps from '../../core/first-run/steps.ts'
import type { BookEntry } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { translate } from '../../core/texts/translate.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { OnboardingPageStack } from '../onboarding/page-stack.tsx'
import type { WelcomeActions } from '../onboarding/session.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { useSceneSteps } from './steps.ts'

/**
 * States within a step, written as step/state. The part after the slash must match a key of
 * changes in pageOf, except 'existing', which differs by its shelf alone.
 */
const extras = [
  'planner/join',
  'planner/ending',
  'planner/existing',
  'ready/joined',
  'ready/restored',
  'ready/waiting',
  'ready/waitedOut',
]

export const scenes = drawnBy(
  OnboardingShot,
  inBothLanguages(
    [...steps.FIRST_RUN_STEPS, ...extras].map((variant): SnapScene => {
      // The number comes from the part before the slash, so 'planner/join' gets the same number as
      // 'planner' and sorts beside it. Counting starts at 1.
      const number = steps.firstRunStepIndex(variant.split('/')[0] as steps.FirstRunStep) + 1
      return {
        name: `onboarding_${number}_${variant.replace('/', '_')}`,
        variant,
        width: 812,
        height: 620,
        optIn: true,
      }
    }),
  ),
)

/** All others do nothing. */
const actionsWith = (own: Partial<WelcomeActions>) =>
  new Proxy(own, { get: (_, name: keyof WelcomeActions) => own[name] ?? (() => {}) }) as WelcomeActions

function pageOf(variant: string) {
  const [step, extra] = variant.split('/') as [steps.FirstRunStep, string?]
  // The time is read once and used for the start of the planner, the first state and the waiting
  // times, so they cannot drift apart.
  const now = Date.now()
  const start = dayStartIso(new Date(now))
  const own: BookEntry = { id: 'OWN', name: translate('내 플래너'), start, created: start, cover: 0 }
  const sample: BookEntry = { ...own, id: 'SAMPLE', isSample: true }
  const waits = extra?.startsWith('wait')
  // Decides whether the user already has a planner. A bare shelf holds the sample and no active
  // one: so at the welcome, on the planner page unless it is 'existing', and while waiting for a
  // planner to arrive. Thus 'ready/joined' shows an own planner, 'ready/waiting' does not.
  const bare = waits || step === 'welcome' || (step === 'planner' && extra !== 'existing')
  const shelf = bare ? { books: [sample], activeId: null } : { books: [own, sample], activeId: own.id }
  const state = steps.firstRunInitial(shelf, now, step)
  // Changes laid over the first state of the step. A plain step finds no entry here and stays as
  // it is. For waitedOut the wait began exactly PLANNER_ARRIVAL_WAIT_MS ago, so the time allowed
  // has just run out.
  const changes: Record<string, Partial<steps.FirstRunState>> = {
    join: { plannerMode: 'join' },
    ending: { draft: { ...state.draft, hasEnd: true, cover: 4 } },
    joined: { ready: 'joined' },
    restored: { ready: 'restored' },
    waiting: { ready: 'waiting', waitingSince: now },
    waitedOut: { ready: 'waiting', waitingSince: now - steps.PLANNER_ARRIVAL_WAIT_MS },
  }
  syncViewStore.setState({ ready: true, available: true, known: true, state: 'off', suggestedName: 'PC' })
  return { shelf, now, state: { ...state, ...changes[extra ?? ''] } }
}

function OnboardingShot({ scene }: { scene: SnapScene }) {
  const [{ state, ...page }, setPage] = useState(() => pageOf(scene.variant!))
  // The one action that works, so the draft can still be edited on the page. It builds on the
  // latest state, and shelf and now are kept.
  const setDraft = (draft: FirstRunDraft) => setPage((now) => ({ ...now, state: { ...now.state, draft } }))
  useSceneSteps(() => [])
  return (
    <div className="ob-root">
      <OnboardingPageStack {...page} state={state} actions={actionsWith({ setDraft })} active={false} />
    </div>
  )
}
