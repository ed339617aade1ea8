// What is written on the day of a scene beside the sample planner's own tasks.
import type { DayKey } from '../../core/records/types.ts'
import { standardClock } from '../../core/timetable/clock.ts'
import { slotOfClockText } from '../../core/timetable/slots.ts'
import { translate } from '../../core/texts/translate.ts'
import { startStroke } from '../../core/timetable/strokes.ts'
import type { PlannerStore } from '../../store/planner-store.ts'

/**
 * Each entry of the record below writes one sort of content on a given day, through the planner
 * store's own actions. The constants hold what the entries write: spans for markers and texts for
 * links. An entry changes the store it is handed and returns nothing.
 */
const markers: readonly [marker: string, from: string, to: string][] = [
  ['exercise', '6:20', '7:10'],
  ['move', '18:30', '19:10'],
  ['sleep', '23:40', '5:50'],
]

/**
 * A function and not a constant, so the texts are translated in the language that is set when the
 * scene is written, not when the module loads.
 */
const links = (): readonly [text: string, title?: string][] => [
  ['oven.example/sourdough', translate('천천히 굽는 사워도우')],
  ['https://paper.example/guide', 'A quiet guide to keeping a paper planner'],
  [translate('세탁소 들르기 (7시 전)')],
]

export const writtenDays: Readonly<Record<string, (planner: PlannerStore, day: DayKey) => void>> = {
  markers(planner, day) {
    for (const [marker, from, to] of markers) {
      // The stroke begins at the first time; its end is then set by hand and marked as moved, as
      // if it had been drawn there. The sleep marker runs past midnight, from 23:40 to 5:50.
      const stroke = startStroke({ word: 'meal', pen: 0, marker }, standardClock, [], slotOfClockText(from))
      planner.placeMarker(day, { ...stroke, current: slotOfClockText(to), moved: true })
    }
  },
  links(planner, day) {
    const book = planner.getState().dataOf ?? ''
    // The place in the list is also the slot on the page. Only a link with a title gets a preview.
    for (const [slot, [text, t]] of links().entries()) {
      planner.setDayLink(book, day, 'daily', slot, text)
      if (t) planner.noteLinkPreview(book, day, text, { t })
    }
    const month = day.slice(0, 7)
    for (const [at, text] of [translate('스트레칭'), translate('물 마시기'), translate('책 읽기')].entries())
      planner.runMonthPlanOp(month, { k: 'habitName', i: at + 1, text })
    // The day of the month is cut from the key: 2026-04-01 gives "01" and so 1. It ticks the first
    // of the habits named above.
    planner.runMonthPlanOp(month, { k: 'habitDay', i: 1, d: Number(day.slice(8)), on: true })
  },
  // The notes go first, then the page is swapped. Times are matched to tasks by order, and the
  // day's comment is copied to the memo at the end.
  times(planner, day) {
    for (const note of planner.getState().day(day).notes) planner.removeNote(day, note.id)
    planner.swapPage(day, 'tlog')
    const { tasks } = planner.getState().day(day)
    const times = ['9-10:30', '13:30-15', '10-10:40', '', '12:30-1', '8:30-10:30pm']
    for (const [index, time] of times.entries()) planner.setTaskTime(day, tasks[index]?.id ?? '', time)
    planner.setTlogMemo(day, planner.getState().day(day).comment)
  },
}
