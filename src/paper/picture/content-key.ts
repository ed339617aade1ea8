// What a page shows, as a short text that changes exactly when the page has to be pictured again. Planner records are never
// changed in place, so a record that is the same object still looks the same.

import { CatalogStore } from '../../core/art/catalog-store.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { groupBy } from '../../core/base/lists.ts'
import { remembered } from '../../core/base/produce.ts'
import { shownBookmarks } from '../../core/bookmarks/shown.ts'
import { openedDay } from '../../core/edits/opened-days.ts'
import { inkNamespaceOf } from '../../core/inserts/attachments.ts'
import { padScales } from '../../core/pads/geometry.ts'
import { dayFace, isDayPageKind } from '../../core/page-plan/faces.ts'
import { paidUntil } from '../../core/page-plan/hidden-days.ts'
import { pageLooks } from '../../core/page-plan/looks.ts'
import { extBagOf, extNames, extRecord, namesOf } from '../../core/records/ext-bag.ts'
import { namespaceIndex } from '../../core/records/per-namespace.ts'
import type { BookEntry, DayKey, PlannerData } from '../../core/records/types.ts'
import { sleepNightOn } from '../../core/timetable/day-options.ts'
import { bridgeHolidaysOn } from '../../store/device/options.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { daysOfPage, weekOf, type PagePosition } from '../../store/nav/position.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { weekStart } from '../../store/device/week-start.ts'
import { currentMarkerCatalog } from '../../store/shared/markers.ts'
import { deskPadsHidden } from '../pads/desk-prefs.ts'
import { timetableNoteSettings } from '../timetable/note-settings.ts'

const serials = new WeakMap<object, number>()
let lastSerial = 0

/** A number for as long as the object lives; 0 for none. */
export function objectSerial(object: object | null | undefined): number {
  if (!object) return 0
  let serial = serials.get(object)
  if (!serial) serials.set(object, (serial = ++lastSerial))
  return serial
}

const serialsOf = (objects: readonly (object | null | undefined)[]) => objects.map(objectSerial).join()

/** How much of a namespace the dated pages show: a record for each day, its month, all of it, or nothing. */
type Reach = 'day' | 'month' | 'all' | 'none'

/** The first pattern counts. What nobody has thought of counts for every page: better a picture too many than an old one. */
const reaches: readonly (readonly [names: RegExp, reach: Reach])[] = [
  [/^(?:links|skip|shown)$/, 'day'],
  // Pads and stickers count by the day on which they lie.
  [/^(?:pad|deco)-/, 'none'],
  // Only inserted pages, months, weeks in the ledger look, the cover or nothing at all shows these.
  [/^(?:ins|mev|wbox|ink|cimg|dimg|dpic|made)-/, 'none'],
  [/^(?:cover|diary|lgr|callink|calview)$/, 'none'],
  [/-\d{4}-\d{2}$/, 'month'],
]

const knownReaches = new Map<string, Reach>()

function reachOf(name: string): Reach {
  let reach = knownReaches.get(name)
  if (!reach) knownReaches.set(name, (reach = reaches.find(([names]) => names.test(name))?.[1] ?? 'all'))
  return reach
}

interface NamesByReach {
  readonly all: readonly string[]
  readonly months: ReadonlyMap<string, readonly string[]>
  readonly daily: readonly string[]
}

const namesByReach = remembered((names: readonly string[]): NamesByReach => {
  const reaching = (reach: Reach) => names.filter((name) => reachOf(name) === reach)
  return { all: reaching('all'), months: groupBy(reaching('month'), (name) => name.slice(-7)), daily: reaching('day') }
})

/** What else than their own records the given days show. */
function daysReadKey(data: PlannerData, days: readonly DayKey[]): string {
  const bag = extBagOf(data)
  const { all, months, daily } = namesByReach(namesOf(bag))
  const whole = (names: readonly string[] = []) => serialsOf(names.map((name) => bag[name]))
  const shownMonths = [...new Set(days.map((day) => day.slice(0, 7)))].map((month) => whole(months.get(month)))
  const records = daily.flatMap((name) => days.map((day) => extRecord(data, name, day))).filter(Boolean)
  return `a${whole(all)}m${shownMonths.join('.')}r${serialsOf(records)}`
}

/** Pads and stickers by the place they are stuck to: "d:" with a day, or "cover". */
const decorations = namespaceIndex(
  /^(?:pad|deco)-/,
  ({ id, item }) => {
    const loc = item.loc as { at?: unknown; on?: unknown } | undefined
    if (typeof loc?.at !== 'string') return null
    // Only pads say what they lie on; those beside the book are not on the page.
    const isPad = loc.on !== undefined
    if (isPad && loc.on !== 'page' && loc.at !== 'cover') return null
    // What was written on a pad by hand has a namespace of its own.
    return { at: loc.at, serial: objectSerial(item), ink: isPad ? inkNamespaceOf(`p:${id}`) : null }
  },
  ({ at }) => at,
)

function decorationsAt(data: PlannerData, place: string): string {
  return decorations
    .at(data, place)
    .map(({ serial, ink }) => {
      const written = ink && data.ext[ink]
      return written ? `${serial}+${objectSerial(written)}` : serial
    })
    .join()
}

/** The pads and stickers on the pages of these days; empty when there are none. */
export function decorationsKey(data: PlannerData, days: readonly DayKey[]): string {
  const found = days.map((day) => decorationsAt(data, `d:${day}`))
  return found.some(Boolean) ? `x${found.join('.')}` : ''
}

const COVER_PICTURES = /^cimg-/

export function coverContentKey(data: PlannerData): string {
  const { cover, photo } = data.ext
  const pictures = extNames(data, COVER_PICTURES)
  const stuck = decorationsAt(data, 'cover')
  return [
    cover || photo ? `c${objectSerial(cover)}.${objectSerial(photo)}` : '',
    pictures.length > 0 ? `i${serialsOf(pictures.map((name) => data.ext[name]))}` : '',
    stuck && `s${stuck}`,
  ].join('')
}

export function insertContentKey(data: PlannerData, { slot = 0 }: PagePosition): string {
  // Due dates are counted from today.
  return `i${slot}e${objectSerial(data.ext)}w${objectSerial(data.weeks)}d${objectSerial(data.days)}t${todayKey()}`
}

export function bookRenderKey(book: BookEntry | undefined, data: PlannerData, position: PagePosition): string {
  const shrinks = taskFitMode() === 'shrink' ? 's' : ''
  const sundays = weekStart() === 'sunday' ? 'u' : ''
  // A tab on this page fades when another day is skipped.
  const tabs = objectSerial(shownBookmarks(data, book ?? null))
  return `b${objectSerial(book)}t${tabs}p${objectSerial(data.prefs)}k${objectSerial(CatalogStore.getState())}${shrinks}${sundays}${padsKey()}${timetableKey()}${pageKey(book ?? null, data, position)}`
}

/** Whether pads and stickers show, and how large those without a size of their own are. */
function padsKey(): string {
  const { daily, weekly } = padScales()
  return deskPadsHidden() ? 'h' : `z${daily ?? ''}/${weekly ?? ''}`
}

/** The names and pictures of the markers, and how notes are written. */
function timetableKey(): string {
  const { size, wrap } = timetableNoteSettings()
  return `n${objectSerial(currentMarkerCatalog())}${size}${wrap ? 'w' : ''}`
}

/** Last night's sleep is counted on this page, but lies on those of the days before. */
function nightKey(data: PlannerData, day: DayKey): string {
  if (!sleepNightOn(data)) return ''
  const before = [-2, -1].map((offset) => addDaysToKey(day, offset))
  return `s${serialsOf(before.flatMap((each) => [data.days[each]?.notes, extRecord(data, 'skip', each)]))}`
}

function pageKey(book: BookEntry | null, data: PlannerData, position: PagePosition): string {
  const { kind, day, week, front, slot } = position
  const dayRecords = () => daysOfPage(position).map((each) => openedDay(data, book, each, todayKey()))
  if (kind === 'monthly')
    return `m${day.slice(0, 7)}.${slot ?? 0}:${objectSerial(data)}t${todayKey()}${bridgeHolidaysOn() ? 'h' : ''}`
  if (front) return `f${coverContentKey(data)}${daysReadKey(data, [])}`
  if (kind === 'daily') {
    if (slot || !isDayPageKind(dayFace(data, day)?.k ?? 'daily')) return insertContentKey(data, position)
    return `d${serialsOf(dayRecords())}${daysReadKey(data, [day])}${decorationsKey(data, [day])}${nightKey(data, day)}`
  }
  const first = weekOf(week)
  const days = daysOfPage(position)
  const own = serialsOf([...days, addDaysToKey(first, -1)].map((each) => data.weeks[each]))
  if (pageLooks(data.ext).w === 'ledger') {
    // Its sheets may lie in the namespace of any month. What is written on a day off takes its payments back to that day.
    const paid = [addDaysToKey(first, -1), ...days].map((each) => paidUntil(data, book, each))
    return `l${own}e${objectSerial(data.ext)}p${paid.join()}t${todayKey()}`
  }
  // What is stuck over the edge of a page belongs to the day before. The year shows where it is not the present one.
  return `w${own}y${todayKey().slice(0, 4)}d${serialsOf(dayRecords())}${daysReadKey(data, days)}${decorationsKey(data, [addDaysToKey(first, -1), ...days])}`
}
