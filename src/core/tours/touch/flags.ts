// What a phone or a tablet remembers of the first run and of its tour, and what follows from that.
import type { PlainRecord } from '../../base/json.ts'
import type { DayKey } from '../../records/types.ts'
import { readTourReturn, type TourReturn } from '../way-back.ts'

const STATUSES = ['due', 'running', 'done', 'skipped'] as const
export type TourStatus = (typeof STATUSES)[number]

/** Whoever finished an earlier one is owed the steps that have come since. */
export const GUIDE_TOUR_VERSION = 2
const MOST_RESUME_ASKS = 3

export interface DeviceFlags {
  /** Null while it was never decided. */
  readonly onboardingDone: boolean | null
  readonly status: TourStatus | null
  readonly step: string | null
  readonly ret: TourReturn | null
  readonly resumeAsks: number
  readonly version: number | null
  readonly weeklyHint: boolean
  /** The tour has unfolded the rail, and has to fold it again. */
  readonly railFolded: boolean
}

export const GUIDE_TOUR_FLAG_KEYS = {
  onboardingDone: 'onboardingDone',
  status: 'guideTour.status',
  step: 'guideTour.step',
  ret: 'guideTour.return',
  resumeAsks: 'guideTour.resumeAsks',
  version: 'guideTour.version',
  weeklyHint: 'hint.weeklyUpDown',
  railFolded: 'guideTour.railFolded',
} as const satisfies Record<keyof DeviceFlags, string>

export function readGuideTourFlags(keys: PlainRecord, today: DayKey): DeviceFlags {
  const stored = (field: keyof DeviceFlags) => keys[GUIDE_TOUR_FLAG_KEYS[field]]
  const finite = (value: unknown) => (Number.isFinite(value) ? (value as number) : null)
  const [onboardingDone, step] = [stored('onboardingDone'), stored('step')]
  return {
    onboardingDone: typeof onboardingDone === 'boolean' ? onboardingDone : null,
    status: STATUSES.find((status) => status === stored('status')) ?? null,
    step: typeof step === 'string' ? step : null,
    ret: readTourReturn(stored('ret'), today),
    resumeAsks: Math.max(0, Math.floor(finite(stored('resumeAsks')) ?? 0)),
    version: finite(stored('version')),
    weeklyHint: stored('weeklyHint') === true,
    railFolded: stored('railFolded') === true,
  }
}

/** A key without a value is to be removed. */
export function writeGuideTourFlags(change: Partial<DeviceFlags>): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(change).map(([field, value]) => [
      GUIDE_TOUR_FLAG_KEYS[field as keyof DeviceFlags],
      field === 'onboardingDone' ? (value ?? undefined) : value || undefined,
    ]),
  )
}

const stillOwed = (status: TourStatus | null) => status === null || status === 'due'

export const firstRunCloseFlags = (status: TourStatus | null): Partial<DeviceFlags> => ({
  onboardingDone: true,
  status: stillOwed(status) ? 'due' : status,
})

/** Somebody who came by the link of a plan is not held up by a tour. */
export const onboardingDoneFlags = (status: TourStatus | null): Partial<DeviceFlags> => ({
  onboardingDone: true,
  status: stillOwed(status) ? 'skipped' : status,
})

/** For a device on which nothing was decided yet: one that has planners already is owed only the tour. */
export const launchFlags = (userBookAtLaunch: boolean): Partial<DeviceFlags> =>
  userBookAtLaunch ? { onboardingDone: true, status: 'due' } : { onboardingDone: false }

export interface GuideDecision {
  readonly action: 'intro' | 'resume' | 'news' | null
  readonly status: TourStatus | null
}

export function guideTourDecision(
  { onboardingDone, status, resumeAsks, version }: DeviceFlags,
  userBook: boolean,
): GuideDecision {
  if (!onboardingDone || !userBook || status === 'skipped') return { action: null, status }
  if (status === 'done') return { action: (version ?? 1) < GUIDE_TOUR_VERSION ? 'news' : null, status }
  if (status !== 'running') return { action: 'intro', status: 'due' }
  return resumeAsks >= MOST_RESUME_ASKS ? { action: null, status: 'skipped' } : { action: 'resume', status }
}

export interface GuideEnd {
  readonly how: 'finished' | 'skipped'
  readonly replay: boolean
  readonly news: boolean
  /** The run has come as far as the steps of the newest version. */
  readonly reachedNew: boolean
}

export function guideEndStatus({ how, replay, news, reachedNew }: GuideEnd, before: TourStatus | null) {
  if (how === 'finished') return 'done'
  if (replay || news) return before
  return reachedNew ? 'done' : 'skipped'
}

export const guideEndSetsVersion = ({ how, replay, news, reachedNew }: GuideEnd): boolean =>
  how === 'finished' || replay || news || reachedNew
