// A day has two pages, its own and a column of its week. Each tells when something is stuck on the other.
import { type CSSProperties, memo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { weekDays } from '../../../core/calendar/weeks.ts'
import { DailyPageGeometry } from '../../../core/daily/layout.ts'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { marksOf, type WeeklyPaperPage } from '../../../core/pads/on-page.ts'
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { paperPadText } from '../../../core/pads/paper-texts.ts'
import { weeklyHasPage, weeklyLookOfSlot } from '../../../core/page-plan/looks.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { weekColumns, WEEKLY_GEOMETRY } from '../../../core/weekly/layout.ts'
import { openWeek } from '../../../store/nav/open.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'

/**
 * The second colour stop lies before the first, so CSS moves it up to 4px and the blend becomes a
 * hard edge: a darker strip 4px high on top, plain paper below it. Position and size are left to
 * the caller, who spreads this into a style of its own.
 */
const tinyPad = (paper: string): CSSProperties => ({
  position: 'absolute',
  boxSizing: 'border-box',
  borderRadius: 2,
  background: `linear-gradient(#EED98A 4px, ${paper} 0)`,
})

export const WeeklyMemoMark = memo(function WeeklyMemoMark({ page, live }: { page: PaperPage; live: boolean }) {
  // A page that is neither daily nor weekly ends in false on the next line, which React draws as
  // nothing.
  if (page.kind === 'daily') return <OnTheWeek day={page.day} live={live} />
  return page.kind === 'weekly' && <OnTheDays page={page} />
})

function OnTheWeek({ day, live }: { day: DayKey; live: boolean }) {
  // The marks are not looked up when the weekly has no page, and the false that comes out then
  // ends in the same early return as an empty mark.
  const weekly = usePlannerStore(({ data }) => weeklyHasPage(data.ext) && marksOf(data, { kind: 'daily', day }).weekly)
  if (!weekly) return null
  const { x, y, width } = DailyPageGeometry.dateBox
  const label = paperPadText('mark.weeklyLabel', { weekly })
  return (
    <div
      data-pad-weekly-mark=""
      role={live ? 'link' : undefined}
      aria-label={label}
      title={label}
      onPointerDown={(event) => event.stopPropagation()}
      onClick={() => openWeek(day)}
      style={{
        position: 'absolute',
        left: x + width - 170,
        top: y + 10,
        padding: '0 12px 0 34px',
        borderRadius: 17,
        background: '#FFF1B8',
        boxShadow: '0 1px 2px rgba(40, 36, 30, 0.18)',
        color: '#6F6A72',
        font: `600 22px/34px ${FONT_STACKS.ui}`,
        whiteSpace: 'nowrap',
        pointerEvents: live ? 'auto' : 'none',
        cursor: 'pointer',
      }}
    >
      <div style={{ ...tinyPad('#F9E9A8'), left: 10, top: 9, width: 16, height: 16 }} />
      {paperPadText('mark.weekly', { weekly })}
    </div>
  )
}

/**
 * In units of the page. In a column that starts at 0 and is 100 wide, the mark runs from 100 - 14
 * - 30 = 56 to 86.
 */
const MARK = { width: 30, height: 15, fromRight: 14 }

function OnTheDays({ page }: { page: WeeklyPaperPage }) {
  // The fallback is a new empty array on each run, so the shallow comparison is needed: without it
  // the store would seem to have changed each time. A page without a slot number counts as slot 0.
  const marked = usePlannerStore(
    // The other looks of a week have no columns to stand over.
    useShallow(({ data }) => (weeklyLookOfSlot(data.ext, page.pk ?? 0) === 'todo' && marksOf(data, page).daily) || []),
  )
  const columns = weekColumns(page.shown)
  // The index of a day is also the index of its column, so both lists have to begin with the same
  // weekday. A marked day whose column is not shown gets no mark. The mark ends one unit above the
  // top of the columns.
  return weekDays(page.monday, page.weekStart).map(
    (day, column) =>
      marked.includes(day) &&
      columns.shown[column] && (
        <div
          key={day}
          data-week-memo-mark={day}
          role="img"
          aria-label={paperPadText('mark.daily')}
          style={{
            ...tinyPad('#FFF1B8'),
            left: columns.x(column) + columns.g.width - MARK.fromRight - MARK.width,
            top: WEEKLY_GEOMETRY.colTop - 1 - MARK.height,
            width: MARK.width,
            height: MARK.height,
            border: '0.8px solid #B5B1A9',
          }}
        />
      ),
  )
}
