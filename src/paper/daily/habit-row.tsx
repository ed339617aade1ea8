// The month's habits at the foot of a day, each with a box to tick.

import { memo } from 'react'
import { civilOfKey } from '../../core/calendar/day-key.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { type HabitEntry, habitHex, habitText, monthHabitsOf } from '../../core/month-plan/habits.ts'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import { rectXYWH } from '../../core/base/rect.ts'
import type { Category, DayKey } from '../../core/records/types.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { handStyleOf, PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'

/**
 * Draws up to three habits of the month in equal slots along the foot of the page and lets each be
 * ticked for this day. Each slot has three layers at the same index: the drawn box, the name in
 * handwriting, and a transparent button above both. A press writes to the planner, and the new
 * state returns through the store selection in `DailyHabits`. All places come from
 * `DAILY_HABIT_ROW`, so the layers stay aligned.
 */
const x0 = 152
/**
 * The divisor 3 belongs with the cut to three entries in `DailyHabitRow`: a fourth slot would
 * begin at the end of the column.
 */
const slotWidth = (P.leftEnd - x0) / 3

/** Places of the row in page units. */
export const DAILY_HABIT_ROW = {
  label: { x: P.left + 1, baseline: 1931.5, size: 17 },
  nameSize: 36,
  box: (index: number) => rectXYWH(x0 + slotWidth * index, 1910, 30, 30),
  // With a slot 200 wide, the second box spans 352 to 382 and its name 394 to 538. That leaves 12
  // units after the box and 14 before the next one.
  name: (index: number) => rectXYWH(x0 + slotWidth * index + 42, 1902, slotWidth - 56, 46),
  // The target starts 8 units left of its box and is a full slot wide, so neighbouring targets
  // meet without overlapping.
  press: (index: number) => rectXYWH(x0 + slotWidth * index - 8, 1895, slotWidth, 100),
} as const

/**
 * Reads the habits and pen colours from the store. `DailyHabitRow` takes both as props, so it can
 * also draw entries that come from elsewhere.
 */
export const DailyHabits = memo(function DailyHabits({ day, interactive }: { day: DayKey; interactive: boolean }) {
  const entries = usePlannerStore((planner) => monthHabitsOf(planner.data, day))
  const pens = usePlannerStore((planner) => planner.data.prefs.categories)
  return <DailyHabitRow day={day} entries={entries} pens={pens} interactive={interactive} />
})

interface DailyHabitRowProps {
  readonly day: DayKey
  readonly entries: readonly HabitEntry[]
  readonly pens: readonly Category[]
  readonly interactive: boolean
}

export function DailyHabitRow({ day, entries, pens, interactive }: DailyHabitRowProps) {
  // A month without habits leaves out the printed HABIT label as well.
  if (!entries.length) return null
  const shown = entries.slice(0, 3)
  const { label } = DAILY_HABIT_ROW
  return (
    // A shared picture leaves the habits out by hiding this element.
    <div data-habit-daily={day} style={{ position: 'absolute', left: 0, top: 0, width: 0, height: 0 }}>
      <PageDrawing>
        <text
          x={label.x}
          y={label.baseline}
          fontFamily={FONT_STACKS.print}
          fontSize={label.size}
          fontWeight={500}
          letterSpacing={0.6}
          fill={PAPER_INK.soft}
        >
          HABIT
        </text>
        {shown.map((entry, index) => (
          <HabitBox key={entry.slot} index={index} on={entry.on} colour={habitHex(pens, entry.color)} />
        ))}
      </PageDrawing>
      {shown.map((entry, index) => (
        <HabitName key={entry.slot} index={index} name={entry.name} />
      ))}
      {shown.map((entry, index) => (
        <HabitPress key={entry.slot} day={day} entries={entries} index={index} interactive={interactive} />
      ))}
    </div>
  )
}

function HabitBox({ index, on, colour }: { index: number; on: boolean; colour: string }) {
  // The box is square, so its width serves for both directions. The rectangle is drawn 1 unit
  // inside it, which keeps the outer half of the 2-unit stroke within the 30 units.
  const { x, y, width: side } = DAILY_HABIT_ROW.box(index)
  // Turns fractions of the side into page units. In the first box, (0.24, 0.52) becomes 159.2 and
  // 1925.6, where the tick begins.
  const point = (across: number, down: number) => `${x + across * side} ${y + down * side}`
  return (
    <>
      <rect
        x={x + 1}
        y={y + 1}
        width={side - 2}
        height={side - 2}
        rx={6}
        fill={hexWithAlpha(colour, on ? 0.9 : 0.18)}
        stroke={on ? colour : PAPER_INK.soft}
        strokeWidth={2}
      />
      {on && (
        <path
          d={`M${point(0.24, 0.52)}L${point(0.43, 0.72)}L${point(0.78, 0.3)}`}
          fill="none"
          stroke={PAPER_INK.print}
          strokeWidth={3}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      )}
    </>
  )
}

function HabitName({ index, name }: { index: number; name: string }) {
  const hand = useHand()
  const { nameSize } = DAILY_HABIT_ROW
  const rect = DAILY_HABIT_ROW.name(index)
  // A name of 180 units in a place of 144 is drawn at 0.8. The lower bound of 1 on the measured
  // width avoids dividing by zero for an empty name. At half size the shrinking ends, and the
  // overflow is hidden.
  const scale = Math.max(0.5, Math.min(1, rect.width / Math.max(1, TextFit.width(name, nameSize, hand.id))))
  return (
    <div
      style={{
        ...rectStyle(rect),
        ...handStyleOf(hand, handFontSize(nameSize, hand) * scale),
        lineHeight: `${rect.height}px`,
        overflow: 'hidden',
        pointerEvents: 'none',
      }}
    >
      {name}
    </div>
  )
}

function HabitPress({ day, entries, index, interactive }: Omit<DailyHabitRowProps, 'pens'> & { index: number }) {
  const planner = usePlanner()
  // `index` is the position on the paper, while `slot` identifies the habit in the month's plan.
  // The two may differ, so the write below must use `slot`. The index comes from the cut list,
  // which is the start of `entries`, so the entry exists.
  const { slot, name, on } = entries[index]!
  // `day` has to be a valid key here, as the result is taken apart without a check.
  const [, month, date] = civilOfKey(day)!
  return (
    <button
      type="button"
      aria-pressed={on}
      aria-label={habitText(on ? 'dayDone' : 'day', { name, month, day: date })}
      title={interactive ? habitText('hint') : undefined}
      disabled={!interactive}
      onClick={() => {
        endEdit()
        // The month is the first seven characters of the key: "2026-03-09" gives "2026-03", with
        // the day passed separately. No wanted state is sent along, only which habit and which
        // day.
        planner.tickMonthPlan(day.slice(0, 7), { k: 'habitDay', i: slot, d: date })
      }}
      style={{
        ...rectStyle(DAILY_HABIT_ROW.press(index)),
        padding: 0,
        border: 0,
        background: 'transparent',
        cursor: 'pointer',
        pointerEvents: interactive ? undefined : 'none',
      }}
    />
  )
}
