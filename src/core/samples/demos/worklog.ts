// The demo work log: thirty workdays on the checklist page, from a kick-off to a release.
import { isoWeekdayOfKey, mondayOfKey } from '../../calendar/day-key.ts'
import { setCoverDesignIn } from '../../cover/design.ts'
import type { DayKey, Task } from '../../records/types.ts'
import { nextOccurrence } from '../../repeats/rules.ts'
import { SAMPLE_PEN_KEYS } from '../sample-text.ts'
import {
  addDemoDDay,
  addDemoRepeat,
  addDemoTasks,
  copyDemoDDay,
  demoDay,
  demoWeeks,
  setDemoLinks,
  setDemoMemos,
  setDemoWeeks,
  WORKDAYS,
} from './days.ts'
import { type Demo, demoTime } from './demo.ts'
import { DATE_HINT } from './hints.ts'
import {
  addDemoDoodle,
  addDemoHintPad,
  addDemoLayers,
  addDemoTextBoxes,
  ON_COVER,
  onDay,
  onInsert,
  sticker,
} from './layers.ts'
import { addDemoMonths } from './months.ts'
import {
  addDemoBookmark,
  addDemoInsertAfterDay,
  addDemoRule,
  addDemoStartNote,
  anchorOf,
  applyDemoPreset,
  MONTH_PLANS,
  monthPlanCells,
  promisedPages,
  WEEK_PLANS,
  weekPlanCells,
  writeDemoPlanPage,
} from './pages.ts'
import {
  FLOW_SKETCH,
  MEETING_NOTES,
  MILESTONES,
  WORK_DAYS,
  WORK_MONTH_PAGES,
  WORK_MONTHS,
  WORK_WEEKS,
  WORK_WORDS as words,
} from './worklog-words.ts'

/**
 * Fills a demo planner with a finished project. The demo's days are first cut down to its
 * workdays, and everything after that is placed by its index in this list, not by date: the
 * scripts, the meeting notes, the milestones and the two thresholds here. The preset and the page
 * rules are set first, then the days are written, then the plan pages, and last the notes,
 * bookmarks, cover and hints. Moving the demo to another end date therefore keeps the story in
 * step.
 */
const [BUILD_START, RELEASE_IN_SIGHT] = [10, 20]

export function buildDemoWorklog(demo: Demo): void {
  applyDemoPreset(demo, 'tasksOnly', false)
  addDemoRule(demo, WEEK_PLANS)
  addDemoRule(demo, MONTH_PLANS)
  // Assumes demo.days runs in date order, since the first and last entries become the kick-off and
  // the release. WORK_DAYS needs an entry for each day kept here, or writeWorkdays throws while
  // destructuring it.
  const workdays = demo.days.filter((day) => WORKDAYS.includes(isoWeekdayOfKey(day)))
  writeWorkdays(demo, workdays)
  writePlans(demo, workdays)

  const morning = demoTime(demo.last, 10)
  // Only the first id is kept, for the kick-off bookmark, so the kick-off has to stay first in
  // MEETING_NOTES.
  const [kickOff] = MEETING_NOTES.map(([index, note]) =>
    addDemoInsertAfterDay(demo, workdays[index]!, 'note', note, morning),
  )
  const sketch = addDemoInsertAfterDay(demo, workdays.at(-1)!, 'note/grid', { title: words.sketch }, morning)
  addDemoTextBoxes(demo, sketch, FLOW_SKETCH, 300, morning)
  addDemoDoodle(demo, sketch, 300, 1200, morning)

  const evening = demoTime(demo.last, 18)
  addDemoBookmark(demo, `i:${kickOff}`, words.kickOffMark, evening)
  // A "w:" bookmark is keyed by the Monday of its week, whatever weekday the workday at index 10
  // is; "d:" takes the day itself and "i:" an insert's id.
  addDemoBookmark(demo, `w:${mondayOfKey(workdays[BUILD_START]!)}`, words.buildMark, evening)
  addDemoBookmark(demo, `d:${workdays.at(-1)}`, words.releaseMark, evening)
  setCoverDesignIn(demo.data, { art: 'pattern', pt: 'base/grid' })
  setCoverDesignIn(demo.data, { sub: demo.say(words.subtitle), tag: 'year' })
  addDemoLayers(demo, ON_COVER, [sticker('due', 980, 1560, -8)], evening)
  addDemoMonths(demo, WORK_MONTHS, evening)

  const firstPage = onDay(workdays[0]!)
  addDemoHintPad(demo, onInsert(addDemoStartNote(demo, words.start)), 'sky', 800, 1240, words.markHint)
  addDemoHintPad(demo, firstPage, 'butter', 820, 1240, words.linkHint)
  addDemoHintPad(demo, firstPage, 'mint', 820, 780, words.statisticsHint)
  addDemoHintPad(demo, firstPage, 'sky', 100, 1240, DATE_HINT)
}

function writeWorkdays(demo: Demo, workdays: readonly DayKey[]): void {
  const [first, last] = [workdays[0]!, workdays.at(-1)!]
  const standUp = addDemoRepeat(demo, words.standUp, SAMPLE_PEN_KEYS.meet, WORKDAYS, first)
  const release = addDemoDDay(demo, words.release, last)
  const monthly = { freq: 'monthly', on: [25], start: first } as const
  const payDay = addDemoDDay(demo, words.payDay, nextOccurrence(monthly, demo.last) ?? demo.last, monthly)
  let moved: Task[] = []
  for (const [index, day] of workdays.entries()) {
    const { tasks, comment, memos, links } = WORK_DAYS[index]!
    standUp(day, day === last ? 'open' : 'done')
    // What a day moves on is handed to the next workday, so a task moved on a Friday turns up
    // after the weekend. The first day receives an empty list.
    moved = addDemoTasks(demo, day, SAMPLE_PEN_KEYS, tasks, moved)
    if (comment) demoDay(demo, day).comment = demo.say(comment)
    if (memos) setDemoMemos(demo, day, memos)
    // With thirty workdays the release is copied to indexes 20 to 29 and the pay day to 10 to 29.
    // From 20 on the release is added first.
    if (index >= RELEASE_IN_SIGHT) copyDemoDDay(demo, release, day)
    if (index >= BUILD_START) copyDemoDDay(demo, payDay, day)
    if (links) setDemoLinks(demo, day, links)
  }
}

function writePlans(demo: Demo, workdays: readonly DayKey[]): void {
  const time = demoTime(demo.last, 10)
  const weeks = demoWeeks(workdays, WORK_WEEKS)
  setDemoWeeks(demo, weeks)
  for (const page of promisedPages(demo, workdays, 'wplan')) {
    const { plan, cells } = weeks.get(anchorOf(page))!
    // For a day that is no workday indexOf gives -1, WORK_DAYS[-1] is undefined, and the cell gets
    // no tasks instead of an error.
    const days = weekPlanCells(anchorOf(page), cells, (day) => WORK_DAYS[workdays.indexOf(day)]?.tasks)
    writeDemoPlanPage(demo, page, { ...days, text: plan }, time)
  }
  const milestones = MILESTONES.map(([index, name]) => [workdays[index]!, name] as const)
  for (const page of promisedPages(demo, workdays, 'mplan')) {
    // Built on a weekend that begins a month, the release lies in the month before.
    const month = WORK_MONTH_PAGES[workdays.at(-1)!.startsWith(anchorOf(page)) ? 'present' : 'earlier']
    writeDemoPlanPage(demo, page, { ...month, ...monthPlanCells(anchorOf(page), milestones) }, time)
  }
}
