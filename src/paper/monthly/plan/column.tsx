// The plan beside the days of a month: goals, D-days, habits, to-dos and a memo, each under its strip of tape.

import { memo, useMemo } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { linesOf } from '../../../core/base/text.ts'
import { starPath } from '../../../core/lettering/hand-shapes.ts'
import { ddayLabel, ddayName } from '../../../core/ddays/ddays.ts'
import { MONTH_PLAN_LIMITS, monthNamespaceOf, parseMonthPlan } from '../../../core/month-plan/plan.ts'
import type { MonthDDay } from '../../../core/monthly/facts.ts'
import { planText } from '../../../core/monthly/texts.ts'
import { paletteColour, PAPER_INK } from '../../../core/page/colours.ts'
import { extNamespace } from '../../../core/records/ext-bag.ts'
import { bookHasDay } from '../../../core/calendar/period.ts'
import { monthDaySlash } from '../../../core/texts/dates.ts'
import { planEditKey } from '../../../store/edit-keys.ts'
import { usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { openDDays } from '../../ddays/open.ts'
import { useToday } from '../../../ui/state/today.ts'
import { RuledTextField } from '../../fields/ruled-field.tsx'
import { type DayColour, rectStyle } from '../../frame/page-drawing.tsx'
import { usePaperView } from '../../frame/page-context.ts'
import { dotRun, ruleBar, ruleStrength } from '../../ruling/rule-path.ts'
import { useRulePixels } from '../../ruling/rule-pixels.ts'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { HandText, MONTH_STAR_COLOURS, MonthDrawing, PlanTape, PrintText } from '../art.tsx'
import { HabitTracker } from './habits.tsx'
import { CheckLine, type PlanLayout, type PlanPartProps } from './lines.tsx'
import { Dots } from '../../ruling/dots.tsx'

interface MonthPlanColumnProps extends PlanPartProps {
  /**
   * Worked out with the month's facts by the page. The other four sections are read from the
   * month's own records here.
   */
  readonly ddays: readonly MonthDDay[]
}

/**
 * Joins the printed background with the fields that lie over it. The print comes first, so that
 * the rows, dots and memo are drawn on top of its rules and tapes. Each part writes back through
 * the planner by itself; nothing is handed up to this component.
 */
export const MonthPlanColumn = memo(function MonthPlanColumn({ month, ddays, layout, live }: MonthPlanColumnProps) {
  const planner = usePlanner()
  const records = usePlannerStore((state) => extNamespace(state.data, monthNamespaceOf(month) ?? ''))
  // The records are parsed again only when they or the month change, so a new theme colour or new
  // D-days leave the parsed plan as it is.
  const plan = useMemo(() => parseMonthPlan(records, month), [records, month])
  const colour = usePlannerStore((state) => paletteColour(state.data.prefs.defaultTheme))
  const part = { month, layout, live }
  // From here to the end of the component memo means the slots of the memo field, not React's
  // function of that name, which is called only outside.
  const { slots: memo } = layout.memo
  // The lines are keyed by their place because the place is their identity: the edit keys and the
  // operations count by it too. The memo is limited twice, by characters and by lines, since a few
  // short lines can fill the field long before the characters run out.
  return (
    <>
      <PlanPrint layout={layout} tint={colour.tint} />
      {plan.goals.map((line, at) => (
        <CheckLine key={at} {...part} list="goal" row={at} {...line} colour={colour} />
      ))}
      <DDayRows ddays={ddays} layout={layout} colour={colour} live={live} />
      <HabitTracker {...part} habits={plan.habits} accent={colour.accent} />
      {plan.todo.map((line, at) => (
        <CheckLine key={at} {...part} list="todo" row={at} {...line} colour={colour} />
      ))}
      <RuledTextField
        value={plan.memo}
        fieldKey={planEditKey(month, 'memo')}
        slots={{ ...memo, count: MONTH_PLAN_LIMITS.memoLines, fs: memo.size }}
        max={MONTH_PLAN_LIMITS.memoChars}
        fits={(text) => linesOf(text).length <= MONTH_PLAN_LIMITS.memoLines}
        interactive={live}
        ellipsis
        label="MEMO"
        placeholder={planText('memoHint')}
        onChange={(text) => planner.runMonthPlanOp(month, { k: 'memo', text }, true)}
      />
    </>
  )
})

/**
 * Each part is also a key of the layout, which must have a label for it. Lengths are given before
 * scaling and are multiplied by the layout's k when drawn.
 */
const SECTIONS = [
  { part: 'goals', text: 'MONTHLY GOALS', length: 236, tilt: -2 },
  { part: 'ddays', text: 'D-DAY', length: 120, tilt: 1.5 },
  { part: 'habits', text: 'HABIT TRACKER', length: 236, tilt: -1.5 },
  { part: 'todo', text: 'TO-DO', length: 120, tilt: 2 },
  { part: 'memo', text: 'MEMO', length: 110, tilt: -2.5 },
] as const

/**
 * Looked up by the colour name in the layout's tape. A name that is not here gives the tint of the
 * planner's theme instead.
 */
const PLAN_TAPE_COLOURS: Readonly<Record<string, string>> = {
  yellow: '#FBE3A0',
  mint: '#BFE6DD',
  sky: '#C6DCF5',
  lavender: '#E3D6F5',
}

/**
 * All of the column that no writing changes. Its props are the constant layout and a tint, so
 * typing in a field does not draw the tapes and rules again.
 */
const PlanPrint = memo(function PlanPrint({ layout, tint }: { layout: PlanLayout; tint: string }) {
  const pixels = useRulePixels()
  const { x, w, k } = layout
  // The bottom edge of each row, not its top: with top 100, pitch 30 and count 3 the lines lie at
  // 130, 160 and 190.
  const under = ({ top, pitch, count }: PlanLayout['memo']['slots']) =>
    Array.from({ length: count }, (_, row) => top + pitch * (row + 1))
  // Goals and memo share one path of solid bars, while the to-dos get dots below. The thickness
  // given here and the one given to ruleStrength have to agree, as the opacity is worked out for
  // it.
  const rules = [...under(layout.goals.slots), ...under(layout.memo.slots)].map((y) =>
    ruleBar(x, x + w, y, 1.2 * k, pixels),
  )
  return (
    <MonthDrawing>
      {SECTIONS.map(({ part, text, length, tilt }) => {
        const { tape, baseline, size } = layout[part].label
        return (
          <g key={part}>
            <PlanTape {...tape} width={length * k} tilt={tilt} colour={PLAN_TAPE_COLOURS[tape.colour] ?? tint} />
            <PrintText text={text} x={x + 12 * k} baseline={baseline} size={size} weight={800} tracking={2.2 * k} />
          </g>
        )
      })}
      <path d={rules.join('')} fill={PAPER_INK.rule} opacity={ruleStrength(1.2 * k, pixels)} />
      {under(layout.todo.slots).map((y) => (
        <Dots key={y} d={dotRun([x, y, x + w, y], 6 * k, 1.4 * k, { pixels })} fill={PAPER_INK.dot} />
      ))}
    </MonthDrawing>
  )
})

interface DDayRowsProps {
  readonly ddays: readonly MonthDDay[]
  readonly layout: PlanLayout
  readonly colour: DayColour
  readonly live: boolean
}

/**
 * Draws the rows and, on a live page, lays a button over each one. Both go through the same shown
 * list, so a row and its button keep the same place.
 */
const DDayRows = memo(function DDayRows({ ddays, layout, colour, live }: DDayRowsProps) {
  const { cutToWidth } = useHandMeasure()
  const today = useToday()
  // Wider than live: it asks only for the mode of the view, so the hint for an empty list also
  // appears on a live view that is not interactive.
  const inviting = usePaperView().mode === 'live'
  const book = usePlannerStore((planner) => planner.activeBook())
  const { x, w, k } = layout
  const { rows, date, title } = layout.ddays
  const middleOf = (row: number) => rows.top + rows.pitch * (row + 0.5)
  // If the list is too long, the last row is given up for the count of the rest. With 5 rows, 5
  // D-days are all shown, but 7 show 4 and the fifth row says that 3 more follow.
  const shown = ddays.length > rows.count ? ddays.slice(0, rows.count - 1) : ddays
  // The title is cut 80 units, scaled by k, before the right edge, which keeps room for the label
  // that is aligned there. The rows are keyed by place, since two D-days may fall on one date. A
  // button spans its whole row and is disabled if the book does not have that day.
  return (
    <>
      <MonthDrawing>
        {!ddays.length && inviting && (
          <HandText x={x + 10} y={rows.top + 0.66 * rows.pitch} size={22 * k} fill={PAPER_INK.faint}>
            {planText('ddayEmpty')}
          </HandText>
        )}
        {shown.map((dday, row) => {
          const middle = middleOf(row)
          // Shared by the date on the left and the label on the right, so that both stand on one
          // baseline in one size.
          const print = { baseline: middle + 5.5 * k, size: date.size }
          const day = monthDaySlash(dday.date)
          // Date keys are compared as text, which gives the order of time as long as both have the
          // form year, month, day with leading zeros. Today itself is not past and keeps the
          // accent.
          const fill = dday.date < today ? PAPER_INK.soft : colour.accent
          return (
            <g key={row} data-month-dday={dday.date}>
              <path d={starPath(x + 16 * k, middle, 15 * k)} fill={MONTH_STAR_COLOURS.star} />
              <PrintText text={day} x={date.x} {...print} weight={500} fill={PAPER_INK.soft} />
              <HandText x={title.x} y={middle + 9 * k} size={title.size}>
                {cutToWidth(ddayName(dday), title.size, x + w - 80 * k - title.x)}
              </HandText>
              <PrintText text={ddayLabel(dday.date, today)} x={x + w} align={1} {...print} weight={800} fill={fill} />
            </g>
          )
        })}
        {shown.length < ddays.length && (
          <PrintText
            text={`+ ${planText('ddayMore', { n: ddays.length - shown.length })}`}
            x={x + 10 * k}
            baseline={middleOf(shown.length) + 6 * k}
            size={15 * k}
            fill={PAPER_INK.soft}
          />
        )}
      </MonthDrawing>
      {live &&
        shown.map((dday, row) => (
          <button
            key={row}
            type="button"
            className="mp-press tinted"
            style={rectStyle(rectXYWH(x, rows.top + rows.pitch * row, w, rows.pitch))}
            // Like the cell of a day without a page.
            disabled={!bookHasDay(book, dday.date)}
            aria-label={`${ddayName(dday)} ${ddayLabel(dday.date, today)}`}
            onClick={({ screenY }) => openDDays(dday.date, screenY)}
          />
        ))}
    </>
  )
})
