// The plan of a week: its goal, a few lines for each day, and a memo.

import { useMemo } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { WEEKDAYS_UPPER, weekdayLongNames } from '../../../core/calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import { type WeekStartNumber, weekStartNumber } from '../../../core/calendar/weeks.ts'
import { WEEK_PLAN_DAYS } from '../../../core/inserts/day-boxes.ts'
import { findInsertPage } from '../../../core/inserts/pages.ts'
import { insertText } from '../../../core/inserts/texts.ts'
import { type DayPlanPlace, placeOfDayPlan } from '../../../core/inserts/week-plan.ts'
import { isDayHidden, weekdayHidden } from '../../../core/page-plan/hidden-days.ts'
import { PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import { INSERT_PAGE_METRICS as M } from '../../../core/page/regions.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { weekText } from '../../../core/weekly/texts.ts'
import { unnotedWeekStart } from '../../../store/device/week-start.ts'
import { insertEditKey, weekGoalEditKey } from '../../../store/edit-keys.ts'
import { usePagesOfPlanner, usePlannerStore } from '../../../store/planner-store.ts'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import { useIsEditing } from '../../../ui/state/editing.ts'
import { RuledTextField } from '../../fields/ruled-field.tsx'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { InsertTextField } from '../fields.tsx'
import { LABEL_LEFT } from '../ruler.ts'
import { InsertLabel } from '../ruling.tsx'
import type { InsertProps, ShownInsert } from '../shown-insert.ts'
import { weekOfInsert } from '../spans.tsx'
import { sendItem } from '../task-row.tsx'
import { useInsertText } from '../writing.ts'
import { type InsertKindRow, regionOfField } from './kind.ts'

const GOAL_CHARACTERS = 200

export const weekPlanKind: InsertKindRow = {
  head: 'WEEK PLAN',
  lines(ruler, { form }) {
    ruler.label('GOAL', LABEL_LEFT, 160)
    ruler.across('heavy', 380)
    // Here `at` counts places from the top, 0 to 6, and not weekdays; which day stands in a box is
    // settled by weekOfInsert. Each box has two fine lines for writing, which begin 8 to the left
    // of the text, and a hair line at its lower edge. For the last box that edge is seven heights
    // below WEEK_PLAN_DAYS.top.
    for (let at = 0; at < 7; at++) {
      const { top, pitch, left } = regionOfField(form, `day${at}`)
      for (const row of [1, 2]) ruler.across('fine', top + pitch * row, left - 8)
      ruler.across('hair', WEEK_PLAN_DAYS.top + WEEK_PLAN_DAYS.height * (at + 1))
    }
    ruler.label('MEMO', LABEL_LEFT, 1592)
    ruler.rows(regionOfField(form, 'text'))
  },
  Body: WeekPlanInsert,
}

function WeekPlanInsert({ page }: InsertProps) {
  // The order of `days` decides the boxes: the index gives the place, and the day itself is the
  // key, so React ties a field to its date and not to its position.
  const { week, days } = weekOfInsert(page)
  return (
    <>
      <WeekGoalField page={page} week={week} />
      {days.map((day, at) => (
        <DayPlan key={day} page={page} day={day} at={at} />
      ))}
      <InsertTextField page={page} field="text" region={regionOfField(page.form, 'text')} label={insertText('memo')} />
    </>
  )
}

/** The goal is the week's own, as on its weekly page. */
function WeekGoalField({ page, week }: InsertProps & { week: DayKey }) {
  // Only the goal is selected, so a change elsewhere in the week's record does not render this
  // field again. Writing goes through editWeek, whose callback changes the record in place; `void`
  // keeps the assigned text from becoming the callback's return value.
  const goal = usePlannerStore((planner) => planner.week(week).goal)
  return (
    <RuledTextField
      value={goal}
      fieldKey={weekGoalEditKey(week)}
      slots={regionOfField(page.form, 'goal')}
      max={GOAL_CHARACTERS}
      interactive={page.live}
      ellipsis
      label={weekText('goal')}
      placeholder={weekText('goal')}
      onChange={(text) => page.planner.editWeek(week, (record) => void (record.goal = text))}
    />
  )
}

/** The page that holds a day's words, and their field there: those of a Sunday may lie on the page of the week beside it. */
function useDayPlan(page: ShownInsert, day: DayKey): { readonly holder: ShownInsert; readonly field: string } {
  const { entry, weekStart } = page
  const calendar = { weekStart, unnoted: weekStartNumber(unnotedWeekStart()) }
  // The place is selected as a string because strings compare by value: an equal answer after some
  // other change in the store causes no new render. The parsed object below then stays the same
  // until the string changes, which keeps the memoised holders too. Parts that are undefined drop
  // out of the JSON and read as undefined again.
  const place = usePlannerStore(({ data }) => JSON.stringify(placeOfDayPlan(data, entry, day, calendar)))
  const { field, ws, beside } = useMemo(() => JSON.parse(place) as DayPlanPlace, [place])
  const holders = useMemo(() => {
    // A copy of the page that writes to another place. Its where() asks the original at the moment
    // of the call, so it follows whatever that answers by then. Only what was given is replaced:
    // without `stored` the page id stays, and without `ws` the reference keeps the one it had.
    const holderOf = (ws?: WeekStartNumber, stored?: string): ShownInsert => ({
      ...page,
      pageId: stored ?? page.pageId,
      where() {
        const { ref, ...where } = page.where()
        return {
          ...where,
          ref: { ...ref, ...(stored && { page: stored }), ...(ws && { ws }) },
          pageId: stored ?? where.pageId,
        }
      },
    })
    // With no other week start to note, the page itself is handed on and not a copy, so its
    // identity is kept.
    return { own: ws ? holderOf(ws) : page, beside: beside && holderOf(beside.ws, beside.page) }
  }, [page, ws, beside])
  // This hook and the two below run on each render, also when no page lies beside, because React
  // needs the same hooks in the same order. What they answer for a missing page does not count, as
  // the choice below asks for holders.beside first.
  const isEmptyHere = !useInsertText(page, field)
  const words = useInsertText(holders.beside ?? page, beside?.field ?? '')
  // Whoever takes out all of them goes on writing there.
  const isWritten = useIsEditing(insertEditKey(beside?.page ?? '', beside?.field ?? ''))
  // Words on this page win, even if the page beside has some for the same day. With nothing here,
  // the page beside is taken while it has words or its field is being edited; without that second
  // test the field would change its page under the writer as the last letter is deleted. If both
  // are empty, a new plan begins on this page.
  return isEmptyHere && holders.beside && (words || isWritten)
    ? { holder: holders.beside, field: beside!.field }
    : { holder: holders.own, field }
}

/** The text goes by its day and the box by its place, so that another first day of the week takes the plans along. */
function DayPlan({ page, day, at }: InsertProps & { day: DayKey; at: number }) {
  // From here on `holder` and `field` say where the words are read and saved, while `page` and
  // `at` say where the box is drawn. Mixing them up would write a plan to the wrong page or day.
  const { holder, field } = useDayPlan(page, day)
  const off = usePagesOfPlanner((planner) => weekdayHidden(planner.data, day, planner.activeBook()))
  // Asked only for a weekday that is hidden. If the day itself is hidden too, the whole box fades
  // to 0.45; if not, only its text field is faint. The two never add up.
  const hidden = usePagesOfPlanner((planner) => off && isDayHidden(planner.data, day, planner.activeBook()))
  // Runs from 1 for Monday to 7 for Sunday. WEEKDAYS_UPPER begins with Monday and is read at
  // weekday − 1, whereas weekdayLongNames begins with Sunday and is read at weekday % 7, which
  // turns 7 into 0.
  const weekday = isoWeekdayOfKey(day)
  const top = WEEK_PLAN_DAYS.top + WEEK_PLAN_DAYS.height * at
  return (
    <div style={hidden ? { opacity: 0.45 } : undefined}>
      <PageDrawing>
        <InsertLabel
          text={WEEKDAYS_UPPER[weekday - 1]!}
          x={M.left}
          baseline={top + 41}
          size={22}
          weight={600}
          fill={weekdayInk(weekday)}
        />
        <InsertLabel
          text={`${Number(day.slice(5, 7))}.${Number(day.slice(8))}`}
          x={M.left}
          baseline={top + 68}
          size={20}
          fill={PAPER_INK.soft}
        />
      </PageDrawing>
      <InsertTextField
        page={holder}
        field={field}
        region={{
          ...regionOfField(page.form, `day${at}`),
          cell: rectXYWH(M.left, top, M.right - M.left, WEEK_PLAN_DAYS.height),
        }}
        // A hidden day is faded as a whole.
        faint={off && !hidden}
        label={insertText('dayPlan', { day: weekdayLongNames()[weekday % 7]! })}
        onContextMenu={(event) => page.openMenu(event, sendLines(holder, day, field))}
      />
    </div>
  )
}

/**
 * Reads the store when the menu opens, by the holder's page id. "Call home", an empty line and "
 * buy milk " give two items, the second trimmed. A Windows line break splits twice, and the empty
 * piece between is filtered out. If the page is not stored or the field holds no string, there are
 * no lines, and one item with empty text remains, so the menu still offers that day.
 */
function sendLines(page: ShownInsert, day: DayKey, field: string): MenuItem[] {
  const text = findInsertPage(page.planner.getState().data, page.pageId)?.item[field]
  const lines = (typeof text === 'string' ? text.split(/[\r\n]/) : []).map((line) => line.trim()).filter(Boolean)
  const label = insertText('toThatDay')
  return lines.length
    ? lines.map((line) => sendItem(page, `${label} — ${line}`, day, line))
    : [sendItem(page, label, day, '')]
}
