// A week as a diary: a cell for each day with its stamps and a few lines, and one for the week with its stars.
import { memo, type ReactNode, useEffect } from 'react'
import { useShallow } from 'zustand/react/shallow'
import type { Rect } from '../../core/base/rect.ts'
import { addDaysToKey, isDayKey, isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import { bookHasDay } from '../../core/calendar/period.ts'
import { firstDayOfWeek } from '../../core/calendar/weeks.ts'
import { diaryText } from '../../core/diary/texts.ts'
import { highlightStroke, starPath } from '../../core/lettering/hand-shapes.ts'
import { padTextLineCount } from '../../core/lettering/ruled-text.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { PAPER_INK, paletteColour } from '../../core/page/colours.ts'
import type { DayKey } from '../../core/records/types.ts'
import { DIARY_LENGTHS, type DiaryChange, MOODS, weekDiaryDays } from '../../core/weekly/diary.ts'
import { WEEK_DIARY_LAYOUT as L, weekDiaryCell, WEEKLY_GEOMETRY } from '../../core/weekly/layout.ts'
import { weekText } from '../../core/weekly/texts.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { openDay } from '../../store/nav/open.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { useToday } from '../../ui/state/today.ts'
import { RuledTextField } from '../fields/ruled-field.tsx'
import { useMarksToday, usePaperView } from '../frame/page-context.ts'
import { PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import { acquirePageLongPress } from '../gestures/long-press.ts'
import { ruleBar, ruleStrength } from '../ruling/rule-path.ts'
import { useRulePixels } from '../ruling/rule-pixels.ts'
import { AlignedSvgText, handInk } from '../text/paper-text.tsx'
import { useHand } from '../text/use-hand-font.ts'
import type { WeekSpreadProps } from '../weekly/week-spread.tsx'
import { StampButtons, StampRow } from './stamp-row.tsx'
import './diary.css'

/**
 * The week's dates and the small name at the foot both end here, as far from the right edge as the
 * heading is from the left.
 */
const RIGHT = WEEKLY_GEOMETRY.page.width - L.margin
/**
 * Days counted on from the first of the week, not weekdays: 0 is a Sunday where weeks begin on
 * Sunday. The cell after them, number 7, is that of the week.
 */
const DAYS = [0, 1, 2, 3, 4, 5, 6]
const STARS = [1, 2, 3, 4, 5]

/**
 * `Number` drops the leading zeros: 2026-03-05 becomes 3.5.
 */
const monthDay = (day: DayKey) => `${Number(day.slice(5, 7))}.${Number(day.slice(8))}`

interface CellProps {
  /** The first day of the week. */
  readonly first: DayKey
  /**
   * False leaves out the buttons and keeps the text from being written; the drawing stays the
   * same.
   */
  readonly live: boolean
}

export function WeekDiarySpread({ week, interactive = true }: WeekSpreadProps) {
  // A `week` that is no day key falls back to today. The start of the week is a setting of the
  // device, so the same `week` can give another first day once it changes.
  const first = firstDayOfWeek(isDayKey(week) ? week : todayKey(), useWeekStart())
  const live = usePaperView().mode === 'live' && interactive
  const { tint } = useTheme()
  // The year is that of the first day alone: a week from 2026-12-28 reads 2026  12.28 – 1.3.
  const range = `${first.slice(0, 4)}  ${monthDay(first)} – ${monthDay(addDaysToKey(first, 6))}`
  // React takes what is acquired here as the clean-up, so it is given back when the spread stops
  // being live or goes away.
  useEffect(() => (live ? acquirePageLongPress() : undefined), [live])
  // The key makes another week begin with new cells, so that no field carries its state over from
  // the week before.
  return (
    <div key={first} data-weekly-diary={first} style={{ position: 'absolute', inset: 0 }}>
      <PageDrawing>
        <rect x={L.margin} y={112} width={150} height={9} rx={4} fill={tint} opacity={0.9} />
        <AlignedSvgText
          text="WEEKLY DIARY"
          x={L.margin}
          baseline={L.headBaseline}
          size={40}
          weight={800}
          tracking={3}
        />
        <AlignedSvgText
          text={range}
          x={RIGHT}
          baseline={L.headBaseline}
          align={1}
          size={28}
          weight={600}
          tracking={1}
          fill={PAPER_INK.soft}
        />
        <AlignedSvgText text="quillmoor" x={RIGHT} baseline={1266} align={1} size={21} weight={800} tracking={0.3} />
      </PageDrawing>
      {DAYS.map((column) => (
        <DayCell key={column} first={first} column={column} live={live} />
      ))}
      <WeekCell first={first} live={live} />
    </div>
  )
}

/**
 * The selector has no shallow comparison: the palette must answer the same object for the same
 * theme, or each reading would count as a change.
 */
const useTheme = () => usePlannerStore(({ data }) => paletteColour(data.prefs.defaultTheme))

/**
 * Binds a change to the book on show. Stamps and stars are written as single steps; the two texts
 * pass `typing`, as they send a change while somebody writes.
 */
function useWrite(): (change: DiaryChange, typing?: boolean) => void {
  const planner = usePlanner()
  const book = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  return (change, typing = false) => void planner.diary.weekDiary(book, change, { typing })
}

/**
 * All its props are plain values, so `memo` spares a cell when the spread is drawn again. What it
 * shows comes through its own hooks.
 */
const DayCell = memo(function DayCell({ first, column, live }: CellProps & { readonly column: number }) {
  // The week is worked out at each change of the store, but the shallow comparison draws this cell
  // again only when a field of its own entry differs.
  const entry = usePlannerStore(useShallow(({ data }) => weekDiaryDays(data, first).days[column]!))
  const { day } = entry
  // Guards nothing but the button that opens the day: a day outside the book can still be stamped
  // and written on.
  const opens = usePlannerStore((planner) => bookHasDay(planner.activeBook(), day))
  const isToday = useToday() === day
  const marksToday = useMarksToday()
  const write = useWrite()
  const hand = useHand()
  const { tint } = useTheme()
  const cell = weekDiaryCell(column)
  // Taken from the date and not from `column`, which says nothing of the weekday when weeks begin
  // on Sunday. Monday is 1, hence the `weekday - 1` where the name is looked up.
  const weekday = isoWeekdayOfKey(day)
  const ink = weekday === 6 ? PAPER_INK.saturday : weekday === 7 ? PAPER_INK.red : PAPER_INK.print
  const date = monthDay(day)
  // Measured in the hand in use, as the highlight and the weekday's name follow the date's width.
  // The name stands at 114 at least and moves right only for a wide date.
  const dateWidth = TextFit.width(date, 40, hand.id)
  const stamps = (field: 'wx' | 'mood') => {
    // The centre of the first stamp. The weather counts from the left edge; the mood is set back
    // from the right one by a pitch for each stamp but the last, so six moods take off five
    // pitches.
    const x = field === 'wx' ? L.pad + L.icon / 2 : cell.width - L.pad - L.icon / 2 - L.iconPitch * (MOODS.length - 1)
    // Drawing and buttons share this row, so a press lands on the stamp that is seen. Unlike the
    // children of `CellArt`, it counts from the corner of the page.
    const row = { field, chosen: entry[field], x: cell.x + x, y: cell.y + L.iconsY, step: L.iconPitch }
    return (
      <>
        <StampRow {...row} size={L.icon} ink={PAPER_INK.print} fill={tint} />
        {live && <StampButtons {...row} height={38} day={day} onPress={(value) => write({ day, field, value })} />}
      </>
    )
  }
  // The wrapper makes no box of its own, so what is placed inside still counts from the spread.
  return (
    <div data-diary-day={day} style={{ display: 'contents' }}>
      <CellArt cell={cell} top={L.linesTop} count={8}>
        {isToday && marksToday && (
          <path
            d={highlightStroke({ x: 12, y: 38, width: dateWidth + 12, height: 13 }, false, false)}
            fill={PAPER_INK.pen}
            opacity={0.62 * 0.78}
            style={{ mixBlendMode: 'multiply' }}
          />
        )}
        <text
          x={L.pad}
          y={L.dateBaseline}
          fontFamily={hand.stack}
          fontSize={40 * hand.scale}
          fill={ink}
          {...handInk(ink)}
        >
          {date}
        </text>
        <AlignedSvgText
          text={WEEKLY_GEOMETRY.weekdays[weekday - 1]!.slice(0, 3)}
          x={Math.max(114, L.pad + dateWidth + 12)}
          baseline={48}
          size={20}
          weight={600}
          tracking={1.5}
          fill={ink}
        />
      </CellArt>
      {stamps('wx')}
      {stamps('mood')}
      {live && opens && (
        <button
          type="button"
          className="qm-ui diary-press"
          data-wdia-date={day}
          aria-label={diaryText('week.open', { day: date })}
          style={rectStyle({ ...cell, width: 168, height: 64 })}
          onClick={() => {
            // The writing ends while its field still stands on the page; only then does the page
            // change.
            endEdit()
            openDay(day)
          }}
        />
      )}
      <CellText
        {...{ cell, live }}
        top={L.linesTop}
        count={8}
        id={day}
        value={entry.text}
        max={DIARY_LENGTHS.text}
        label={diaryText('week.day', { day: date })}
        onChange={(value) => write({ day, field: 'text', value }, true)}
      />
    </div>
  )
})

function WeekCell({ first, live }: CellProps) {
  const { key: week, line, star } = usePlannerStore(useShallow(({ data }) => weekDiaryDays(data, first).week))
  const planner = usePlanner()
  const write = useWrite()
  // Pressing the star that is already the count takes one away: with three stars, the third leaves
  // two and the fifth gives five. With one star, the first leaves none.
  const rate = (count: number) => {
    // Asked for at the press and not taken from the drawn `star`, so the comparison does not hang
    // on when the cell was last drawn.
    const seen = planner.asSeen((data) => weekDiaryDays(data, first).week.star)
    write({ week, field: 'star', value: count === seen ? count - 1 : count })
  }
  const { accent, tint } = useTheme()
  const cell = weekDiaryCell(DAYS.length)
  const label = diaryText('week.line')
  // Stars and buttons are placed apart from each other but share the step of 52; a button is 50
  // wide, which leaves a gap of 2. Change the step in both. The buttons reach from 92 to 144, with
  // 118, the height given to the stars, in their middle.
  return (
    <>
      <CellArt cell={cell} top={188} count={7} tint={tint}>
        <AlignedSvgText text="THIS WEEK" x={L.pad} baseline={L.dateBaseline} size={24} weight={800} tracking={2.5} />
        {STARS.map((count) => (
          <path
            key={count}
            d={starPath(42 + 52 * (count - 1), 118, 38.5)}
            fill={count <= star ? accent : 'none'}
            stroke={count <= star ? accent : PAPER_INK.dot}
            strokeWidth={2.4}
            strokeLinejoin="round"
          />
        ))}
      </CellArt>
      {live &&
        STARS.map((count) => (
          <button
            key={count}
            type="button"
            className="qm-ui diary-press"
            data-wdia-star={count}
            aria-label={weekText('stars', { i: count })}
            aria-pressed={count <= star}
            style={rectStyle({ x: cell.x + L.pad + 52 * (count - 1), y: cell.y + 92, width: 50, height: 52 })}
            onClick={() => rate(count)}
          />
        ))}
      <CellText
        {...{ cell, live, label }}
        top={188}
        count={7}
        id={week}
        value={line}
        max={DIARY_LENGTHS.line}
        placeholder={label}
        onChange={(value) => write({ week, field: 'line', value }, true)}
      />
    </>
  )
}

/**
 * `CellArt` and `CellText` of one cell need the same values, or the words leave their rules.
 */
interface CellRows {
  readonly cell: Rect
  /**
   * From the top of the cell to the top of the first row; its rule lies one pitch lower.
   */
  readonly top: number
  readonly count: number
}

/** Its children count from the corner of the cell. */
function CellArt({ cell, top, count, tint, children }: CellRows & { tint?: string; children: ReactNode }) {
  const pixels = useRulePixels()
  // These count from the corner of the page and so stay outside the moved group below. With a
  // `count` of 7 the last rule lies seven pitches under `top`.
  const rules = Array.from({ length: count }, (_, row) =>
    ruleBar(cell.x + L.pad, cell.x + cell.width - L.pad, cell.y + top + L.pitch * (row + 1), 1.3, pixels),
  )
  return (
    <PageDrawing>
      <rect {...cell} rx={14} fill={tint ?? 'none'} fillOpacity={0.22} stroke={PAPER_INK.rule} strokeWidth={2} />
      <path d={rules.join('')} fill={PAPER_INK.rule} opacity={ruleStrength(1.3, pixels)} />
      <g transform={`translate(${cell.x} ${cell.y})`}>{children}</g>
    </PageDrawing>
  )
}

interface CellTextProps extends CellRows {
  /**
   * The day, or the key of the week. The field's key is made from it, so no two cells may share
   * one.
   */
  readonly id: string
  readonly value: string
  readonly max: number
  readonly label: string
  readonly placeholder?: string
  readonly live: boolean
  readonly onChange: (text: string) => void
}

function CellText({ cell, top, count, id, live, ...field }: CellTextProps) {
  const hand = useHand()
  // 22 is kept free on both sides: a cell 300 wide leaves 256 for the words.
  const slots = { top: cell.y + top, pitch: L.pitch, count, left: cell.x + 22, width: cell.width - 44, fs: L.fs }
  // Counts the rows after wrapping, in the hand in use: the same text may fit in one handwriting
  // and not in another.
  const fits = (text: string) => padTextLineCount(text, L.fs, slots.width, hand.id) <= count
  return <RuledTextField {...field} fieldKey={`wdia|${id}`} slots={slots} interactive={live} fits={fits} ellipsis />
}
