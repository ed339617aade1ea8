// Which page shows a hit of the search, and where on it. The page's own layout tells; null means the page as a whole.

import { type Rect, rectXYWH } from '../../core/base/rect.ts'
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { dailyFaceKind, DailyPageGeometry as P, TIME_LOG_LAYOUT } from '../../core/daily/layout.ts'
import { diaryMeasure, layoutDiaryText } from '../../core/diary/flow.ts'
import { rowsAroundPhotos } from '../../core/diary/stored.ts'
import type { GalleryEntry } from '../../core/gallery/entries.ts'
import type { SearchHit } from '../../core/gallery/search.ts'
import { asTyped } from '../../core/gallery/words.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { photosOnInsertPage } from '../../core/inserts/photos.ts'
import { sundayOfPlan } from '../../core/inserts/week-plan.ts'
import { listTextBoxes, textBoxesOn } from '../../core/inserts/text-boxes.ts'
import { LEDGER_LAYOUT, ledgerRowY } from '../../core/ledger/layout.ts'
import { SHEET_ROWS } from '../../core/ledger/rows.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import { dayLinks } from '../../core/links/day-links.ts'
import { pageItems } from '../../core/pads/page-items.ts'
import type { PaperPage } from '../../core/pads/paper-page.ts'
import { daySpotOf, listPads } from '../../core/pads/records.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import { weeklyLookOfSlot } from '../../core/page-plan/looks.ts'
import { pageKeyLevel } from '../../core/page-plan/page-keys.ts'
import type { DayKey, DayNote, ExtRecord, PlannerData } from '../../core/records/types.ts'
import { dayTaskLayout, partnerTaskIds, withNormalisedRows } from '../../core/tasks/rows.ts'
import { WEEKLY_GEOMETRY } from '../../core/weekly/layout.ts'
import { dailyPageTasks } from '../../paper/calendar-link/state.ts'
import { linkSlotRects } from '../../paper/links/link-box.tsx'
import { datedPaperPage, daysOnInsert } from '../../paper/pads/page-in-front.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { unnotedWeekStart } from '../../store/device/week-start.ts'
import { insertEditKey } from '../../store/edit-keys.ts'
import { type PagePosition, weekOf } from '../../store/nav/position.ts'
import type { PlannerState } from '../../store/types.ts'
import type { FoundText } from '../../ui/state/search-flash.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'
import type { GalleryContents } from './contents.ts'

/** The day of a week's page on which a hit stands. A Sunday may be on another page than the one that keeps its words. */
function dayInWeek(data: PlannerData, { entry, field, ref }: SearchHit): DayKey | undefined {
  // A day is looked for just on an inserted page that belongs to a week; for other hits the answer
  // is undefined and `entryOfHit` goes on without a day.
  const page = entry.page ? findInsertPage(data, entry.page)?.item : undefined
  if (!page || pageKeyLevel(page.at) !== 'week') return undefined
  // Of a week plan just the fields d0 and d7 need this. A hit in d3, say, falls through to an
  // empty list and gives undefined.
  if (page.k === 'wplan' && field === 'insert' && /^d[07]$/.test(ref))
    return sundayOfPlan(page, ref, weekStartNumber(unnotedWeekStart()))
  // Pads and text boxes carry their day in `loc`; hits in other fields have nothing to look up.
  const stuck = field === 'pad' ? listPads(data) : field === 'textBox' ? listTextBoxes(data, entry.page!, 'all') : []
  const found = stuck.find(({ id }) => id === ref)
  return found && daySpotOf(found.item.loc as ExtRecord)?.day
}

/** The page to open. The text of a diary with two pages is found on the first, but may stand on the second. */
export function entryOfHit({ data, entries }: GalleryContents, hit: SearchHit): GalleryEntry {
  const { entry, field, ref, offset } = hit
  const dayOfWeek = dayInWeek(data, hit)
  if (dayOfWeek) {
    const shows = ({ day }: GalleryEntry) => day !== undefined && weekOf(day) === weekOf(dayOfWeek)
    // The hit's own page is kept if it shows that week. Otherwise a page of the same kind is taken
    // that does, and if there is none, the hit's own page after all.
    return shows(entry) ? entry : (entries.find((other) => other.kind === entry.kind && shows(other)) ?? entry)
  }
  // From here on just the running text of a diary matters, as it alone can flow on to a second
  // page. A hit in the title, for example, stays with its entry.
  if (entry.kind !== 'diary' || field !== 'insert' || ref !== 'text' || !entry.page) return entry
  // The second page comes directly after the first in `entries` and has the same `page`; that is
  // how it is told from the next diary.
  const second = entries[entries.indexOf(entry) + 1]
  if (second?.page !== entry.page) return entry
  const rows = rowsAroundPhotos(true, photosOnInsertPage(data, entry.page, 'all'))
  const text = asTyped(String(findInsertPage(data, entry.page)?.item.text))
  // The lines have to break as they do on paper, so the photos' rows and the current hand font go
  // into the layout: another font can move a word to the other page.
  const { lines } = layoutDiaryText(text, rows, diaryMeasure(currentHandFontId()))
  // The line of the hit is the last that starts at or before it. With lines from 0, 40 and 85, an
  // offset of 60 is in the one from 40.
  return lines.findLast(({ from }) => from <= offset)?.part === 2 ? second : entry
}

/** Of a text that may be longer than its page. */
export const foundText = ({ entry, field, ref, offset }: SearchHit): FoundText | null =>
  field === 'insert' && entry.page ? { key: insertEditKey(entry.page, ref), offset } : null

/**
 * Pads and text boxes are tested first, because they can stand on pages of several kinds. The
 * later tests go by the type of the page and would answer null for them on an insert.
 */
export function searchHitRect(planner: PlannerState, hit: SearchHit, position: PagePosition): Rect | null {
  const { entry, field, ref } = hit
  const { data } = planner
  const stored = entry.page ? findInsertPage(data, entry.page) : null
  const days = stored ? daysOnInsert(planner, { ...stored.item, kind: stored.item.k, page: stored.id }) : undefined
  if (field === 'pad') {
    const anchor = stored?.item.at
    // An insert without an anchor cannot be described as a paper page, so the hit counts for the
    // whole page.
    if (entry.type === 'insert' && !anchor) return null
    const page: PaperPage = anchor
      ? { kind: 'insert', id: entry.page!, anchor, ...(entry.part && { part: entry.part }), ...(days && { days }) }
      : datedPaperPage(planner, position)
    // Looked up among the items as laid out on this page, so a pad that is not on it gives null.
    const pad = pageItems(data, page).find(({ id }) => id === ref)
    return pad?.kind === 'pad' ? rectXYWH(pad.x, pad.y, pad.w, pad.h) : null
  }
  if (field === 'textBox') {
    // Both parts are searched, as the hit does not say on which of them its box stands.
    const boxes = ([1, 2] as const).flatMap((part) => textBoxesOn(data, entry.page ?? '', part, days))
    const box = boxes.find(({ id }) => id === ref)?.read
    // The height is a fixed 90, whatever the length of the text.
    return box ? rectXYWH(box.x, box.y, box.w, 90) : null
  }
  // "li12" is row 12. This has to come before the test for weekly pages, which ends with null for
  // an insert.
  if (field === 'insert' && /^li\d/.test(ref)) return rectOfLedgerRow(Number(ref.slice(2)))
  if (entry.type === 'daily') return rectOnDay(planner, entry.day!, hit)
  if (entry.type !== 'weekly' || weeklyLookOfSlot(data.ext, entry.k) !== 'todo') return null
  // Any field but the goal is shown in the review frame.
  return field === 'goal' ? WEEKLY_GEOMETRY.goalFrame : WEEKLY_GEOMETRY.reviewFrame
}

function rectOnDay(planner: PlannerState, day: DayKey, { field, ref }: SearchHit): Rect | null {
  const face = dayFaceOf(planner.data, day)
  const record = planner.day(day)
  // The column of tasks and memo starts at the same left edge on all three faces, but ends
  // elsewhere on each.
  const width = { daily: P.leftEnd, tasks: P.timeRight, tlog: TIME_LOG_LAYOUT.tasks.leftEnd }[face] - P.left
  switch (field) {
    case 'task':
    case 'detail': {
      const { shown } = dailyPageTasks(withNormalisedRows(record).tasks)
      const { items, rows } = dayTaskLayout(
        shown,
        taskFitMode(),
        dailyFaceKind(face),
        partnerTaskIds(planner.data.ext),
        currentHandFontId(),
      )
      // `items` runs parallel to `shown`. A task that is not shown has index -1, which finds no
      // item and gives null.
      const item = items[shown.findIndex(({ id }) => id === ref)]
      // `width` and `height` come after the spread to replace those of a single row: a task that
      // spans 2 rows of 30 is 60 high.
      return item ? { ...P.taskRowRect(item.row, rows), width, height: item.span * P.taskPitch(rows) } : null
    }
    case 'link':
      if (face === 'tlog') return null
      // "link2" takes the third slot. A number without a slot gives null.
      return (
        linkSlotRects(face, dayLinks(planner.data, day, record, face))[Number.parseInt(ref.slice('link'.length))] ??
        null
      )
    case 'memo':
      // The face 'tlog' has a memo of its own, so a hit in it has no place on the other faces, nor
      // theirs on this one.
      if ((ref === 'tlog') !== (face === 'tlog')) return null
      // Starts 18 below the top of the memo and is 34 shorter, which leaves 16 free at the bottom.
      return rectXYWH(P.left, P.memoTop + 18, width, P.memoHeight - 34)
    case 'comment':
      return P.commentBox
    case 'dday':
      return P.ddayBox
    case 'timetable': {
      const note = record.notes.find(({ id }) => id === ref)
      const left = face === 'tlog' ? TIME_LOG_LAYOUT.strip.hours.x0 : P.timeLeft
      return note ? rectOfNote(note, left) : null
    }
    default:
      return null
  }
}

function rectOfLedgerRow(row: number): Rect | null {
  const { left, right, day } = LEDGER_LAYOUT
  // A row from `SHEET_ROWS` on is not on the sheet.
  return row < SHEET_ROWS ? rectXYWH(left, ledgerRowY(row), right - left, day.table.pitch) : null
}

function rectOfNote({ start, end }: DayNote, left: number): Rect {
  // Six slots make an hour: slot 50 is in hour 8. The clock then tells in which row that hour is
  // shown.
  const rowOf = (slot: number) => getTimetableClock().displayRow(Math.floor(slot / 6))
  // A note may be stored with its end before its start, so the two are put in order first.
  const [first, last] = [rowOf(Math.min(start, end)), rowOf(Math.max(start, end))]
  // The row of the end counts too: rows 8 to 10 are 3. If the clock puts the end above the start,
  // the mark stops at the last row: from 20 that is 23 - 20 + 1 = 4 rows.
  const rows = (last < first ? 23 : last) - first + 1
  return rectXYWH(left, P.hourY(first), P.timeRight - left, rows * P.hourPitch)
}
