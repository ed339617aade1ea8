// A goal or a to-do of a month's plan, with its box.

import { memo } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { MONTH_PLAN_LIMITS, type monthPlanLayout, monthPlanOf, type PlanLine } from '../../../core/month-plan/plan.ts'
import { planText } from '../../../core/monthly/texts.ts'
import { hexWithAlpha, PAPER_INK } from '../../../core/page/colours.ts'
import { planEditKey } from '../../../store/edit-keys.ts'
import { usePlanner } from '../../../store/planner-store.ts'
import { beginEdit, useIsEditing } from '../../../ui/state/editing.ts'
import { RuledTextField } from '../../fields/ruled-field.tsx'
import { linePlace, useMakingWay } from '../../inserts/make-way.ts'
import { type DayColour, rectStyle } from '../../frame/page-drawing.tsx'
import { useHandMeasure } from '../../text/use-hand-measure.ts'
import { MonthDrawing } from '../art.tsx'

/**
 * Taken from the function that makes the layout, so a change there reaches the parts of the plan
 * through the type checker.
 */
export type PlanLayout = ReturnType<typeof monthPlanLayout>

export interface PlanPartProps {
  readonly month: string
  readonly layout: PlanLayout
  /**
   * Whether the part can be written in and pressed. Parts that are not live still draw their
   * content.
   */
  readonly live: boolean
}

/**
 * The text and the done mark come from PlanLine, which lets the column spread a parsed line
 * straight into the props.
 */
interface CheckLineProps extends PlanPartProps, PlanLine {
  readonly list: 'goal' | 'todo'
  /** From 0. */
  readonly row: number
  readonly colour: DayColour
}

/**
 * One line for both lists: the list's name picks the layout, the limit, the hint and the
 * operations. The field lies below, the drawn box and strike over it, and the button over the box
 * comes last.
 */
export const CheckLine = memo(function CheckLine({
  month,
  layout,
  live,
  list,
  row,
  text,
  done,
  colour,
}: CheckLineProps) {
  const { widthOf, cutToWidth } = useHandMeasure()
  const planner = usePlanner()
  const { k } = layout
  const { slots, box } = list === 'goal' ? layout.goals : layout.todo
  // Edit keys and operations count from 1, so row 0 of the goals is goal1.
  const i = row + 1
  const key = planEditKey(month, `${list}${i}`)
  // The hook stands before the live check because it has to be called at every drawing.
  const editing = useIsEditing(key) && live
  // A function and not a value: the memoised line may not have been drawn since another line
  // changed, so the list is read when it is needed.
  const lines = () => monthPlanOf(planner.getState().data, month)[list === 'goal' ? 'goals' : 'todo']
  /** As in other lists, a new line leads to a free one and a written line to the next. */
  const lineAfter = (written: boolean) => lines().findIndex((line, at) => at > row && (written || !line.text)) + 1
  const { noteTyped, newLine } = useMakingWay({
    fieldKey: key,
    value: text,
    moveOn() {
      const next = lineAfter(false) || lines().findIndex((line) => !line.text) + 1
      if (!next) return null
      const nextKey = planEditKey(month, `${list}${next}`)
      beginEdit(nextKey)
      return nextKey
    },
  })
  // Looks only below this line, without the return to the top that moveOn makes.
  const place = linePlace(key, () => {
    const next = lineAfter(false)
    return next ? planEditKey(month, `${list}${next}`) : null
  })
  const top = slots.top + slots.pitch * row
  const middle = top + slots.pitch / 2
  const { size } = box
  // Reaches from 8 left of the box to the end of the writing. With the box at 50 and slots from 80
  // with width 200, it starts at 42, is 238 wide and ends at 280.
  const cell = rectXYWH(box.x - 8, top, slots.left + slots.width - box.x + 8, slots.pitch)
  const hint = planText(`${list}Hint`)
  // Measured on the text as it is cut for the line, or the strike of a long text would run on past
  // its visible end.
  const written = widthOf(cutToWidth(text, slots.size, slots.width), slots.size)
  const stroke = { stroke: colour.accent, fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const
  // The tick is drawn in shares of the box: from 0.22 across and 0.52 down to 0.42 and 0.72, then
  // up to 0.80 and 0.30. The strike is left out during editing, when its length would not suit a
  // text in change. An empty line cannot be ticked, and its button lets presses through to what
  // lies beneath.
  return (
    <div data-line="" {...(live && place)}>
      <RuledTextField
        oneLine
        ellipsis
        value={text}
        fieldKey={key}
        slots={{ ...slots, top, count: 1, fs: slots.size, cell }}
        max={MONTH_PLAN_LIMITS[`${list}Chars`]}
        interactive={live}
        label={hint}
        placeholder={hint}
        ink={done ? hexWithAlpha(PAPER_INK.text, 0.45) : PAPER_INK.text}
        onChange={(next) => {
          noteTyped(next)
          return planner.runMonthPlanOp(month, { k: list, i, text: next }, true)
        }}
        newLine={newLine}
        nextKey={(written) => {
          // Here written is the field's flag for where to go on, not the width of the same name
          // above.
          const next = lineAfter(written)
          return next ? planEditKey(month, `${list}${next}`) : null
        }}
      />
      <MonthDrawing>
        <rect
          {...rectXYWH(box.x, middle - size / 2, size, size)}
          rx={4 * k}
          fill={done ? hexWithAlpha(colour.tint, 0.9) : 'none'}
          stroke={done ? colour.accent : PAPER_INK.dot}
          strokeWidth={1.8 * k}
        />
        {done && (
          <path
            d={`M${box.x + 0.22 * size} ${middle + 0.02 * size}l${0.2 * size} ${0.2 * size}l${0.38 * size} ${-0.42 * size}`}
            {...stroke}
            strokeWidth={2.6 * k}
          />
        )}
        {done && text && !editing && (
          <path data-strike="" d={`M${slots.left} ${middle}h${written}`} {...stroke} strokeWidth={2} />
        )}
      </MonthDrawing>
      {live && (
        <button
          type="button"
          className="mp-press"
          style={{
            ...rectStyle(rectXYWH(box.x - 8, top, size + 16, slots.pitch)),
            pointerEvents: text ? undefined : 'none',
          }}
          disabled={!text}
          aria-pressed={done}
          aria-label={planText(done ? `${list}Done` : list, { i, text })}
          onClick={() => planner.tickMonthPlan(month, { k: `${list}Done`, i })}
        />
      )}
    </div>
  )
})
