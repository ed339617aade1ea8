// What a planner chooses for its timetables, and what is said of a day's painted time.

import { isRecord } from '../base/json.ts'
import { isSkipped } from '../page-plan/hidden-days.ts'
import { extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import type { Category, DayKey, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import { currentLanguage, translate } from '../texts/translate.ts'
import { standardClock, type TimetableClock } from './clock.ts'
import { type MarkerCatalog, markerTotalsText } from './marker-catalog.ts'
import { countSleepMinutes, markerMinutes } from './markers.ts'
import { durationText } from './slots.ts'

export const sleepNightText = textTable({
  choice: ['잠은 전날 밤부터 오늘 아침까지 세기', 'Count sleep from last night to this morning'],
  help: [
    '이 플래너에만 적용돼요. 켜면 어젯밤부터 오늘 아침까지 잔 시간을 오늘 잠으로 합산해요. TIMETABLE ▾ 메뉴에서도 바꿀 수 있어요.',
    'Applies to this planner only. When on, sleep from last night to this morning counts as today’s sleep. You can also change it from the TIMETABLE ▾ menu.',
  ],
})

export const headlineText = textTable({
  title: ['TOTAL TIME 자리에 보이기', 'Show in the TOTAL TIME box'],
  time: ['TOTAL TIME (시간)', 'TOTAL TIME (hours)'],
  tasks: ['할 일 개수', 'Tasks done'],
  note: [
    '이 플래너에만 적용돼요. 할 일 개수를 고르면 일간 장의 TOTAL TIME 자리에 그 날 끝낸(○) 할 일 / 그 날의 할 일을 보여요. 취소선을 그은 할 일과 다음 날로 넘긴(→) 할 일은 세지 않아요.',
    'Applies to this planner only. With Tasks done, the daily page shows the tasks you finished (○) out of the day’s tasks where TOTAL TIME was. Struck-out tasks and tasks carried to the next day (→) are not counted.',
  ],
})

/**
 * The namespace with one record for each choice. The chosen value lies under v, and other fields
 * of a record are left alone.
 */
const PREFS = 'prefs'

/** Sets the value of a choice and keeps what else its record holds; without a value and other fields the record goes. */
function writeChoice(data: PlannerDraft, id: string, value: unknown): void {
  // Taking v out first lets an undefined value delete the field instead of storing it as
  // undefined.
  const { v: _, ...others } = extRecord(data, PREFS, id) ?? {}
  const record = value === undefined ? others : { ...others, v: value }
  // Going back to the default leaves no empty record behind, unless other fields still need it.
  if (Object.keys(record).length) extSet(data, PREFS, id, record)
  else extRemove(data, PREFS, id)
}

const choiceOf = (data: HasExt, id: string): unknown => {
  const record = extRecord(data, PREFS, id)
  return isRecord(record) ? record.v : undefined
}

/**
 * Only the number 1 means on. A missing record or another stored value, even true, reads as off.
 */
export const sleepNightOn = (data: HasExt): boolean => choiceOf(data, 'sleepNight') === 1
export const writeSleepNight = (data: PlannerDraft, on: boolean): void =>
  writeChoice(data, 'sleepNight', on ? 1 : undefined)

/** What the box under TOTAL TIME shows. */
export type StatsHeadline = 'time' | 'tasks'

/**
 * Anything but 'tasks' falls back to the time, so an unknown stored value still gives a valid
 * headline. The setter relies on this and stores nothing for 'time'.
 */
export const statsHeadlineOf = (data: HasExt): StatsHeadline =>
  choiceOf(data, 'statsHeadline') === 'tasks' ? 'tasks' : 'time'
export const setStatsHeadlineIn = (data: PlannerDraft, value: StatsHeadline): void =>
  writeChoice(data, 'statsHeadline', value === 'tasks' ? 'tasks' : undefined)

/** Tasks that are struck, moved to another day or blank do not count. */
export function todayTaskCount(tasks: readonly Task[]): { done: number; total: number } {
  // The total is taken from the same filtered list as the finished tasks, so done can't exceed it.
  const counted = tasks.filter(({ cx, mark, text }) => cx !== true && mark !== 4 && text.trim() !== '')
  return { done: counted.filter((task) => task.mark === 1).length, total: counted.length }
}

/** Ten minutes for every cell of a pen that counts. */
export function countedMinutes(slots: readonly number[], pens: readonly Category[]): number {
  // Cells hold pen ids. An id that has no pen in the list adds nothing, just like a pen that
  // doesn't count: cells 1, 1, 2 with only pen 1 counting give 20.
  const counting = new Set(pens.filter((pen) => pen.counts).map((pen) => pen.id))
  return slots.reduce((minutes, pen) => (counting.has(pen) ? minutes + 10 : minutes), 0)
}

/** The line of marker times under TOTAL TIME; empty when none counts. */
export function dayMarkerTotals(data: PlannerData, day: DayKey, startHour: number, catalog: MarkerCatalog): string {
  // A day without a record has no notes. The own-property check comes first, so the lookup after
  // it can't miss.
  const notesOf = (key: DayKey) => (Object.hasOwn(data.days, key) ? data.days[key]!.notes : [])
  // A map of its own, because the sleep entry may be replaced below.
  const minutes = new Map(markerMinutes(notesOf(day)))
  if (sleepNightOn(data)) {
    const skipped = (key: DayKey) => isSkipped(data, key)
    // Replaces the day's own sleep minutes rather than adding to them. The count may look at other
    // days, so it gets the lookup of notes and the test for skipped days instead of one day's
    // notes.
    minutes.set('sleep', countSleepMinutes(day, startHour, notesOf, skipped))
  }
  return markerTotalsText(catalog, minutes, currentLanguage())
}

/** Such as "9:00–10:30 Study". */
export function paintedTimes(
  slots: readonly number[],
  pens: readonly Category[],
  clock: TimetableClock = standardClock,
): string[] {
  const names = new Map(pens.map((pen) => [pen.id, pen.name]))
  // Runs are sought in page order, so a painted time that crosses the page's start is listed in
  // two parts. On a page from midnight, 23:00 to 1:00 becomes 23:00–0:00 and 0:00–1:00.
  const shown = clock.toDisplay(slots)
  const pieces: string[] = []
  for (let first = 0; first < shown.length;) {
    const pen = shown[first]!
    let end = first + 1
    // Past the last cell the lookup gives undefined, which differs from a pen id and ends the run.
    while (shown[end] === pen) end++
    // The end is the boundary after the last cell: on the standard clock, cells 18 to 26 give
    // 9:00–10:30. Runs without a known pen are passed over, but still move the loop on.
    if (names.has(pen)) pieces.push(`${clock.displayClock(first)}–${clock.displayClock(end)} ${names.get(pen)}`)
    first = end
  }
  return pieces
}

/** The painted day for a screen reader. */
export function timetableSummaryText(
  slots: readonly number[],
  pens: readonly Category[],
  clock: TimetableClock = standardClock,
): string {
  // The list names the times of all known pens, while the sum takes only those that count, so the
  // two need not add up.
  const pieces = paintedTimes(slots, pens, clock)
  if (!pieces.length) return translate('타임테이블, 아직 칠한 시간이 없어요')
  return translate('타임테이블, TOTAL TIME {sum}: {join}', {
    sum: durationText(countedMinutes(slots, pens)),
    join: pieces.join(', '),
  })
}
