// The habit tracker of a month: three names, each with a dot for every day.

import { memo, type MouseEvent, useState } from 'react'
import { clamp } from '../../../core/base/numbers.ts'
import { rectXYWH } from '../../../core/base/rect.ts'
import { sameJson } from '../../../core/base/same.ts'
import { addMonthsToKey, monthLength } from '../../../core/calendar/months.ts'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { habitHex, habitRowShown, habitText } from '../../../core/month-plan/habits.ts'
import {
  canMoveUpHabits,
  type Habit,
  hiddenHabits,
  MONTH_PLAN_LIMITS,
  monthPlanOf,
} from '../../../core/month-plan/plan.ts'
import { planText } from '../../../core/monthly/texts.ts'
import { hexWithAlpha, PAPER_INK } from '../../../core/page/colours.ts'
import type { PlannerData } from '../../../core/records/types.ts'
import { planEditKey } from '../../../store/edit-keys.ts'
import { type PlannerStore, usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { type MenuItem, PopupMenu } from '../../../ui/overlays/menus.tsx'
import { beginEdit } from '../../../ui/state/editing.ts'
import { useToday } from '../../../ui/state/today.ts'
import { RuledTextField } from '../../fields/ruled-field.tsx'
import { useMakingWay } from '../../inserts/make-way.ts'
import { useMovesUp, useToldHidden } from '../../inserts/told-hidden.ts'
import { useMarksToday, usePaperView } from '../../frame/page-context.ts'
import { rectStyle } from '../../frame/page-drawing.tsx'
import { dot } from '../../ruling/rule-path.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { MonthDrawing, PrintText } from '../art.tsx'
import { type PlanLayout, type PlanPartProps } from './lines.tsx'

/**
 * Places in the list of the planner's categories, which lend the habits their colours. A habit
 * stores the place and not the colour, so it follows when a category is given another one.
 */
const COLOURS = [0, 1, 2, 3, 4, 5, 6]
/** The room for a name holds four syllables: a longer one is written smaller before it is cut. */
const SMALLEST_NAME = 0.65

/**
 * The middle of a day's strip: with x0 100 and step 10, day 1 lies at 105 and day 31 at 405. The
 * buttons start at x0 plus whole steps, so each dot sits in the middle of its button.
 */
const dotX = ({ habits: { dots } }: PlanLayout, day: number) => dots.x0 + dots.step * (day - 0.5)

interface HabitTrackerProps extends PlanPartProps {
  readonly habits: readonly Habit[]
  readonly accent: string
}

/**
 * Kept outside the component, so that the hook gets the same function at every drawing.
 */
const hiddenTitle = (n: number) => planText('hiddenHabits', { n })

/**
 * Draws the day numbers once and then a row for each slot, whether a habit is in it or not. The
 * numbers stop at the length of the month, so a shorter month leaves the last places blank. The
 * offer to bring habits along stands only while the month has none at all.
 */
export function HabitTracker({ habits, accent, ...part }: HabitTrackerProps) {
  const { month, layout, live } = part
  const planner = usePlanner()
  // False on a page that is not live, whatever the data says, so a mere picture of the month never
  // asks for habits to be moved.
  const due = usePlannerStore(({ data }) => live && canMoveUpHabits(data, month))
  useMovesUp(due, planEditKey(month, 'habit'), () => planner.moveUpHabits(month))
  useToldHidden({ planner, pageId: month, live }, hiddenHabits, hiddenTitle)
  const { numbers, rows } = layout.habits
  // The lowest slot without a habit: with 1 and 3 taken it is 2. When all are taken it is
  // undefined, which equals no slot, and no row invites.
  const firstFree = [1, 2, 3].find((slot) => !habits.some((habit) => habit.slot === slot))
  return (
    <>
      <MonthDrawing>
        {numbers.days.map(
          (day) =>
            day <= monthLength(month) && (
              <PrintText
                key={day}
                text={String(day)}
                x={dotX(layout, day)}
                align={0.5}
                baseline={numbers.baseline}
                size={numbers.size}
                weight={500}
                fill={PAPER_INK.soft}
              />
            ),
        )}
      </MonthDrawing>
      {Array.from({ length: rows.count }, (_, row) => {
        const slot = row + 1
        const habit = habits.find((each) => each.slot === slot) ?? { slot, name: '', color: row, days: [] }
        return <HabitRow key={slot} {...part} habit={habit} accent={accent} next={slot === firstFree} />
      })}
      {!habits.length && <BringHabits {...part} accent={accent} />}
    </>
  )
}

interface HabitRowProps extends PlanPartProps {
  readonly habit: Habit
  /**
   * The colour of the ring around today, not of the habit's own dots.
   */
  readonly accent: string
  /** The row that invites a new habit. */
  readonly next: boolean
}

// The plan is read anew for every letter in it, and its habits with it.
const HabitRow = memo(function HabitRow({ month, layout, live, habit, accent, next }: HabitRowProps) {
  const { widthOf } = useHandMeasure()
  const planner = usePlanner()
  const today = useToday()
  const marksToday = useMarksToday()
  const [menu, setMenu] = useState<{ x: number; y: number; items: MenuItem[] } | null>(null)
  // Chosen inside the selector, so the row follows a change of the category's colour even though
  // its own props stay equal.
  const colour = usePlannerStore((state) => habitHex(state.data.prefs.categories, habit.color))
  const { rows, name, dots } = layout.habits
  const top = rows.top + rows.pitch * (habit.slot - 1)
  const middle = top + rows.pitch / 2
  const days = Array.from({ length: monthLength(month) }, (_, at) => at + 1)
  // Puts the circles of a whole list into one path, so a row needs two paths for its days and one
  // for today, not an element for each day.
  const dotsOf = (list: readonly number[], radius: number) =>
    list.map((day) => dot(dotX(layout, day), middle, radius)).join('')
  // The days without a tick, drawn as empty rings. The ticked ones are drawn filled from the
  // habit's own list, so no day gets both.
  const open = days.filter((day) => !habit.days.includes(day))
  const width = name.width - 6
  const hint = planText(next ? 'habitAdd' : 'habitHint')
  // Shrinks the name just enough to fit, with 1 to spare. For a width of 100, a name measuring 132
  // is written at 99/132, or 0.75 of its size; one measuring 198 would need 0.5, stops at 0.65 and
  // is cut by the ellipsis. An empty field is measured by its hint.
  const fs = name.size * clamp((width - 1) / widthOf(habit.name || hint, name.size), SMALLEST_NAME, 1)
  const key = planEditKey(month, `habit${habit.slot}`)
  /** The row in which the writing goes on: from a written one the next, from a new one a free one. */
  const rowAfter = (slot: number, written = false) => {
    // Read from the store at the moment of moving on. This row is drawn again only when its own
    // props change, so it cannot know from them what the other rows hold by now.
    const known = monthPlanOf(planner.getState().data, month).habits
    // The slots below the given one: of three rows, slot 1 gives 2 and 3, slot 3 gives none, and 0
    // gives all of them, which is how the search starts from the top.
    const slots = Array.from({ length: rows.count - slot }, (_, at) => slot + at + 1)
    const next = slots.find((each) => written || !known.some((other) => other.slot === each))
    return next ? planEditKey(month, `habit${next}`) : null
  }
  const { noteTyped, newLine } = useMakingWay({
    fieldKey: key,
    value: habit.name,
    // Looks for a free row below first and then from the top, so writing in row 3 can go on in a
    // free row 1. The field's nextKey does not go back up like this. With no free row it returns
    // null and nothing is opened.
    moveOn() {
      const nextKey = rowAfter(habit.slot) ?? rowAfter(0)
      if (nextKey) beginEdit(nextKey)
      return nextKey
    },
  })
  // Holds back the browser's own menu and keeps the event from menus further out. The entries are
  // made on opening, so their check marks show the state at that moment.
  const openMenu = (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
    setMenu({ x: event.clientX, y: event.clientY, items: habitMenu(planner, month, habit) })
  }
  // The wrappers have no box of their own, so the absolute places inside still count from the
  // page. The inner one only catches the context menu, which therefore opens from the name and not
  // from the buttons of the days.
  return (
    <div data-line="" style={{ display: 'contents' }}>
      <MonthDrawing>
        <path d={dotsOf(open, dots.emptyRadius)} fill="none" stroke={PAPER_INK.dot} strokeWidth={1.1 * layout.k} />
        <path d={dotsOf(habit.days, dots.radius)} fill={colour} />
        {marksToday && today.startsWith(month) && (
          <path
            d={dotsOf([Number(today.slice(8))], dots.todayRadius)}
            fill="none"
            stroke={accent}
            strokeWidth={1.4 * layout.k}
          />
        )}
      </MonthDrawing>
      <div style={{ display: 'contents' }} onContextMenu={live ? openMenu : undefined}>
        <RuledTextField
          oneLine
          ellipsis
          value={habit.name}
          fieldKey={key}
          slots={{ top, pitch: rows.pitch, count: 1, left: name.x, width, fs }}
          max={MONTH_PLAN_LIMITS.habitChars}
          interactive={live}
          label={planText('habitHint')}
          placeholder={hint}
          onChange={(text) => {
            noteTyped(text)
            planner.runMonthPlanOp(month, { k: 'habitName', i: habit.slot, text }, true)
          }}
          newLine={newLine}
          nextKey={(written) => rowAfter(habit.slot, written)}
        />
      </div>
      {live &&
        days.map((day) => {
          // Used for both the pressed state and the spoken label, so the two cannot disagree.
          const kept = habit.days.includes(day)
          // A habit can have ticks without a name, so the label then falls back to the general
          // hint.
          const values = { name: habit.name || planText('habitHint'), month: Number(month.slice(5)), day }
          return (
            <button
              key={day}
              type="button"
              className="mp-press tinted"
              style={rectStyle(rectXYWH(dots.x0 + dots.step * (day - 1), top, dots.step, rows.pitch))}
              aria-pressed={kept}
              aria-label={habitText(kept ? 'dayDone' : 'day', values)}
              onClick={() => planner.tickMonthPlan(month, { k: 'habitDay', i: habit.slot, d: day })}
            />
          )
        })}
      {menu && <PopupMenu {...menu} onClose={() => setMenu(null)} />}
    </div>
  )
}, sameJson)

/**
 * The first entries concern this habit in this month. The last one is a switch for the planner as
 * a whole: it is set without a month or a slot.
 */
function habitMenu(planner: PlannerStore, month: string, { slot: i, name, color, days }: Habit): MenuItem[] {
  const { data } = planner.getState()
  const pens = data.prefs.categories
  const shown = habitRowShown(data)
  // Always seven entries: a place without a category is labelled by its number, counted from 1, so
  // place 0 reads 1.
  const colours = COLOURS.map((c) => ({
    label: pens[c]?.name ?? String(c + 1),
    swatch: habitHex(pens, c),
    checked: c === color,
    onSelect: () => planner.runMonthPlanOp(month, { k: 'habitColor', i, c }),
  }))
  // Removing is disabled only if there is neither a name nor a tick, so a nameless row with ticked
  // days can still be cleared.
  return [
    { kind: 'submenu', label: planText('habitColor'), nest: true, items: colours },
    {
      label: planText('habitRemove'),
      danger: true,
      disabled: !name && !days.length,
      onSelect: () => planner.runMonthPlanOp(month, { k: 'habitRemove', i }),
    },
    { kind: 'separator' },
    { label: habitText('shown'), checked: shown, onSelect: () => planner.setHabitRowShown(!shown) },
  ]
}

/**
 * The named habits of the month before. The step is taken on the first of the month, which exists
 * in every month, and crosses the year: 2026-01 becomes 2025-12-01 and then 2025-12. Rows with
 * ticks but no name are left behind.
 */
function lastHabits(data: PlannerData, month: string): Habit[] {
  return monthPlanOf(data, addMonthsToKey(`${month}-01`, -1).slice(0, 7)).habits.filter(({ name }) => name)
}

function BringHabits({ month, layout, live, accent }: PlanPartProps & { accent: string }) {
  const planner = usePlanner()
  // The selector gives a boolean and not the list, because filter makes a new array at every call
  // and would look like a change each time.
  const offered = usePlannerStore((state) => lastHabits(state.data, month).length > 0)
  // On a live view that is not interactive the button is still drawn but is inert, so it takes
  // neither presses nor focus.
  const inviting = usePaperView().mode === 'live'
  if (!offered || !inviting) return null
  const { x, w, k } = layout
  const { top, pitch, count } = layout.habits.rows
  // The left edge is put at the right end of the column and then moved back by the button's own
  // width, which aligns it to the right however long its text is. The habits are read again on the
  // press, so what is copied is last month's list as it stands then.
  return (
    <button
      type="button"
      inert={!live}
      style={{
        position: 'absolute',
        left: x + w,
        top: top + pitch * count - 2 * k,
        height: 30 * k,
        padding: `0 ${10 * k}px`,
        translate: '-100%',
        border: `1.5px solid ${hexWithAlpha(accent, 0.5)}`,
        borderRadius: 15 * k,
        font: `600 ${14 * k}px ${FONT_STACKS.ui}`,
        color: accent,
        background: '#fff',
        whiteSpace: 'nowrap',
        cursor: 'pointer',
      }}
      onClick={() =>
        planner.runMonthPlanOp(month, { k: 'copyHabits', from: lastHabits(planner.getState().data, month) })
      }
    >
      {planText('habitCopy')}
    </button>
  )
}
