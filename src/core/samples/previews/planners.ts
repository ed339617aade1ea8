// The written planners that the wizard's pictures start from.
import { remembered } from '../../base/produce.ts'
import { addDaysToKey } from '../../calendar/day-key.ts'
import { formatDayKey, startOfDay, stampOfDay, toIsoSeconds } from '../../calendar/local-dates.ts'
import { startOfWeek, type WeekStartNumber } from '../../calendar/weeks.ts'
import { mergePageLooks, type PageLooks } from '../../page-plan/looks.ts'
import { layoutFromPlan, type PagePlan } from '../../page-plan/page-plan.ts'
import { compositionLimits } from '../../page-plan/composition.ts'
import { pad2 } from '../../base/text.ts'
import { extRemove, extSet } from '../../records/ext-bag.ts'
import { newPlannerData } from '../../records/planner.ts'
import type { BookEntry, DayKey, PageKind, PlannerData, PlannerDraft } from '../../records/types.ts'
import { buildDemoPlanner } from '../demos/build.ts'
import { makeSampleWeeks } from '../sample-weeks.ts'

/** What is built for one clock is built once. */
export interface PreviewClock {
  /**
   * The hour counts as little as possible: `todayOf` and `weekOf` reduce it to a day key, and
   * `previewBook` to the start of its day.
   */
  readonly now: Date
  readonly weekStart: WeekStartNumber
}

export interface PreviewPlanner {
  readonly book: BookEntry
  readonly data: PlannerData
}

export interface PreviewPage {
  readonly kind: PageKind
  readonly day: DayKey
  readonly slot: number
}

export type ShownPlanner = PreviewPlanner & { readonly pages: readonly PreviewPage[] }

/**
 * A fixed time of writing for generated records, so that the moment of a build leaves no trace in
 * them.
 */
export const PREVIEW_TIME = '2026-01-01T00:00:00Z'

export const todayOf = ({ now }: PreviewClock): DayKey => formatDayKey(now)
/**
 * The same `now` can give two keys, since the first day of the week follows `weekStart`.
 */
export const weekOf = ({ now, weekStart }: PreviewClock): DayKey => formatDayKey(startOfWeek(now, weekStart))

/**
 * The id follows from `name` alone, so two previews under one name would share it. `created` is
 * cut to the start of the day and does not change from hour to hour.
 */
export const previewBook = (name: string, start: DayKey, { now }: PreviewClock): BookEntry => ({
  id: `wizard-${name}`,
  name: '',
  start: stampOfDay(start),
  cover: 0,
  created: toIsoSeconds(startOfDay(now)),
})

/**
 * One id for each rule that the limit allows, numbered from 01. With ids drawn at random, the same
 * plan would give a different planner at each build.
 */
const RULE_IDS = Array.from(
  { length: compositionLimits.rules },
  (_, at) => `0C0FFEE0-0000-4000-8000-0000000000${pad2(at + 1)}`,
)

export const unwrittenPlanner = (plan: PagePlan): PlannerData => ({
  ...newPlannerData(),
  ext: layoutFromPlan(plan, { ids: RULE_IDS, now: PREVIEW_TIME }).ext,
})

/**
 * Starts 42 days, or six weeks, before the week at hand, to take in the six drawn weeks of
 * `makeSampleWeeks`. With weeks from Monday and a clock on Monday 2026-06-01, the book starts on
 * 2026-04-20.
 */
export const samplePreviewPlanner = remembered((clock: PreviewClock): PreviewPlanner => ({
  book: previewBook('sample', addDaysToKey(weekOf(clock), -42), clock),
  data: makeSampleWeeks(clock.now),
}))

/** Without its photos, which would have to be fetched. */
export const demoPreviewPlanner = (kind: Parameters<typeof buildDemoPlanner>[0]) =>
  remembered((clock: PreviewClock): PreviewPlanner => buildDemoPlanner(kind, clock.now))

/** In place of those that the planner has. */
export function setLooks(data: PlannerDraft, looks: Partial<PageLooks>): void {
  // Merging into null keeps nothing of the looks stored before. When no record comes out, the old
  // one has to be removed, or it would still apply.
  const record = mergePageLooks(null, looks, PREVIEW_TIME)
  if (record) extSet(data, 'looks', 'pages', record)
  else extRemove(data, 'looks', 'pages')
}
