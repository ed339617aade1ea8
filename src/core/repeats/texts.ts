// What the editor, the questions and the list of repeating tasks say. A D-day words its rule differently: `rule-texts.ts`.
import { weekdayShortNamesMondayFirst } from '../calendar/date-texts.ts'
import { civilOfKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import type { DayKey, RepeatRule } from '../records/types.ts'
import { dayLabel, monthDayLabel } from '../texts/dates.ts'
import { applyFormatModifier } from '../texts/format.ts'
import { textTable } from '../texts/text-table.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'
import { LIST_SEP } from './rule-texts.ts'
import { isValidRepeatRule, parseMonthDay, tidyRepeatRule, WORKDAY_SHIFT } from './rules.ts'

/**
 * Each entry holds the Korean text, then the English. The button texts `allUpcoming`, `deleteAll`,
 * `strikeAll` and `stop` are also quoted inside `alsoRemoves` and `alsoChanges`, so a reworded
 * button changes those sentences with it.
 */
export const repeatText = textTable({
  editorTitle: ['반복', 'Repeat'],
  weekly: ['매주', 'Weekly'],
  monthly: ['매달', 'Monthly'],
  yearly: ['매년', 'Yearly'],
  everyWeek: ['매주', 'Every week'],
  everyWeeks: ['{n}주마다', 'Every {n} weeks'],
  everyWeeksShort: ['{n}주마다', '{n} weeks'],
  everyWeekShort: ['매주', '1 week'],
  intervalLabel: ['간격', 'Interval'],
  shiftWorkday: ['주말·공휴일이면 다음 평일로', 'Move to the next weekday if it falls on a weekend or holiday'],
  endLabel: ['끝', 'Ends'],
  endNever: ['계속', 'Never'],
  endOn: ['이 날까지', 'On date'],
  cancel: ['취소', 'Cancel'],
  create: ['만들기', 'Create'],
  save: ['저장', 'Save'],
  noPages: [
    '고른 날에는 할 일을 적을 장이 없어요. 그런 장이 생기면 그때부터 적혀요.',
    'The days you picked have no page for tasks. Once they do, the task is written there.',
  ],
  'missing.weekly': ['요일을 하나 이상 골라 주세요.', 'Pick at least one day of the week.'],
  'missing.monthly': ['날짜를 하나 이상 골라 주세요.', 'Pick at least one day of the month.'],
  'missing.yearly': ['날짜를 하나 이상 더해 주세요.', 'Add at least one date.'],
  notThisDay: [
    '이 날은 고른 날이 아니어서, 이 할 일은 보통 할 일로 남아요.',
    'This day isn’t one of the picked days, so this task stays a one-off.',
  ],
  unreadable: ['규칙을 읽을 수 없어요', 'Can’t read this rule'],
  editorNote: [
    '오늘과 열어 본 날에 저절로 적혀요. 지운 날은 다시 생기지 않아요.',
    'It’s written in on today and on days you open. Days you delete don’t come back.',
  ],

  askEdit: ['이 날만 바꿀까요, 앞으로 모두 바꿀까요?', 'Change just this day, or all upcoming days?'],
  thisDayOnly: ['이 날만', 'Just This Day'],
  allUpcoming: ['앞으로 모두', 'All Upcoming'],
  deleteTitle: ['반복 할 일이에요', 'This is a repeating task'],
  deleteDetail: [
    '이 날만 지우거나, 반복을 멈추고 앞으로의 회차도 모두 지울 수 있어요. 지난 날과 이미 고친 날은 그대로 남아요.',
    'Delete just this day, or stop repeating and delete all upcoming days too. Past days and days you changed stay as they are.',
  ],
  deleteThisDay: ['이 날만 지우기', 'Delete Just This Day'],
  deleteAll: ['앞으로 모두 지우기', 'Delete All Upcoming'],
  stopTitle: ['반복을 멈출까요?', 'Stop repeating?'],
  stopDetail: [
    '이 할 일은 남고, 앞으로 생길 회차만 지워요. 지난 날과 이미 고친 날은 그대로예요.',
    'This task stays. Only upcoming days are removed; past days and days you changed stay as they are.',
  ],
  stopListDetail: [
    '앞으로 생길 회차를 지워요. 지난 날과 이미 고친 날은 보통 할 일로 그대로 남아요.',
    'Upcoming days are removed. Past days and days you changed stay as regular tasks.',
  ],
  stop: ['반복 멈추기', 'Stop Repeating'],
  askStrike: ['이 날만 취소할까요, 앞으로 모두 취소할까요?', 'Cancel just this day, or all upcoming days?'],
  strikeDetail: [
    '앞으로 모두 취소하면 반복을 멈추고 오늘부터 생길 회차를 지워요. 지난 날과 이미 고친 날은 그대로예요.',
    'Canceling all upcoming days stops the repeat and removes the days from today on. Past days and days you changed stay as they are.',
  ],
  strikeDetailFrom: [
    '앞으로 모두 취소하면 반복을 멈추고 오늘({date})부터 생길 회차를 지워요. 지난 날과 이미 고친 날은 그대로예요.',
    'Canceling all upcoming days stops the repeat and removes the days from today ({date}) on. Past days and days you changed stay as they are.',
  ],
  strikeThisDay: ['이 날만 취소', 'Cancel Just This Day'],
  strikeAll: ['앞으로 모두 취소', 'Cancel All Upcoming'],
  close: ['닫기', 'Close'],
  alsoRemoves: [
    '‘{answer}’ 는 오늘부터라서 {days}도 함께 지워요.',
    '“{answer}” counts from today, so it removes {days}, too.',
  ],
  alsoChanges: [
    '‘{answer}’ 는 오늘부터라서 {days}도 함께 바꿔요.',
    '“{answer}” counts from today, so it changes {days}, too.',
  ],
  andMore: ['{days} 외 {n}일', '{days} and {n} more day{n|s}'],

  listTitle: ['반복', 'Repeats'],
  empty: ['아직 반복 할 일이 없어요', 'No repeating tasks yet'],
  emptyDetail: [
    '물 마시기, 주간 회의처럼 요일 · 날짜마다 하는 일을 반복으로 두면 그 날마다 저절로 적혀요.',
    'Set things like drinking water or a weekly meeting to repeat, and they’re written in on those days.',
  ],
  edit: ['고치기', 'Edit'],
  remove: ['지우기', 'Delete'],
  removeNamed: ['‘{name}’ 지우기', 'Delete “{name}”'],
  footnote: [
    '규칙을 고치면 오늘 이후의 아직 손대지 않은 회차가 함께 바뀌어요. 지난 날과 고쳐 쓴 날은 그대로예요.',
    'Editing a rule updates upcoming days you haven’t touched. Past days and days you changed stay as they are.',
  ],
  untitled: ['(글 없음)', '(No text)'],
})

/** The chips and lists on which the days of any repeat are chosen. */
export const dayChoiceText = textTable({
  monthDay: ['{d}일', '{d|ord}'],
  lastDay: ['말일', 'Last day'],
  lastDayHelp: ['{d}일이 없는 달에는 그 달의 말일이에요', 'In a month without day {d}, its last day'],
  month: ['월', 'Month'],
  day: ['일', 'Day'],
  monthName: ['{m}월', '{m|month}'],
  dayName: ['{d}일', '{d|ord}'],
  add: ['날짜 더하기', 'Add Date'],
  addHelp: ['2월 29일은 평년에 2월 28일이에요', 'Feb 29 is Feb 28 in a common year'],
  removeDate: ['{date} 빼기', 'Remove {date}'],
  weeksFromMonday: ['{n}주마다는 월요일부터 센 주로 세요', 'Every {n} weeks counts weeks from Monday'],
})

/**
 * Taking `.in` means each call names its language first. The keys `monthly` and `yearly` equal the
 * rule's `freq`, which `daysOfRule` passes straight in as the key.
 */
const piece = textTable({
  shortDay: ['{m}/{d}({wd})', '{wd} {m}/{d}'],
  dayWithYear: ['{y}/{m}/{d}({wd})', '{wd} {m}/{d}/{y}'],
  until: ['{m}월 {d}일까지', 'until {m|mon} {d}'],
  untilWithYear: ['{y}년 {m}월 {d}일까지', 'until {m|mon} {d}, {y}'],
  daily: ['매일', 'Every day'],
  weekly: ['매주 {days}', 'Every week on {days}'],
  everyWeeks: ['{n}주마다 {days}', 'Every {n} weeks on {days}'],
  monthly: ['매달 {days}', 'Monthly on the {days}'],
  yearly: ['매년 {days}', 'Yearly on {days}'],
  monthDays: ['{days}일', '{days}'],
  lastDay: ['말일', 'last day'],
  shift: ['주말·공휴일이면 평일로', 'next weekday if off'],
  next: ['다음: {days}', 'Next: {days}'],
  noUpcoming: ['다음 회차가 없어요', 'No upcoming days'],
}).in

/**
 * One set of values serves all four date patterns, and each pattern takes only the members it
 * names: `until` uses neither `y` nor `wd`. The day must be a readable key. ISO weekdays run from
 * 1 for Monday, hence the minus 1 into a list that starts on Monday: 2026-03-02 gives m 3, d 2 and
 * the first name.
 */
function dateValues(day: DayKey, language: Language) {
  const [y, m, d] = civilOfKey(day)!
  return { y, m, d, wd: weekdayShortNamesMondayFirst(language)[isoWeekdayOfKey(day) - 1]! }
}

/**
 * Relies on a day key beginning with its four-digit year.
 */
const sameYear = (day: DayKey, from: DayKey) => day.slice(0, 4) === from.slice(0, 4)

/** "3/5(금)", with the year when that is another one than of the day it is seen from. */
export function repeatDayLabel(day: DayKey, from: DayKey, language = currentLanguage()): string {
  return piece(language, sameYear(day, from) ? 'shortDay' : 'dayWithYear', dateValues(day, language))
}

/** A year is named where it begins. */
export function repeatPreview(days: readonly DayKey[], today: DayKey, language = currentLanguage()): string {
  if (!days.length) return piece(language, 'noUpcoming')
  // Each day is compared with the one before it, and the first with today. Seen from 2026-12-30,
  // the days 2026-12-31, 2027-01-01 and 2027-01-02 read "Thu 12/31 · Fri 1/1/2027 · Sat 1/2", so
  // the year shows once, at the change. The days have to come in ascending order for this to hold.
  const labels = days.map((day, at) => repeatDayLabel(day, days[at - 1] ?? today, language))
  return piece(language, 'next', { days: labels.join(LIST_SEP) })
}

const MOST_NAMED = 5

/** What an answer about the whole rule also does before the day on which it is given; null when that is nothing. */
export function repeatReachesBack(
  what: 'alsoRemoves' | 'alsoChanges',
  answer: 'allUpcoming' | 'deleteAll' | 'strikeAll' | 'stop',
  before: readonly DayKey[],
): string | null {
  // An empty list would otherwise give a sentence with no days in it.
  if (!before.length) return null
  // Takes the first ones in the order the caller gives; nothing is sorted here.
  const named = before
    .slice(0, MOST_NAMED)
    .map((day) => dayLabel(day))
    .join(', ')
  // Seven days name five and end in "and 2 more days". With exactly five, n is 0 and the list
  // stands alone.
  const n = before.length - MOST_NAMED
  const days = n > 0 ? repeatText('andMore', { days: named, n }) : named
  return repeatText(what, { answer: repeatText(answer), days })
}

/** A task's rule in one line. */
export function repeatSummary(rule: unknown, from: DayKey, language = currentLanguage()): string {
  // The rule can be anything until this check passes. `daysOfRule` depends on it: its non-null
  // assertions on weekday names and on `parseMonthDay` hold only for a valid rule.
  if (!isValidRepeatRule(rule)) return repeatText.in(language, 'unreadable')
  // Tidying removes repeated days and sorts them, with -1 last, so the line reads the same however
  // the days were stored.
  const parts = [daysOfRule(tidyRepeatRule(rule), language)]
  // Weekly rules never move off days off, so a `shift` stored on one is not mentioned. This is the
  // same condition that `rules.ts` uses when it looks for due days.
  if (rule.freq !== 'weekly' && rule.shift === WORKDAY_SHIFT) parts.push(piece(language, 'shift'))
  // A missing or null end adds nothing. The year is named only when the end lies in another year
  // than `from`.
  if (rule.end)
    parts.push(piece(language, sameYear(rule.end, from) ? 'until' : 'untilWithYear', dateValues(rule.end, language)))
  return parts.join(LIST_SEP)
}

/**
 * `every` needs its default of 1 because `tidyRepeatRule` drops the member when it is 1.
 */
function daysOfRule({ freq, on, every: n = 1 }: RepeatRule, language: Language): string {
  // Korean joins days with the same dot that separates the parts of the line, other languages with
  // a comma.
  const list = (items: readonly (string | number)[]) => items.join(language === 'ko' ? LIST_SEP : ', ')
  if (freq === 'yearly')
    return piece(language, freq, { days: list(on.map((date) => monthDayLabel(...parseMonthDay(date)!, language))) })
  if (freq === 'weekly') {
    const days = list(on.map((day) => weekdayShortNamesMondayFirst(language)[Number(day) - 1]!))
    // The interval is tested first, so all seven days every two weeks are still named one by one;
    // only a plain weekly rule with seven days becomes "Every day". Counting to 7 works because
    // the tidied list has no duplicates.
    return piece(language, n > 1 ? 'everyWeeks' : on.length === 7 ? 'daily' : 'weekly', { n, days })
  }
  // Korean writes its day suffix once, after the whole list, while English gives each number its
  // own ordinal. The days 1, 3 and -1 become "1 · 3일 · 말일" in Korean and "1st, 3rd, last day" in
  // English.
  const numbers = on
    .filter((day) => day !== -1)
    .map((day) => (language === 'ko' ? day : applyFormatModifier(day, 'ord')))
  // The last day is a part of its own so that it stays outside the Korean suffix. A rule with only
  // -1 has no numbers, and leaving that part out avoids a suffix with nothing before it.
  const days = [
    ...(numbers.length ? [piece(language, 'monthDays', { days: list(numbers) })] : []),
    ...(on.includes(-1) ? [piece(language, 'lastDay')] : []),
  ]
  return piece(language, freq, { days: list(days) })
}
