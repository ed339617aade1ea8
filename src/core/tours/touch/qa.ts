// Values in a window's address that force, reset or freeze the touch tour and the first run, for trying them out.
import { type GuideStepId, guideStepIdOf } from './ids.ts'

const FIRST_RUN_QA_STEPS = ['welcome', 'planner', 'ready', 'joined', 'restored', 'waiting'] as const

export interface TourQa {
  readonly tour: 'force' | 'off' | GuideStepId | null
  readonly reset: boolean
  readonly still: boolean
  /** As if the program had been ended at that step. */
  readonly killed: GuideStepId | null
  readonly news: boolean
  readonly firstRunStep: (typeof FIRST_RUN_QA_STEPS)[number] | null
  readonly weekSwipe: 'up' | 'down' | null
}

/** A later query overrides an earlier one only where its value is accepted. */
export function parseTourQa(...queries: readonly { get(key: string): string | null }[]): TourQa {
  const last = <Value>(key: string, read: (text: string | null) => Value | null | undefined) =>
    queries.map((query) => read(query.get(key))).findLast(Boolean) ?? null
  const among =
    <const Value>(values: readonly Value[]) =>
    (text: string | null) =>
      values.find((value) => value === text)
  const on = (key: string) => last(key, among(['1'])) !== null
  return {
    tour: last('tour', (text) => among(['force', 'off'])(text) ?? guideStepIdOf(text)),
    reset: on('tourReset'),
    still: on('tourStatic'),
    killed: last('tourKilled', guideStepIdOf),
    news: on('tourNews'),
    firstRunStep: last('firstRunStep', among(FIRST_RUN_QA_STEPS)),
    weekSwipe: last('weekSwipe', among(['up', 'down'])),
  }
}

export const tourForced = ({ tour }: TourQa): boolean => tour !== null && tour !== 'off'

/** Such a run leaves the stored flags as they are. */
export const tourQaActive = (qa: TourQa): boolean =>
  tourForced(qa) || qa.killed !== null || qa.firstRunStep !== null || qa.news
