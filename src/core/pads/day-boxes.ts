// On a page that shows several days each has a box. What is stuck on such a page belongs to the day in whose box it was put, and lies at
// the same spot of that day's box also where that is another one: weeks begin on another day, or the day was moved.
import { type Point, type Rect, rectCentre, rectContains, rectXYWH } from '../base/rect.ts'
import { remembered } from '../base/produce.ts'
import { roundHalfAway } from '../base/text.ts'
import { isoWeekdayOfKey } from '../calendar/day-key.ts'
import { isoWeekdayOrder, type WeekStartNumber } from '../calendar/weeks.ts'
import { insertDayBoxes, type InsertDays } from '../inserts/day-boxes.ts'
import { ledgerMonthCell } from '../ledger/layout.ts'
import { pageKeyLevel } from '../page-plan/page-keys.ts'
import { monthCellRect, monthGrid } from '../monthly/layout.ts'
import type { DayKey } from '../records/types.ts'
import { weekColumns, weekDiaryCell } from '../weekly/layout.ts'
import { PAGE_SIZE, weekColumnX } from './geometry.ts'
import type { MonthPaperPage, WeeklyPaperPage } from './on-page.ts'
import type { DaySpot } from './records.ts'

type Boxes = ReadonlyMap<DayKey, Rect>

const columnOf = (day: DayKey, weekStart: WeekStartNumber) => isoWeekdayOrder(weekStart).indexOf(isoWeekdayOfKey(day))

/** Undefined for a day that is turned off. */
function weekBox(page: WeeklyPaperPage, day: DayKey, weekStart: WeekStartNumber): Rect | undefined {
  const column = columnOf(day, weekStart)
  if (page.cells) return weekDiaryCell(column)
  const shown = isoWeekdayOrder(page.weekStart).filter((_, at) => page.shown?.[at] ?? true)
  const columns = weekColumns(isoWeekdayOrder(weekStart).map((weekday) => shown.includes(weekday)))
  if (!columns.shown[column]) return undefined
  return rectXYWH(columns.x(column), 0, columns.g.width, PAGE_SIZE.weekly.height)
}

/** As they are, and as they were for what keeps no spot. */
const monthBoxes = remembered(({ month, calendar, weekStart = 1, unnoted = weekStart }: MonthPaperPage) => {
  const boxesFrom = (start: WeekStartNumber): Boxes => {
    const grid = calendar ? monthGrid(month, start) : null
    const boxAt = calendar === 'ledger' ? ledgerMonthCell : monthCellRect
    return new Map(grid?.cells.map(({ key }, at) => [key, boxAt(grid, at)]))
  }
  const now = boxesFrom(weekStart)
  return { now, before: unnoted === weekStart ? now : boxesFrom(unnoted) }
})

/** Those of the week beside it as they were, too. */
const insertBoxes = remembered((days: InsertDays) => ({
  now: insertDayBoxes(days, days.weekStart),
  before: insertDayBoxes(days, days.unnoted),
  beside: days.beside && insertDayBoxes({ ...days, at: days.beside.at }, days.unnoted),
  /** If weeks began on the other day. */
  other: pageKeyLevel(days.at) === 'week' ? insertDayBoxes(days, days.weekStart === 7 ? 1 : 7) : null,
}))

const middleOf = (box: Rect): Point => {
  const { x, y } = rectCentre(box)
  return { x: roundHalfAway(x), y: roundHalfAway(y) }
}

function spotIn(box: Rect, { x, y }: Point): DaySpot {
  const middle = middleOf(box)
  return { dx: x - middle.x, dy: y - middle.y }
}

function pointIn(box: Rect, { dx, dy }: DaySpot): Point {
  const middle = middleOf(box)
  return { x: middle.x + dx, y: middle.y + dy }
}

function spotInBoxes(boxes: Boxes, point: Point, middle: Point): DaySpot | undefined {
  const found = [...boxes].find(([, box]) => rectContains(box, middle))
  return found && { ...spotIn(found[1], point), day: found[0] }
}

/** What the record of an item keeps, beside its place on the page. Undefined on a day that is turned off, and beside the days of a month. */
export function spotToKeep(
  page: WeeklyPaperPage | MonthPaperPage,
  point: Point,
  middle: Point,
  day?: DayKey,
): DaySpot | undefined {
  if (page.kind === 'month') return spotInBoxes(monthBoxes(page).now, point, middle)
  const box = weekBox(page, day!, page.weekStart)
  return box ? spotIn(box, point) : undefined
}

interface Kept extends Point {
  readonly spot?: DaySpot | undefined
}

interface SpottedPoint extends Point {
  readonly spot?: DaySpot & Point
}

export function pointInMonth(page: MonthPaperPage, { x, y, spot }: Kept, half: number): Point {
  const { now, before } = monthBoxes(page)
  const kept = spot ?? spotInBoxes(before, { x, y }, { x: x + half, y: y + half })
  const box = kept?.day && now.get(kept.day)
  return box ? pointIn(box, kept) : { x, y }
}

/** The record's words for a point of an inserted page. */
export function placeOnInsert(days: InsertDays | undefined, { x, y }: Point, middle: Point): SpottedPoint {
  const spot = days && spotInBoxes(insertBoxes(days).now, { x, y }, middle)
  return { x, y, ...(spot && { spot: { x, y, ...spot } }) }
}

/** Null for what lies on a Sunday that another page shows. `toMiddle` leads from the point to where it counts. */
export function pointOnInsert(
  days: InsertDays | undefined,
  { x, y, spot }: Kept,
  toMiddle: Point,
  isFromBeside = false,
): Point | null {
  const boxes = days && insertBoxes(days)
  const before = isFromBeside ? boxes?.beside : boxes?.before
  if (!days || !boxes || !before) return isFromBeside ? null : { x, y }
  const kept = spot ?? spotInBoxes(before, { x, y }, { x: x + toMiddle.x, y: y + toMiddle.y })
  const box = kept?.day && boxes.now.get(kept.day)
  if (box) return pointIn(box, kept)
  if (isFromBeside) return null
  const isOtherSunday = kept?.day && boxes.other?.has(kept.day)
  if (!isOtherSunday) return { x, y }
  if (days.gives) return null
  const sunday = [...boxes.now].find(([day]) => isoWeekdayOfKey(day) === 7)!
  return pointIn(sunday[1], kept)
}

/** The x of the record counts from where the day's column stands in a full week. */
const onWeekPage = (day: DayKey, { x, y }: Point, weekStart: WeekStartNumber): Point => ({
  x: weekColumnX(columnOf(day, weekStart)) + x,
  y,
})

export function pointInWeek(page: WeeklyPaperPage, day: DayKey, kept: Kept): Point {
  const { weekStart, unnoted = weekStart } = page
  const box = weekBox(page, day, weekStart)
  if (!box) return onWeekPage(day, kept, weekStart)
  return pointIn(box, kept.spot ?? spotIn(weekBox(page, day, unnoted)!, onWeekPage(day, kept, unnoted)))
}

/** Of a place whose record keeps no spot, in a weekly diary that begins on that day. */
export const spotInDiary = (day: DayKey, place: Point, weekStart: WeekStartNumber): DaySpot =>
  spotIn(weekDiaryCell(columnOf(day, weekStart)), onWeekPage(day, place, weekStart))
