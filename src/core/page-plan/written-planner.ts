// What a person wrote or placed in a planner, and on which pages, for whoever asks whether a page or a planner is written. How it looks
// and is arranged does not count.
import { isRecord } from '../base/json.ts'
import { rememberedFor } from '../base/remember.ts'
import { entriesOf } from '../base/tables.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { splitPartKey } from '../inserts/attachments.ts'
import { listInsertPages, TASK_ITEM, writtenInsertIds } from '../inserts/pages.ts'
import { monthPlanOf } from '../month-plan/plan.ts'
import { extBagOf, extEntries, type ExtEntry, type HasExt, namesOf } from '../records/ext-bag.ts'
import { hasWritingBesideExt, weekIsWritten } from '../records/planner.ts'
import type { PageKey, PlannerData } from '../records/types.ts'
import { pagesShowing } from './changed-pages.ts'
import { type DaySpan, pageKeyFirstDay, pageKeyLevel, pageKeyRange } from './page-keys.ts'
import { dayHasLinks } from './written-days.ts'

type IsWriting = (entry: ExtEntry, data: HasExt) => boolean

const always: IsWriting = () => true
const never: IsWriting = () => false
const isOnAPage: IsWriting = ({ item: { loc } }) => !isRecord(loc) || loc.at !== 'cover'
const has =
  (...fields: readonly string[]): IsWriting =>
  ({ item }) =>
    fields.some((field) => (typeof item[field] === 'string' ? item[field].trim() : item[field]))

/** By the first word of their namespace. */
const kinds: Readonly<Record<string, IsWriting>> = {
  bmk: always,
  deco: isOnAPage,
  dpic: always,
  ink: always,
  ins: (entry, data) => (entry.item.k === TASK_ITEM ? has('text')(entry, data) : writtenInsertIds(data).has(entry.id)),
  lgr: ({ id, item }) => id !== 'cfg' && item.k !== 'so',
  links: ({ id }, data) => dayHasLinks(data, id),
  mev: has('text'),
  month: ({ ns }, data) => !monthPlanOf(data, ns.slice(-7)).empty,
  pad: isOnAPage,
  rtask: always,
  tlog: always,
  wbox: has('text'),
  wdia: has('text', 'wx', 'mood', 'line', 'star'),

  // Choices, pictures that something else shows, and what the program notes for itself.
  callink: never,
  calview: never,
  cimg: never,
  cover: never,
  diary: never,
  dimg: never,
  layout: never,
  looks: never,
  made: never,
  more: never,
  paper: never,
  partner: never,
  pen: never,
  pens: never,
  photo: never,
  prefs: never,
  shown: never,
  skip: never,
}

/** What a newer version has stored, and this one does not know, counts: nobody shall take a full planner for an empty one. */
export function* writtenRecords(data: PlannerData, isAsked = (_entry: ExtEntry) => true): Generator<ExtEntry> {
  for (const ns of namesOf(extBagOf(data))) {
    const kind = ns.split('-', 1)[0]!
    const isWriting = Object.hasOwn(kinds, kind) ? kinds[kind]! : always
    if (isWriting === never) continue
    for (const [id, item] of extEntries(data, ns)) {
      const entry = { ns, id, item }
      if (isAsked(entry) && isWriting(entry, data)) yield entry
    }
  }
}

export const holdsWriting = (data: PlannerData): boolean =>
  hasWritingBesideExt(data) || !writtenRecords(data).next().done

/**
 * The weekly and monthly pages that hold more than the writing of their days: "w:" with any day of the week, "m:" with a month. Goes
 * through the whole planner after any edit: not for what runs with every key press.
 */
export const writtenWeeksAndMonths = rememberedFor(
  (data: PlannerData) => [data.days, data.weeks, extBagOf(data)],
  (data): ReadonlySet<PageKey> => {
    const marked = [...entriesOf(data.days)].filter(([, { ddays, dayOff }]) => ddays.length > 0 || dayOff)
    const weeks = Object.keys(data.weeks).filter((week) => weekIsWritten(data.weeks[week]!))
    const pages = new Set([...marked.map(([day]) => `m:${day.slice(0, 7)}`), ...weeks.map((week) => `w:${week}`)])
    const pageOf = ({ ns, id, item }: ExtEntry) => splitPartKey(pagesShowing(data, ns, id, item)[0] ?? '').at
    const isNew = (entry: ExtEntry) => /^[wm]:/.test(pageOf(entry)) && !pages.has(pageOf(entry))
    for (const entry of writtenRecords(data, isNew)) pages.add(pageOf(entry))
    return pages
  },
)

/** The weeks, months and years that have something written on a page of theirs, an inserted one too. */
export function writtenSpans(data: PlannerData, weekStart: WeekStartNumber): DaySpan[] {
  const written = writtenInsertIds(data)
  const inserts = listInsertPages(data).filter(({ id }) => written.has(id))
  const spans = [...writtenWeeksAndMonths(data), ...inserts.map(({ item }) => item.at)].flatMap((key) => {
    const [day, level] = [pageKeyFirstDay(key), pageKeyLevel(key)]
    return day && level && level !== 'book' && level !== 'day' ? [pageKeyRange(day, level, weekStart)] : []
  })
  return [...new Map(spans.map((span) => [span.anchor, span])).values()]
}
