// What widgets know of a planner beside its pictures: the choices for their settings, and the lists that they draw themselves.
import { padLookColors } from '../art/look-facts.ts'
import { remembered } from '../base/produce.ts'
import { cutCharacters } from '../base/text.ts'
import { dayOfStamp } from '../calendar/local-dates.ts'
import { weekDays, weekKeyOf, type WeekStartNumber } from '../calendar/weeks.ts'
import { monthTaskItems } from '../inserts/insert-tasks.ts'
import { insertPagesAt, listInsertPages } from '../inserts/pages.ts'
import { monthOfInsertAnchor } from '../inserts/shown.ts'
import { dayPlanText } from '../inserts/week-plan.ts'
import { monthPlanOf } from '../month-plan/plan.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { widgetLooks } from './looks.ts'
import { type WidgetPad, widgetPads } from './pads.ts'

export type WidgetBookIndex = ReturnType<typeof widgetBookIndex>

/**
 * To-dos of the month are numbered before the empty ones are left out, so an id keeps naming its
 * own line: if just the second is written, the list holds only t2, and `resolveWidgetItem` finds
 * the line by that digit.
 */
export function widgetBookIndex(
  book: string,
  data: PlannerData,
  today: DayKey,
  weekStart: WeekStartNumber,
  unnoted = weekStart,
) {
  // Year and month as text sort in order of time, so `>=` below keeps the task lists of this month
  // and later ones.
  const month = today.slice(0, 7)
  // On the Sunday that begins a week this is tomorrow.
  const monday = weekKeyOf(today, weekStart)
  // Without a weekly plan the index still has seven days, each an empty text.
  const weekPlan = insertPagesAt(data, `w:${monday}`).find(({ item }) => item.k === 'wplan')
  // If weeks start on Sunday, the week of Monday 9 March begins with Sunday 8 March. That day is
  // moved to the end, so index 0 is Monday with either start.
  const [first, ...others] = weekDays(monday, weekStart) as [DayKey, ...DayKey[]]
  return {
    v: 1,
    book: book.toUpperCase(),
    made: today,
    kinds: widgetLooks(data),
    ddays: data.prefs.ddays.map(({ id, title, date }) => ({ id, title: title.trim(), date: dayOfStamp(date) })),
    pads: widgetPads(data).map((pad) => padRow(pad)),
    due: listInsertPages(data)
      .filter(({ item }) => item.k === 'mtask' && monthOfInsertAnchor(item.at, today) >= month)
      .flatMap(({ id }) => monthTaskItems(data, id))
      .map(({ ns, id, text, mark, row, due = null, pr = null }) => ({
        ns,
        id,
        text: oneLine(text),
        mark,
        row,
        due,
        pr,
      })),
    month: {
      month,
      todo: monthPlanOf(data, month)
        .todo.map(({ text, done }, at) => ({ id: `t${at + 1}`, text, done }))
        .filter(({ text }) => text.trim()),
    },
    week: {
      monday,
      // From Monday to Sunday, also where that Sunday comes first.
      days: (first === monday ? [first, ...others] : [...others, first]).map((day) =>
        weekPlan ? dayPlanText(data, weekPlan, day, { weekStart, unnoted }) : '',
      ),
    },
  }
}

/**
 * Relies on `widgetPads` handing over the same object for an unchanged pad. The lines are joined
 * before the cut, so that breaks and blank lines use up none of the 40 characters.
 */
const padRow = remembered(({ id, at, t, text, look }: WidgetPad) => ({
  id,
  at,
  t,
  text: cutCharacters(oneLine(text), 40),
  color: padLookColors(look).bg,
}))

/**
 * Blank lines are dropped before joining, or they would leave double spaces: " a \n\n b " becomes
 * "a b".
 */
const oneLine = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
    .join(' ')
