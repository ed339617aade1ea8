// On which pages one sees what has changed in a planner.
import { isRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { editedKeys } from '../base/tables.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { changedDiaryParts } from '../diary/stored.ts'
import { partPageKey } from '../inserts/attachments.ts'
import { findInsertPage, INSERT_NS_RE, type InsertPage } from '../inserts/pages.ts'
import { sundayOfPlan } from '../inserts/week-plan.ts'
import { diffBookData } from '../journal/entry.ts'
import { clampPageIndex } from '../pads/on-page.ts'
import { PAD_NS_RE, padNamespaceOf } from '../pads/records.ts'
import { emptyDay } from '../records/day.ts'
import { extRecord, KEEP_ID } from '../records/ext-bag.ts'
import type { Day, DayKey, ExtRecord, PageKey, PlannerData } from '../records/types.ts'
import { dayFaceOf } from './faces.ts'
import { type MonthlyLook, monthPageCount, pageLooks, weekPageCount } from './looks.ts'

/** A tab, a colour of all pages or a pad that always lies beside them. */
export const EVERY_PAGE = '*'
/** Any inserted page of the ledger; with a month behind it only those of that month. */
export const LEDGER = 'ledger'
/** Before the place of a pad: the desk beside the paper, or the memo page. Either can be out of sight while its day lies open. */
export const PADS_OF = 'pads:'
/** Before a day: the week's plan that shows its words and what lies on it, wherever they are kept. */
export const PLAN_OF = 'plan:'

const inWeek: readonly (keyof Day)[] = ['tasks', 'slots', 'notes', 'dayOff', 'theme']
const inMonth: Readonly<Record<MonthlyLook, readonly (keyof Day)[]>> = {
  todo: ['tasks', 'slots', 'ddays', 'dayOff', 'theme'],
  events: ['ddays', 'dayOff'],
  ledger: [],
}

/**
 * For each thing that has changed the pages that show it, the one where it was written first: "d:" with a day, "w:" with a day of the
 * week, "m:" with a month, "i:" with an inserted page, "cover" or "motto". "#2" at the end names the second page of what has two. None for
 * what stands on no page. Days, weeks and months far from there may show it too: `pageShowsChange` answers for them.
 */
export function changedPages(before: PlannerData, after: PlannerData): (readonly PageKey[])[] {
  const { days, ext } = diffBookData(before, after)
  const prefs = Object.keys({ ...before.prefs, ...after.prefs }).filter(
    (name) => name !== 'lastKind' && !sameJson(before.prefs[name as 'ddays'], after.prefs[name as 'ddays']),
  )
  return [
    ...days.map((day) => pagesOfDay(after, day, before.days[day] ?? emptyDay(), after.days[day] ?? emptyDay())),
    ...editedKeys(before.weeks, after.weeks).map((week) => [`w:${week}`]),
    ...ext.flatMap(([ns, id]) => (id === KEEP_ID ? [] : [pagesOfRecord(before, after, ns, id)])),
    ...prefs.map((name) => (name === 'mottoText' ? ['motto'] : name === 'defaultTheme' ? [EVERY_PAGE] : [])),
  ]
}

function pagesOfDay(data: PlannerData, day: DayKey, before: Day, after: Day): PageKey[] {
  const differs = (part: keyof Day) => !sameJson(before[part], after[part])
  const monthShows = inMonth[pageLooks(data.ext).m]
  const onDay = dayFaceOf(data, day) === 'daily' || !sameJson({ ...before, notes: [] }, { ...after, notes: [] })
  return [
    ...(onDay ? [`d:${day}` as const] : []),
    ...(inWeek.some(differs) ? [`w:${day}`] : []),
    ...(monthShows.some(differs) ? [`m:${day.slice(0, 7)}`] : []),
  ]
}

/** What was moved is seen where it has gone, and where it has left. */
function pagesOfRecord(before: PlannerData, after: PlannerData, ns: string, id: string): PageKey[] {
  if (PAD_NS_RE.test(ns) && isFoldedAway(extRecord(before, ns, id), extRecord(after, ns, id))) return []
  const parts = INSERT_NS_RE.test(ns) ? changedDiaryParts(before, after, id) : []
  if (parts.length) return parts.map((part) => partPageKey(`i:${id}`, part))
  return [after, before]
    .flatMap((data) => {
      const record = extRecord(data, ns, id)
      return record ? pagesShowing(data, ns, id, record) : []
    })
    .concat(sundaysChanged(extRecord(before, ns, id), extRecord(after, ns, id)))
}

/** A folded pad shows no more than the first of its words. */
const isFoldedAway = (before: ExtRecord | null, after: ExtRecord | null): boolean =>
  before?.fold === true && after?.fold === true && before.text !== after.text

function sundaysChanged(before: ExtRecord | null, after: ExtRecord | null): PageKey[] {
  const page = { ...before, ...after } as InsertPage
  if (page.k !== 'wplan') return []
  const changed = ['d0', 'd7'].filter((field) => before?.[field] !== after?.[field])
  return changed.map((field) => PLAN_OF + sundayOfPlan(page, field, 1))
}

/** The page on which the record was written comes first. */
export function pagesShowing(data: PlannerData, ns: string, id: string, record: ExtRecord): PageKey[] {
  const day = id.replace(/^[wm][:-]/, '').slice(0, 10)
  if (ns === 'skip' || ns === 'shown') return [`d:${day}`, `w:${day}`, `m:${day.slice(0, 7)}`]
  if (ns === 'links' || ns.startsWith('tlog-')) return [`d:${day}`]
  if (ns.startsWith('wdia-')) return [partPageKey(`w:${day}`, weekPageCount(data.ext))]
  if (ns.startsWith('month-')) return [`m:${ns.slice(-7)}`]
  if (ns.startsWith('mev-')) return [`m:${String(record.s).slice(0, 7)}`]
  // A task of a page names that page.
  if (INSERT_NS_RE.test(ns)) return [`i:${typeof record.in === 'string' ? record.in : id}`]
  if (ns === 'cover' || ns === 'photo') return ['cover']
  if (ns === 'bmk') return [EVERY_PAGE]
  if (ns === 'lgr' && id.startsWith('w-')) return [`w:${day}`, LEDGER]
  if (ns === 'lgr' && id.startsWith('m-'))
    return [
      ...(pageLooks(data.ext).m === 'ledger' ? [partPageKey(`m:${day.slice(0, 7)}`, monthPageCount(data.ext))] : []),
      LEDGER + day.slice(0, 7),
    ]
  if (ns === 'lgr') return [LEDGER]
  if (ns === 'layout') return record.swap === true && isDayKey(record.from) ? [`d:${record.from}`] : []
  return isRecord(record.loc) ? pagesAtPlace(data, record.loc) : []
}

function pagesAtPlace(data: PlannerData, { at, on, pg, pk, spot }: Readonly<Record<string, unknown>>): PageKey[] {
  if (typeof at !== 'string') return []
  if (on === 'desk' || at === 'pin') return [PADS_OF + at]
  const partOf = (pages: number) => (clampPageIndex(Number(pk) || 0, pages) ? 2 : 1)
  if (at.startsWith('i:m:')) return [partPageKey(at.slice(2), partOf(monthPageCount(data.ext)))]
  if (at.startsWith('i:')) {
    const isOnPlan = isRecord(spot) && findInsertPage(data, at.slice(2))?.item.k === 'wplan'
    return [partPageKey(at, pg === 'i2' ? 2 : 1), ...(isOnPlan ? [PLAN_OF + spot.day] : [])]
  }
  if (at.startsWith('p:')) {
    const ns = padNamespaceOf(data, at.slice(2))
    const loc = ns && extRecord(data, ns, at.slice(2))?.loc
    return isRecord(loc) ? pagesAtPlace(data, loc) : []
  }
  return [pg === 'w' ? partPageKey(`w:${at.slice(2)}`, partOf(weekPageCount(data.ext))) : at]
}
