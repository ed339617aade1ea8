// The demo study planner: four weeks before the finals, with a pen for each subject.
import { isoWeekdayOfKey } from '../../calendar/day-key.ts'
import { setCoverDesignIn } from '../../cover/design.ts'
import { swapDayPage } from '../../edits/swap.ts'
import { CORNELL_BODY } from '../../inserts/regions.ts'
import { EMPTY_SLOT } from '../../records/day.ts'
import type { DayKey, Task } from '../../records/types.ts'
import { repaintTaskCells, setTaskTimeIn } from '../../time-log/paint.ts'
import { setTimeLogMemo } from '../../time-log/time-log.ts'
import {
  addDemoDDay,
  addDemoMeal,
  addDemoRepeat,
  addDemoTasks,
  addDemoTimeNote,
  copyDemoDDay,
  demoDay,
  demoWeeks,
  EVERY_DAY,
  paintDemoSlots,
  setDemoLinks,
  setDemoWeeks,
  WORKDAYS,
} from './days.ts'
import { type Demo, demoTime } from './demo.ts'
import { DATE_HINT, HOURS_HINT } from './hints.ts'
import {
  addDemoDoodle,
  addDemoHighlight,
  addDemoHintPad,
  addDemoLayers,
  addDemoTextBoxes,
  ON_COVER,
  onDay,
  onInsert,
  pad,
  sticker,
} from './layers.ts'
import { addDemoMonths } from './months.ts'
import {
  addDemoBookmark,
  addDemoInsertAfterDay,
  addDemoRule,
  addDemoStartNote,
  anchorOf,
  promisedWeekPlans,
  WEEK_PLANS,
  weekPlanCells,
  writeDemoPlanPage,
} from './pages.ts'
import {
  FORMULAS,
  LOGGED_TASKS,
  STUDY_DAYS,
  STUDY_MONTHS,
  STUDY_PAGES,
  STUDY_WEEKS,
  STUDY_WORDS as words,
  type Subject,
  SUBJECT_NAMES,
  SUBJECTS,
} from './study-words.ts'

/**
 * Day numbers for demo.day. FIRST_WORD_TEST is also compared with the loop index in writeDays,
 * where the first day is 0, so both must count from the same day.
 */
const [FIRST_WORD_TEST, TIME_LOG_DAY, SECOND_WORD_TEST, FINALS] = [12, 26, 30, 37]

export function buildDemoStudy(demo: Demo): void {
  const { data, day, first, last } = demo
  // Each category id needs an entry in SUBJECT_NAMES, for the "!" checks nothing at run time. The
  // rest pen alone gets counts: false.
  for (const pen of data.prefs.categories)
    Object.assign(pen, { name: demo.say(SUBJECT_NAMES[pen.id]!), counts: pen.id !== SUBJECTS.rest })
  addDemoRule(demo, WEEK_PLANS)
  writeDays(demo)
  // Has to follow writeDays: it takes the first task already on that day and wipes the hours
  // painted there.
  writeTimeLog(demo, day(TIME_LOG_DAY))
  addDemoLayers(demo, onDay(first), [pad('lined', 840, 1500, words.chapters, 's')], demoTime(first, 21), 2)
  writePages(demo)
  addDemoMonths(demo, STUDY_MONTHS, demoTime(last, 21))

  setCoverDesignIn(data, { art: 'pattern', pt: 'base/grid' })
  setCoverDesignIn(data, { sub: demo.say(words.subtitle), tag: 'year' })
  addDemoLayers(demo, ON_COVER, [sticker('exam', 1000, 1500, -8), sticker('rozero', 300, 1580, 6)], demoTime(last, 22))

  // The start note is made first, as the inner argument, and what it returns tells onInsert where
  // the pad goes.
  addDemoHintPad(demo, onInsert(addDemoStartNote(demo, words.start)), 'mint', 800, 1240, words.openDayHint)
  addDemoHintPad(demo, onDay(first), 'butter', 400, 1100, HOURS_HINT)
  addDemoHintPad(demo, onDay(first), 'sky', 60, 700, DATE_HINT)
  addDemoHintPad(demo, onDay(day(1)), 'lavender', 60, 700, words.pensHint)
}

/**
 * Fills the days in calendar order, because what addDemoTasks returns for one day is passed in
 * with the next. STUDY_DAYS is read by position and needs an entry for each of demo.days, or the
 * destructuring throws.
 */
function writeDays(demo: Demo): void {
  const finals = addDemoDDay(demo, words.finals, demo.day(FINALS))
  const firstTest = addDemoDDay(demo, words.wordTest, demo.day(FIRST_WORD_TEST))
  const secondTest = addDemoDDay(demo, words.wordTest, demo.day(SECOND_WORD_TEST))
  const atBedtime = addDemoRepeat(demo, words.atBedtime, SUBJECTS.review, EVERY_DAY, demo.first)
  let moved: Task[] = []
  for (const [index, day] of demo.days.entries()) {
    const { tasks, comment, links, sticker: reward } = STUDY_DAYS[index]!
    moved = addDemoTasks(demo, day, SUBJECTS, tasks, moved)
    // The last day is tested first, so it stays open whatever its index. Of the others, 4, 10, 16
    // and so on are missed: 10 % 6 is 4.
    atBedtime(day, day === demo.last ? 'open' : index % 6 === 4 ? 'missed' : 'done')
    const subjects = tasks.map(([, , subject]) => subject)
    // Indexes 0, 3, 6 and so on stay up late, which shows only on a workday before the last day.
    paintHours(demo, day, subjects, index % 3 === 0)
    if (comment) demoDay(demo, day).comment = demo.say(comment)
    copyDemoDDay(demo, finals, day)
    // The first test is shown on indexes 5 to 12, its own day included. From 13 to 19 only the
    // finals remain, and from 20 on the second test joins them.
    if (index >= 5 && index <= FIRST_WORD_TEST) copyDemoDDay(demo, firstTest, day)
    if (index >= 20) copyDemoDDay(demo, secondTest, day)
    if (links) setDemoLinks(demo, day, links)
    if (reward) addDemoLayers(demo, onDay(day), [reward], demoTime(day, 22))
  }
}

/** A school day is studied in the evening, a free one from the morning on. The last evening is not over yet. */
function paintHours(demo: Demo, day: DayKey, subjects: readonly Subject[], staysUp: boolean): void {
  // Hours are decimal: 20.5 is half past eight in the evening.
  const paint = (from: number, until: number, subject: Subject) =>
    paintDemoSlots(demoDay(demo, day), from, until, SUBJECTS[subject])
  // Rest is no study subject, and review fills a gap: ['rest', 'science'] gives science, then
  // review. A third subject is not painted.
  const [one = 'review', other = 'review'] = subjects.filter((subject) => subject !== 'rest')
  if (WORKDAYS.includes(isoWeekdayOfKey(day))) {
    paint(8, 8.5, 'english')
    addDemoMeal(demo, day, 18)
    paint(19, 20.5, one)
    paint(20.5, 21, 'rest')
    // Leaves the hours from 21 on empty, so neither the second subject nor staysUp counts here.
    if (day === demo.last) return
    paint(21, 22.5, other)
    if (staysUp) paint(22.5, 23, 'review')
  } else {
    addDemoTimeNote(demo, day, 10, words.studyRoom)
    paint(10, 12, one)
    paint(12, 13, 'rest')
    paint(13, 15, other)
    paint(15, 16, 'review')
    // Looks at the unfiltered list, since rest was dropped from the two subjects above. The hour
    // from 16 to 17 stays empty either way.
    if (subjects.includes('rest')) paint(17, 19, 'rest')
  }
}

/** Minutes from midnight: of the day's maths, then of the tasks that only this day has. */
// oxfmt-ignore
const LOGGED_TIMES = [{ s: 1140, e: 1230 }, { s: 1240, e: 1290 }, { s: 1290, e: 1330 }, { s: 1330, e: 1350 }]

/**
 * Turns a day that writeDays has filled into a time log: the hours painted by subject give way to
 * cells painted from the times set on single tasks.
 */
function writeTimeLog(demo: Demo, day: DayKey): void {
  const { data } = demo
  swapDayPage(data, demo.book.id, day, 'tlog', demoTime(day, 22, 40))
  addDemoTasks(demo, day, SUBJECTS, LOGGED_TASKS)
  const record = demoDay(demo, day)
  record.notes = []
  // Must come before the repainting below, or it would wipe the logged cells too.
  record.slots.fill(EMPTY_SLOT)
  // Relies on the logged tasks standing last in the record. LOGGED_TIMES has four ranges, one for
  // the first task, so LOGGED_TASKS may hold three at most.
  const logged = [record.tasks[0]!, ...record.tasks.slice(-LOGGED_TASKS.length)]
  // The first task gets 1140 to 1230, which is 19:00 to 20:30, and the next starts at 1240, ten
  // minutes later.
  for (const [index, { id }] of logged.entries()) setTaskTimeIn(data, day, id, LOGGED_TIMES[index]!, null)
  for (const { id } of logged) repaintTaskCells(data, day, id)
  paintDemoSlots(demoDay(demo, day), 18.5, 19, SUBJECTS.rest)
  setTimeLogMemo(data, day, demo.say(words.logMemo))
}

function writePages(demo: Demo): void {
  const { day, days, last } = demo
  const time = demoTime(last, 21)
  const weeks = demoWeeks(days, STUDY_WEEKS)
  setDemoWeeks(demo, weeks)
  for (const page of promisedWeekPlans(demo)) {
    const { plan, cells } = weeks.get(anchorOf(page))!
    // A cell outside the demo gives indexOf -1, so the lookup yields undefined instead of tasks.
    const planned = weekPlanCells(anchorOf(page), cells, (cell) => STUDY_DAYS[days.indexOf(cell)]?.tasks)
    writeDemoPlanPage(demo, page, { ...planned, text: plan }, time)
  }

  const formulas = addDemoInsertAfterDay(demo, day(14), 'note/grid', STUDY_PAGES.formulas, time)
  addDemoTextBoxes(demo, formulas, FORMULAS, 520, time)
  addDemoDoodle(demo, formulas, 300, 1350, time)
  const mistakes = addDemoInsertAfterDay(demo, day(16), 'note', STUDY_PAGES.mistakes, time)
  addDemoInsertAfterDay(demo, day(21), 'quote', STUDY_PAGES.quote, time)
  const cornell = addDemoInsertAfterDay(demo, day(21), 'cornell', STUDY_PAGES.cornell, time)
  addDemoHighlight(demo, cornell, ['line', 0, 430, 900, SUBJECTS.science], time, 1, CORNELL_BODY.bodyTop)
  // The bookmark target is the id of the insert behind "i:", so the insert has to be added first.
  addDemoBookmark(demo, `i:${formulas}`, words.formulasMark, demoTime(last, 22))
  addDemoBookmark(demo, `i:${mistakes}`, words.mistakesMark, demoTime(last, 22))
}
