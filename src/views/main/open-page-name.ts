// The page that lies open: the task bar and the window switcher name it after the planner, and whoever doesn't see it turn hears it.
import { isSingleWindow } from '../../bridge/single-window.ts'
import { weekdayShortNamesMondayFirst } from '../../core/calendar/date-texts.ts'
import { addDaysToKey, civilOfKey, isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import { weekOfYear } from '../../core/calendar/weeks.ts'
import { kindNameOrUnknown } from '../../core/inserts/texts.ts'
import { monthText } from '../../core/monthly/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { activePlanner, currentPos, navStore } from '../../store/nav/nav-store.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { shownInsert } from '../../store/nav/shown-insert.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { say } from '../../ui/overlays/say.ts'

/**
 * Korean comes first, English second. A finished `range` goes into `week`; a week across two years
 * has a pattern of its own, because each end then needs its year.
 */
const text = textTable({
  day: ['{y}년 {m}월 {d}일 {wd}', '{wd}, {m|month} {d}, {y}'],
  week: ['{y}년 {range} · {week}주차', '{range}, {y} · Week {week}'],
  inOneMonth: ['{m}월 {d}일 – {d2}일', '{m|mon} {d} – {d2}'],
  inTwoMonths: ['{m}월 {d}일 – {m2}월 {d2}일', '{m|mon} {d} – {m2|mon} {d2}'],
  weekInTwoYears: [
    '{y}년 {m}월 {d}일 – {y2}년 {m2}월 {d2}일 · {week}주차',
    '{m|mon} {d}, {y} – {m2|mon} {d2}, {y2} · Week {week}',
  ],
  cover: ['Quillmoor — 표지', 'Quillmoor — Cover'],
  motto: ['Quillmoor — 첫 장', 'Quillmoor — First Page'],
})

/**
 * Sets the title at once and again whenever one of the four stores changes what it says. The
 * returned function ends the subscriptions but leaves the last title standing.
 */
export function followOpenPage(): () => void {
  let shown: string | undefined
  let said: string | undefined
  const show = () => {
    // Behind the lock there is no planner here, so neither its name nor its page reaches the title
    // or the voice.
    const planner = lockStateStore.getState().locked ? undefined : activePlanner()
    const page = planner && pageTitle(currentPos())
    const title = planner ? [planner.name, page].filter(Boolean).join(' — ') : 'Quillmoor'
    if (title !== shown && !isSingleWindow()) document.title = title
    shown = title
    // Needs an earlier page to compare with, so the first one is silent. A renamed planner changes
    // the title but not the page, and nothing is said.
    if (page && said && page !== said) say(page)
    // Keeps the last page while locked: unlocking on the same page says nothing, unlocking on
    // another one says it.
    said = page ?? said
  }
  const stops = [navStore, sharedStore, plannerStore, lockStateStore].map((store) => store.subscribe(show))
  show()
  return () => stops.forEach((stop) => stop())
}

/**
 * The month is settled before `front` is looked at, so `front` has no effect on a monthly title. A
 * key that gives no date is shown as it is.
 */
function pageTitle({ kind, day, week, front }: PagePosition): string {
  if (kind === 'monthly') {
    const [year, month] = civilOfKey(day) ?? []
    return year && month ? monthText('page', { year, month }) : day
  }
  if (front) return text(front)
  if (kind === 'weekly') return weekTitle(week)
  // Asked of the store and not of the position passed in, so this title holds only for the page
  // that is open now.
  const insert = shownInsert()
  const name = insert && [kindNameOrUnknown(insert.kind), insert.part].filter(Boolean).join(' ')
  return [name, dayTitle(day)].filter(Boolean).join(' · ')
}

function dayTitle(day: DayKey): string {
  const civil = civilOfKey(day)
  if (!civil) return day
  const [y, m, d] = civil
  // ISO weekdays run from 1 for Monday to 7, the names from 0: a Wednesday is 3 and takes the name
  // at 2.
  return text('day', { y, m, d, wd: weekdayShortNamesMondayFirst()[isoWeekdayOfKey(day) - 1]! })
}

function weekTitle(firstDay: DayKey): string {
  const [first, last] = [civilOfKey(firstDay), civilOfKey(addDaysToKey(firstDay, 6))]
  if (!first || !last) return firstDay
  const [[y, m, d], [y2, m2, d2]] = [first, last]
  // By its second day, so that a week from Sunday has the number of its Monday. The year of that number may be another one.
  const { week } = weekOfYear(addDaysToKey(firstDay, 1))
  // 2025-12-29 ends on 2026-01-04, so both years are written. Past this line one year serves both
  // ends, and only the months may differ.
  if (y !== y2) return text('weekInTwoYears', { y, m, d, y2, m2, d2, week })
  const range = m === m2 ? text('inOneMonth', { m, d, d2 }) : text('inTwoMonths', { m, d, m2, d2 })
  return text('week', { y, week, range })
}
