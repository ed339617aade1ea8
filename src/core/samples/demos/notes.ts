// The demo notebook: six blocks of seven days, in which every kind of inserted page is tried.
import { isoWeekdayOfKey } from '../../calendar/day-key.ts'
import { setCoverDesignIn } from '../../cover/design.ts'
import type { DayKey } from '../../records/types.ts'
import { SAMPLE_PEN_KEYS } from '../sample-text.ts'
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
  setDemoMemos,
  setDemoWeeks,
} from './days.ts'
import { type Demo, demoTime } from './demo.ts'
import { writeDemoDiaryEntry } from './diary-entry.ts'
import { DATE_HINT, HOURS_HINT } from './hints.ts'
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
  CHECKLIST_DAYS,
  DIARY_DAYS,
  FIRST_DAY,
  FIRST_DAY_CHEER,
  FIRST_WEEK_PAGES,
  FRIDAY_PAGES,
  LAST_DAY,
  LAST_PAGES,
  LINKS_OF_BLOCK,
  type NotesDay,
  NOTES_MONTH_PAGES,
  NOTES_MONTHS,
  NOTES_WEEKS,
  NOTES_WORDS as words,
  type NotesPage,
  TIMETABLE_DAYS,
} from './notes-words.ts'
import {
  addDemoBookmark,
  addDemoInsertAfterDay,
  addDemoRule,
  addDemoStartNote,
  anchorOf,
  MONTH_PLANS,
  monthPlanCells,
  promisedPages,
  promisedWeekPlans,
  WEEK_PLANS,
  writeDemoPlanPage,
} from './pages.ts'

/**
 * Weekdays count as in ISO, from Monday as 1 to Sunday as 7.
 */
const [TUESDAY, WEDNESDAY, FRIDAY] = [2, 3, 5]
/**
 * Monday, Thursday and Saturday. Five blocks after the first give 15 such days for the 14 scripts
 * of TIMETABLE_DAYS; the last day of the notebook, when it is one of them, has its own.
 */
const TIMETABLE_WEEKDAYS = [1, 4, 6]
/**
 * Counted in days: 28 = 4 * 7 is where block 4 begins, and 43 lies beyond the 42 days of the
 * notebook, so the D-day is still ahead on its last page.
 */
const [BOOK_CLUB_IN_SIGHT, BOOK_CLUB] = [28, 43]

const hasDailyPage = (day: DayKey) => ![TUESDAY, WEDNESDAY].includes(isoWeekdayOfKey(day))
/**
 * Blocks count from the first day, whatever its weekday: block 1 is days 7 to 13. Seven days in a
 * row hold each weekday once, which is why a search for the Friday of a block cannot come back
 * empty.
 */
const blockOf = ({ days }: Demo, block: number) => days.slice(7 * block, 7 * block + 7)

export function buildDemoNotes(demo: Demo): void {
  const { data, last } = demo
  // The rules come first, because writePlans later asks which plan pages they promise; without
  // them it would find none to fill.
  addDemoRule(demo, MONTH_PLANS)
  addDemoRule(demo, WEEK_PLANS)
  addDemoRule(demo, { k: 'tasks', every: 'day', at: 'base' }, TUESDAY)
  addDemoRule(demo, { k: 'diary', every: 'day', at: 'base' }, WEDNESDAY)
  // Five of the seven days have a daily page. The earliest is the opening day, which is not the
  // first day if the notebook begins on a Tuesday or Wednesday. The other four take the four
  // FIRST_WEEK_PAGES, one each; a fifth page would find no day.
  const [opening, ...spare] = blockOf(demo, 0).filter(hasDailyPage) as [DayKey, ...DayKey[]]
  writeDays(demo, opening)
  addDemoLayers(demo, onDay(opening), FIRST_DAY_CHEER, demoTime(opening, 20))

  for (const [index, page] of FIRST_WEEK_PAGES.entries()) addPage(demo, spare[index]!, page)
  for (const [block, page] of FRIDAY_PAGES)
    addPage(
      demo,
      blockOf(demo, block).find((day) => isoWeekdayOfKey(day) === FRIDAY)!,
      page,
    )
  for (const page of LAST_PAGES) addPage(demo, last, page)
  writePlans(demo)
  addDemoMonths(demo, NOTES_MONTHS, demoTime(last, 20))

  setCoverDesignIn(data, { art: 'pattern', pt: 'base/dot' })
  setCoverDesignIn(data, { font: 'cute', sub: demo.say(words.subtitle) })
  addDemoLayers(
    demo,
    ON_COVER,
    [sticker('star', 300, 1500, -12), sticker('rozero', 1000, 1600, 6)],
    demoTime(last, 20, 30),
  )

  addDemoHintPad(demo, onInsert(addDemoStartNote(demo, words.start)), 'lavender', 800, 1240, words.bookmarkHint)
  addDemoHintPad(demo, onDay(opening), 'butter', 400, 1120, HOURS_HINT)
  addDemoHintPad(demo, onDay(opening), 'sky', 60, 700, DATE_HINT)
}

function writeDays(demo: Demo, opening: DayKey): void {
  const water = addDemoRepeat(demo, words.water, SAMPLE_PEN_KEYS.me, EVERY_DAY, demo.first)
  const bookClub = addDemoDDay(demo, words.bookClub, demo.day(BOOK_CLUB))
  // A copy, because shift takes scripts off it. Emptying TIMETABLE_DAYS itself would leave the
  // next build without any.
  const unused = [...TIMETABLE_DAYS]
  const scriptOf = (day: DayKey, block: number): NotesDay | undefined => {
    const weekday = isoWeekdayOfKey(day)
    // Tuesday is asked first, so it keeps its checklist in the first block and even as the last
    // day.
    if (weekday === TUESDAY) return CHECKLIST_DAYS[block]
    if (block === 0) return day === opening ? FIRST_DAY : undefined
    // Must come before the timetable, or the last day would use up one of its scripts.
    if (day === demo.last) return LAST_DAY
    // When the scripts run out, shift gives undefined and the day stays unwritten.
    return TIMETABLE_WEEKDAYS.includes(weekday) ? unused.shift() : undefined
  }
  for (const [index, day] of demo.days.entries()) {
    const block = Math.floor(index / 7)
    if (isoWeekdayOfKey(day) === WEDNESDAY) {
      writeDemoDiaryEntry(demo, day, DIARY_DAYS[block]!, demoTime(day, 21, 10))
      continue
    }
    const script = scriptOf(day, block)
    if (!script) continue
    writeDay(demo, day, script)
    // The water is half drunk on the opening day, still open on the last, and done on the days
    // between.
    water(day, script === FIRST_DAY ? 'partial' : script === LAST_DAY ? 'open' : 'done')
    if (index >= BOOK_CLUB_IN_SIGHT) copyDemoDDay(demo, bookClub, day)
  }
  // Runs after the loop, since it looks for the first daily page of the block that has a record by
  // now.
  for (const [block, links] of LINKS_OF_BLOCK)
    setDemoLinks(
      demo,
      blockOf(demo, block).find((day) => hasDailyPage(day) && day in demo.data.days)!,
      links,
    )
}

function writeDay(demo: Demo, day: DayKey, { tasks, paint = [], comment, meal, note, memos }: NotesDay): void {
  addDemoTasks(demo, day, SAMPLE_PEN_KEYS, tasks)
  const record = demoDay(demo, day)
  for (const [from, until, pen] of paint) paintDemoSlots(record, from, until, SAMPLE_PEN_KEYS[pen])
  if (comment) record.comment = demo.say(comment)
  if (meal) addDemoMeal(demo, day, meal)
  if (note) addDemoTimeNote(demo, day, ...note)
  if (memos) setDemoMemos(demo, day, memos)
}

function addPage(
  demo: Demo,
  day: DayKey,
  { choice, fields, boxes, doodles = [], layers = [], bookmark }: NotesPage,
): void {
  const time = demoTime(demo.last, 20)
  const page = addDemoInsertAfterDay(demo, day, choice, fields, time)
  if (boxes) addDemoTextBoxes(demo, page, boxes.list, boxes.widest, time)
  for (const [x, y] of doodles) addDemoDoodle(demo, page, x, y, time)
  // Layers are numbered on from the boxes: three boxes make the first layer 4, none make it 1.
  addDemoLayers(demo, onInsert(page), layers, time, (boxes?.list.length ?? 0) + 1)
  if (bookmark) addDemoBookmark(demo, `i:${page}`, bookmark, demoTime(demo.last, 20, 30))
}

function writePlans(demo: Demo): void {
  const { days, last } = demo
  const time = demoTime(last, 20)
  const weeks = demoWeeks(days, NOTES_WEEKS)
  setDemoWeeks(demo, weeks)
  // Each Monday with its goal, for the month plans: a Monday on the 6th fills the cell c6 of its
  // month.
  const goals = [...weeks].map(([monday, { goal }]) => [monday, goal] as const)
  for (const page of promisedPages(demo, days, 'mplan')) {
    // The anchor of a month is the front part of its day keys, so only the month of the last day
    // counts as present.
    const month = NOTES_MONTH_PAGES[last.startsWith(anchorOf(page)) ? 'present' : 'earlier']
    writeDemoPlanPage(demo, page, { ...month, ...monthPlanCells(anchorOf(page), goals) }, time)
  }
  // The cells d2 and d3 name what Tuesday and Wednesday hold, in step with the two rules by
  // weekday. Each week promised here needs its entry in weeks.
  for (const page of promisedWeekPlans(demo))
    writeDemoPlanPage(demo, page, { d2: words.checklist, d3: words.diary, text: weeks.get(anchorOf(page))!.plan }, time)
}
