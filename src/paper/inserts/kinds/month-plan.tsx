// The plan of a month: its goal, a cell to write in for each day, and a memo.

import { MONTH_PLAN_GRID, monthPlanCellRegion } from '../../../core/inserts/regions.ts'
import { insertText } from '../../../core/inserts/texts.ts'
import { weekdayInk } from '../../../core/page/colours.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { InsertTextField } from '../fields.tsx'
import { LABEL_LEFT } from '../ruler.ts'
import { InsertLabel } from '../ruling.tsx'
import type { InsertProps } from '../shown-insert.ts'
import { MonthHeading, monthOfInsert, ruleCalendar, useHiddenDays } from '../spans.tsx'
import { type InsertKindRow, regionOfField } from './kind.ts'

/**
 * Lays out a month as a calendar whose cells can be written in, between a goal line and a memo.
 * The ruling and the body both derive the month from the page through monthOfInsert, so the
 * printed grid and the fields describe the same weeks. Numbers are drawn for the whole grid,
 * neighbouring months included, while text fields are laid only over days of the month itself.
 */
export const monthPlanKind: InsertKindRow = {
  head: 'MONTHLY PLAN',
  lines(ruler, page) {
    ruler.label('GOAL', LABEL_LEFT, 258)
    ruler.across('medium', 276)
    ruleCalendar(ruler, monthOfInsert(page), MONTH_PLAN_GRID.top, MONTH_PLAN_GRID.bottom)
    ruler.label('MEMO', LABEL_LEFT, 1720)
    ruler.rows(regionOfField(page.form, 'text'))
  },
  Body: MonthPlanInsert,
}

const FADED = 0.4

function MonthPlanInsert({ page }: InsertProps) {
  const { month, rows, cells } = monthOfInsert(page)
  // The result runs parallel to cells, so both are read with the same index below. A hidden day is
  // only faded; if it lies in the month it keeps its field.
  const hidden = useHiddenDays(cells.map(({ key }) => key))
  const goal = insertText('monthGoal')
  // The day number comes from the end of the key, so '2031-04-09' gives 9 and the field name c9. A
  // neighbouring month's cell could repeat a name such as c30, which is why fields are limited to
  // inMonth cells.
  const days = cells.map((cell, at) => ({
    ...cell,
    number: Number(cell.key.slice(8)),
    region: monthPlanCellRegion(rows, at),
    opacity: cell.inMonth && !hidden[at] ? undefined : FADED,
  }))
  return (
    <>
      <PageDrawing>
        <MonthHeading month={month} page={page} />
        {days.map(({ key, number, weekday, region: { cell }, opacity }) => (
          <g key={key} opacity={opacity}>
            <InsertLabel
              text={String(number)}
              x={cell!.x + 10}
              baseline={cell!.y + 31}
              size={24}
              weight={600}
              fill={weekdayInk(weekday)}
            />
          </g>
        ))}
      </PageDrawing>
      <InsertTextField
        page={page}
        field="title"
        region={regionOfField(page.form, 'title')}
        oneLine
        fitOneLine
        label={goal}
        placeholder={goal}
      />
      {days.map(
        ({ key, inMonth, number, region, opacity }) =>
          inMonth && (
            <div key={key} style={{ opacity }}>
              <InsertTextField page={page} field={`c${number}`} region={region} label={dayLabel(key)} />
            </div>
          ),
      )}
      <InsertTextField page={page} field="text" region={regionOfField(page.form, 'text')} label={insertText('memo')} />
    </>
  )
}
