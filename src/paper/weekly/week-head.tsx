// The top of the weekly page: what the week is for, and how it went.

import { memo } from 'react'
import { rectRight } from '../../core/base/rect.ts'
import { starPath } from '../../core/lettering/hand-shapes.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { WEEKLY_GEOMETRY as G } from '../../core/weekly/layout.ts'
import type { DayKey } from '../../core/records/types.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { weekText } from '../../core/weekly/texts.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { weekGoalEditKey } from '../../store/edit-keys.ts'
import { useIsEditing, writing } from '../../ui/state/editing.ts'
import { useToday } from '../../ui/state/today.ts'
import { writeBelow } from '../fields/reading-order.ts'
import { usePaperView } from '../frame/page-context.ts'
import { handStyleOf, PageDrawing } from '../frame/page-drawing.tsx'
import { TaskLine } from '../tasks/task-line.tsx'
import { PaperText } from '../text/paper-text.tsx'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { useHand } from '../text/use-hand-font.ts'

/**
 * Draws what stands above the days: the year where it needs telling, the goal in one line, and
 * five stars. The goal and the stars are read from the planner's record of `week` and written back
 * through `editWeek` and `rateWeek`, so the components keep no copy of their own. Where
 * `interactive` is false both are still drawn, but the goal is not in editing and the stars have
 * no areas to press.
 */
export interface WeekPartProps {
  readonly week: DayKey
  readonly interactive: boolean
}

/** Above the days, which name no year, where that is not the present one. */
export function WeekYear({ days }: { days: readonly DayKey[] }) {
  const thisYear = useToday().slice(0, 4)
  // The set drops repeats and keeps the order of the days, so a week over New Year gives two years
  // joined by a dash. Both are shown even if one of them is the present year.
  const years = [...new Set(days.map((day) => day.slice(0, 4)))]
  if (years.every((year) => year === thisYear)) return null
  return (
    <PageDrawing>
      <PaperText
        x={rectRight(G.reviewFrame)}
        y={40}
        anchor="trailing"
        role="print"
        size={20}
        weight={700}
        tracking={1.2}
        inkAlign
        fill={PAPER_INK.soft}
      >
        {years.join(' – ')}
      </PaperText>
    </PageDrawing>
  )
}

/**
 * Shared by the hint, the written line and the brackets, so that all three stay in register when
 * the box is moved.
 */
const goalBox = { x: G.goalTextX, y: 57, width: 1176, height: 44 }
const goalSize = 34
/**
 * Only a move downwards leaves the goal. The field is looked up when the key is pressed, and
 * nothing moves if none is being written in.
 */
const goalKeys = {
  canMove: (down: boolean) => down,
  move: () => writing.field instanceof Element && writeBelow(writing.field),
}

export const WeeklyGoal = memo(function WeeklyGoal({ week, interactive }: WeekPartProps) {
  const hand = useHand()
  // Called for the redraw alone, as its answer is not used: the widths below are measured from
  // fonts and must be taken again when those change.
  useFontsVersion()
  const planner = usePlanner()
  const goal = usePlannerStore((state) => state.week(week).goal)
  const fieldKey = weekGoalEditKey(week)
  // The same goal may be in editing elsewhere; a copy that is only looked at must not open its
  // field for that.
  const editing = useIsEditing(fieldKey) && interactive
  const inviting = usePaperView().mode === 'live'
  // The goal keeps to one line by shrinking: a scale of 0.8 turns 34 into 27.2. If it had to be
  // cut as well, `fullText` hands the whole goal to `TaskLine` beside the shortened line.
  const { line, scale, truncated } = TextFit.oneLineFit(goal, goalSize, goalBox.width - 4, 0.6, hand.id)
  // Measured from the line as it is shown, cut and scaled, so the brackets close around what is
  // seen and not around the stored text.
  const width = TextFit.width(line, goalSize * scale, hand.id)
  return (
    <>
      {!goal && !editing && inviting && (
        <div
          style={{
            position: 'absolute',
            left: goalBox.x,
            top: goalBox.y,
            pointerEvents: 'none',
            ...handStyleOf(hand, handFontSize(goalSize * 0.86, hand), PAPER_INK.faint),
            lineHeight: `${goalBox.height}px`,
          }}
        >
          {weekText('goal')}
        </div>
      )}
      <TaskLine
        label={weekText('goal')}
        value={goal}
        onChange={(text) => planner.editWeek(week, (record) => void (record.goal = text))}
        lines={[line]}
        fieldKey={fieldKey}
        x={goalBox.x}
        y={goalBox.y}
        width={goalBox.width}
        wrapWidth={goalBox.width}
        fontSize={goalSize * scale}
        pitch={goalBox.height}
        oneLine
        fullText={truncated ? goal : undefined}
        interactive={interactive}
        editing={editing}
        keys={goalKeys}
      />
      {goal && <Brackets width={width} />}
    </>
  )
})

/** Two corners in pen that hold the goal. */
function Brackets({ width }: { width: number }) {
  const { x, y, height } = goalBox
  const arm = 13
  const [left, top] = [x - 12, y + 0.12 * height]
  // The corner stands 8 past the text, but no further than 1176 + 14 = 1190 from the box's start,
  // a limit that takes hold once the text is wider than 1182. The upper corner lies at 57 + 5.28 =
  // 62.28 and this one at 57 + 39.6 = 96.6.
  const [right, bottom] = [x + Math.min(width + 8, goalBox.width + 14), y + 0.9 * height]
  return (
    <PageDrawing>
      <path
        d={`M${left} ${top + arm}V${top}h${arm}M${right} ${bottom - arm}V${bottom}h${-arm}`}
        fill="none"
        stroke={PAPER_INK.pen}
        strokeWidth={3.2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </PageDrawing>
  )
}

const STARS = [1, 2, 3, 4, 5]
const starGap = 34
/**
 * Centred on the third star: the first lies at 1824 - 68 = 1756 and the fifth at 1892. The press
 * areas are as wide as the gap, so they meet without a space between them.
 */
const starX = (star: number) => 1824 + (star - 3) * starGap

export const WeeklyStars = memo(function WeeklyStars({ week, interactive }: WeekPartProps) {
  const planner = usePlanner()
  const stars = usePlannerStore((state) => state.week(week).stars)
  // Passes on the star that was pressed, even if it is the present rating; what a repeated press
  // means is left to `rateWeek`.
  const rate = (star: number) => planner.rateWeek(week, star)
  return (
    <>
      <PageDrawing>
        {STARS.map((star) => {
          // A rating of 3 fills stars 1 to 3. The press areas below use the same test for
          // `aria-pressed`, and the two must agree.
          const lit = star <= stars
          return (
            <path
              key={star}
              d={starPath(starX(star), 78.5, 23)}
              fill={lit ? PAPER_INK.pen : 'none'}
              stroke={lit ? PAPER_INK.pen : PAPER_INK.faint}
              strokeWidth={lit ? 0.9 : 1.95}
              strokeLinejoin="round"
            />
          )
        })}
      </PageDrawing>
      {interactive &&
        STARS.map((star) => (
          <div
            key={star}
            role="button"
            tabIndex={0}
            data-week-star={star}
            aria-pressed={star <= stars}
            title={weekText('stars', { i: star })}
            // With the focus it would keep Tab among the stars.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => rate(star)}
            onKeyDown={({ key }) => (key === 'Enter' || key === ' ') && rate(star)}
            style={{
              position: 'absolute',
              left: starX(star) - starGap / 2,
              top: G.starsBox.y,
              width: starGap,
              height: G.starsBox.height,
              cursor: 'pointer',
            }}
          />
        ))}
    </>
  )
})
