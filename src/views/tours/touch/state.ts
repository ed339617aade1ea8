// Where the touch tour stands, and what it takes from the device to build its steps.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../../bridge/current.ts'
import { NARROW_BELOW } from '../../../core/touch/tablet-layout.ts'
import type { GuideContext, GuideForm, GuideTourStep } from '../../../core/tours/touch/steps.ts'
import { hasWeeklyPages } from '../../../store/nav/nav-store.ts'
import { type GuidePhase, tourPresence } from '../../../store/tours/presence.ts'
import { penModeStore } from '../../../ui/input/pen-mode.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { isSyncOffered } from '../../../store/shared/sync-view.ts'

export type GuideWish = Pick<GuideContext, 'part' | 'news' | 'sample' | 'screenReader'>

export interface GuideTourState {
  readonly phase: GuidePhase
  readonly wish: GuideWish
  readonly steps: readonly GuideTourStep[]
  readonly index: number
  /** The step's page is being prepared: nothing is shown, and nothing gets through. */
  readonly settling: boolean
  /** What the step asks for has been tried. */
  readonly done: boolean
  /** The stored row of the timetable that the ghost finger paints. */
  readonly paintRow: number
}

export const guideIdle = {
  phase: 'idle',
  wish: { part: 'full', news: false, sample: false, screenReader: false },
  steps: [],
  index: 0,
  settling: false,
  done: false,
  paintRow: 12,
} as const

export const guideTourStore = createStore<GuideTourState>(() => guideIdle)
export const useGuideTour = storeHook(guideTourStore)

guideTourStore.subscribe(({ phase }, before) => phase !== before.phase && tourPresence.setState({ guidePhase: phase }))

export function guideTourForm({ layout, stable, insets } = deviceStore.getState()): GuideForm {
  if (layout.device === 'phone') return 'phone'
  return stable.width - insets.left - insets.right < NARROW_BELOW ? 'tabletBar' : 'tabletRail'
}

export const guideTourContext = (wish: GuideWish): GuideContext => ({
  ...wish,
  form: guideTourForm(),
  phoneApp: getBridge().kind === 'phone',
  penActive: penModeStore.getState().penActive,
  barBookInMenu: document.querySelector('[data-tour="chrome.book"]') === null,
  hasSync: isSyncOffered(),
  hasWeeks: wish.sample || hasWeeklyPages(),
})
