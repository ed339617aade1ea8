// The inserted pages of the demo planners, the rules that promise them, and their bookmarks.
import { addDaysToKey, isoWeekdayOfKey } from '../../calendar/day-key.ts'
import { toIsoSeconds } from '../../calendar/local-dates.ts'
import { renameBookmarkIn, toggleBookmarkIn } from '../../bookmarks/bookmarks.ts'
import { patchInsertPage } from '../../inserts/fields.ts'
import { kindOfChoice } from '../../inserts/kinds.ts'
import {
  createInsertPage,
  createInsertPageAt,
  ensurePlanPage,
  insertNamespaceAt,
  insertPagesAt,
  type MadePage,
  type PageEntry,
  requestInsertPage,
} from '../../inserts/pages.ts'
import { type CompositionPresetName, presetToRules } from '../../page-plan/presets.ts'
import { newPagePlanRule, type NewRule, nextRuleOrder, setPagePlanRule } from '../../page-plan/rules.ts'
import { pagesAroundDay } from '../../page-plan/sequence.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import { lines, type SampleText } from '../sample-text.ts'
import { demoText } from './catalogue.ts'
import type { DemoTask } from './days.ts'
import { type Demo, demoTime, setUpTime } from './demo.ts'

/** Words in both languages, or what is stored alike in both. */
export type DemoFields = Readonly<Record<string, SampleText | string | number | undefined>>

export const WEEK_PLANS: NewRule = { k: 'wplan', every: 'week', at: 'before' }
export const MONTH_PLANS: NewRule = { k: 'mplan', every: 'month', at: 'before' }

export function applyDemoPreset(demo: Demo, preset: CompositionPresetName, weekendIncluded: boolean): void {
  const rules = presetToRules({ preset, weekendIncluded, ids: [demo.newId()], now: setUpTime(demo) })
  demo.data.ext = { ...demo.data.ext, ...rules }
}

export function addDemoRule(demo: Demo, rule: NewRule, weekday?: number): void {
  const stored = newPagePlanRule(rule, nextRuleOrder(demo.data), setUpTime(demo))
  setPagePlanRule(demo.data, demo.newId(), { ...stored, ...(weekday && { wd: [weekday] }) })
}

/** The pages of one kind that the rules put around these days. */
export function promisedPages({ data, book }: Demo, days: readonly DayKey[], kind: string): PageEntry[] {
  // The pages of a day are remembered with the planner, which still changes.
  const asItIsNow = { ...data }
  return days.flatMap((day) => {
    const { before, main, after } = pagesAroundDay(asItIsNow, book, day, 1)
    return [...before, ...(main ? [main] : []), ...after].filter((page) => page.kind === kind)
  })
}

/** A week of which the planner has only the Sunday is passed over: where weeks begin on Sundays, its plan would have no place. */
export function promisedWeekPlans(demo: Demo): PageEntry[] {
  return promisedPages(demo, demo.days.slice(isoWeekdayOfKey(demo.first) === 7 ? 1 : 0), 'wplan')
}

/** The Monday or the month that a page stands before. */
export const anchorOf = ({ at }: PageEntry): string => at.slice('w:'.length)

/** This and the next two answer the id of the page. */
export function writeDemoPlanPage(demo: Demo, entry: PageEntry, fields: DemoFields, time: Date): string {
  return written(demo, ensurePlanPage(demo.data, requestInsertPage(demo.data, entry), time, demo.newId()), fields)
}

export function addDemoInsertAfterDay(
  demo: Demo,
  day: DayKey,
  choice: 'note' | 'note/grid' | 'note/blank' | 'quote' | 'cornell',
  fields: DemoFields,
  time: Date,
): string {
  const { k, look } = kindOfChoice(choice)
  // The pages after one day stand in the order of their times.
  const made = new Date(time.getTime() + 1000 * insertPagesAt(demo.data, `d:${day}`).length)
  return written(demo, createInsertPageAt(demo.data, day, k, made, demo.newId(), { look }), fields)
}

export const startNoteTime = ({ first }: Demo): Date => demoTime(first, 9, 30)

export function addDemoStartNote(demo: Demo, text: SampleText): string {
  const now = startNoteTime(demo)
  const page = { k: 'note', at: 'b:1', pos: 'before', ns: insertNamespaceAt(now), now, randomId: demo.newId() } as const
  return written(demo, createInsertPage(demo.data, page), { title: demoText.in(demo.language, 'demo.start'), text })
}

/** The cells of a week plan. Each tells of the day that falls on it, so that plan and days agree from any first weekday. */
export function weekPlanCells(
  monday: DayKey,
  weekdays: readonly number[],
  tasksOf: (day: DayKey) => readonly DemoTask<string>[] | undefined,
): DemoFields {
  return Object.fromEntries(
    weekdays.map((weekday) => {
      const tasks = tasksOf(addDaysToKey(monday, weekday - 1))?.slice(0, 2)
      return [`d${weekday}`, tasks && lines(...tasks.map(([korean, english]) => [korean, english] as const))]
    }),
  )
}

/** The cells of a month plan, for those of the days that fall in its month. */
export function monthPlanCells(month: string, days: readonly (readonly [DayKey, SampleText])[]): DemoFields {
  const inMonth = days.filter(([day]) => day.startsWith(month))
  return Object.fromEntries(inMonth.map(([day, words]) => [`c${Number(day.slice(8))}`, words]))
}

export function addDemoBookmark(demo: Demo, at: PageKey, name: SampleText, time: Date): void {
  const { data, language } = demo
  const id = demo.newId()
  toggleBookmarkIn(data, at, { id, language, now: toIsoSeconds(time) })
  renameBookmarkIn(data, id, demo.say(name), language)
}

function written({ data, say }: Demo, page: MadePage, fields: DemoFields): string {
  if (!page.ok) throw new Error('a demo planner holds more than a month has room for')
  const texts = Object.entries(fields).map(([name, value]) => [name, typeof value === 'object' ? say(value) : value])
  patchInsertPage(data, page.id, Object.fromEntries(texts))
  return page.id
}
