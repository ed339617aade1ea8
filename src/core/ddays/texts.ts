// What the D-day sheet of a day, the repeat controls of a D-day and the list in the settings say.
import { formatDateWithWeekday, weekdayShortNamesMondayFirst } from '../calendar/date-texts.ts'
import { civilOfKey, isoWeekdayOfKey } from '../calendar/day-key.ts'
import { parseDayKey } from '../calendar/local-dates.ts'
import type { DayKey } from '../records/types.ts'
import { dayWithWeekday } from '../texts/dates.ts'
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry holds the Korean text first and the English second. Both take their values by the
 * same names in braces, so a call such as the one in `longDateText` passes one set of values
 * whichever language is shown; a name changed in one half must change in the other and at the
 * call. English may add a form after a bar, as in `{m|mon}` or `{n|s}`, still on the shared value.
 * The daily limit is a value `{n}`, not written into the sentences. Near twins such as
 * `renamesAll` and `renamesThis` promise different effects, so the caller has to pick the one that
 * matches what will happen.
 */
export const ddayText = textTable({
  title: ['이 날의 D-day', 'This Day’s D-days'],
  most: ['하루 최대 {n}개', 'Up to {n} a day'],
  close: ['닫기', 'Close'],
  closeHelp: ['닫기 (Esc)', 'Close (Esc)'],
  done: ['완료', 'Done'],
  today: ['오늘', 'Today'],
  longDate: ['{y}년 {m}월 {d}일 ({wd})', '{m|mon} {d} ({wd}), {y}'],

  attached: ['붙인 D-day', 'D-days on This Day'],
  noneAttached: ['아직 붙인 D-day 가 없어요. 아래에서 골라 붙여 보세요.', 'No D-day on this day yet. Pick one below.'],
  likeYesterday: ['어제와 같게 · {join}', 'Same as Yesterday · {join}'],
  likeYesterdayHelp: [
    '전날 붙인 D-day 를 이 날에도 똑같이 붙여요',
    'Adds the D-days of the day before to this day too',
  ],
  name: ['D-day 이름', 'D-day name'],
  namePlaceholder: ['무엇까지?', 'Until what?'],
  renamesAll: [
    '저장한 D-day 와 오늘 이후 장도 같이 바뀌어요',
    'Also changes the saved D-day and the pages from today on',
  ],
  renamesThis: ['이 날에 붙인 것만 바뀌어요', 'Changes only the one on this day'],
  date: ['D-day 날짜', 'D-day date'],
  detachLabel: ['{name} 이 날에서 떼기', 'Remove {name} from This Day'],
  detachHelp: [
    '이 날에서만 떼기 (이 날에는 다시 저절로 붙지 않아요)',
    'Take it off this day only (it will not attach to this day by itself again)',
  ],
  detachPlainHelp: [
    '이 날에서만 떼기 (다른 날과 저장한 목록은 그대로)',
    'Take it off this day only (other days and the saved list stay)',
  ],
  workdays: ['주말·공휴일 빼고 세기', 'Count working days only'],
  workdaysHelp: [
    '토·일과 공휴일(대체공휴일 포함)을 빼고 일하는 날로 세요. 저장한 D-day 면 다른 날에 붙인 것도 같이 바뀌어요.',
    'Leaves out Saturdays, Sundays and public holidays (substitute ones too). For a saved D-day, the copies on other days change with it.',
  ],

  pick: ['저장한 D-day 에서 고르기', 'Pick a saved D-day'],
  noneSaved: [
    '저장한 D-day 가 없어요. 새로 만들 때 ‘목록에도 저장’을 켜 두면 여기에서 다른 날에도 고를 수 있어요.',
    'No saved D-days. Keep “Also Save to List” on when you make one, and you can pick it here on other days.',
  ],
  allAttached: ['저장한 D-day 를 이 날에 모두 붙였어요.', 'Every saved D-day is on this day.'],
  noneUpcoming: ['다가오는 D-day 가 없어요.', 'No upcoming D-days.'],
  past: ['지난 D-day {n}개', 'Past D-days ({n})'],
  pickHelp: ['이 날에 붙이기 (숫자는 이 날에서 센 것)', 'Add to this day (the number counts from this day)'],
  pickLabel: ['{name}, {when}, 이 날부터 {count} — 붙이기', '{name}, {when}, {count} from this day — add'],
  fullHelp: ['하루에 {n}개까지예요. 하나를 떼면 더 붙일 수 있어요', 'Up to {n} a day. Remove one to add more'],
  fullNote: [
    '하루에 {n}개까지 붙일 수 있어요. 하나를 떼면 더 붙일 수 있어요.',
    'A day takes up to {n}. Remove one to add more.',
  ],

  create: ['새로 만들기', 'Make New'],
  newName: ['새 D-day 이름', 'Name of the new D-day'],
  newNameFull: ['새 D-day 이름 — 하루에 {n}개까지예요', 'Name of the new D-day — up to {n} a day'],
  newPlaceholder: ['무엇까지? (예: 시험)', 'Until what? e.g. Exam'],
  newDate: ['새 D-day 날짜', 'Date of the new D-day'],
  saveToList: ['목록에도 저장', 'Also Save to List'],
  saveToListHelp: [
    '켜 두면 저장한 D-day 목록에도 들어가서 다른 날에도 골라 붙일 수 있어요',
    'When on, it also goes into the saved D-days, so you can pick it on other days',
  ],
  attach: ['붙이기', 'Add D-day'],
  attachHelp: ['이 날에 붙이기', 'Add to This Day'],
  toList: ['목록에 저장', 'Save to List'],
  onlyToList: [
    '이 날에는 이미 {n}개가 있어서 새 D-day 는 목록에만 저장돼요. 하나를 떼면 여기에도 붙일 수 있어요.',
    'This day already has {n}, so a new one is only saved to the list. Remove one to add it here.',
  ],
  savedToList: [
    '‘{name}’ D-day 를 목록에 저장했어요. 이 날에는 이미 {n}개가 있어서 이 장에는 없어요.',
    'Saved “{name}” to the list. This day already has {n}, so it isn’t on this page.',
  ],
  attachedUndated: [
    '‘{name}’ D-day 를 붙였어요. 고른 날짜가 없어 {date}까지 세요.',
    'Added “{name}”. No date was picked, so it counts to {date}.',
  ],

  noRoomAhead: [
    '‘{name}’ — {date}에는 붙지 않아요. 그 날에는 이미 {n}개가 있어요 ({join}).',
    '“{name}” won’t be on {date}: that day already has {n} ({join}).',
  ],
  staysAhead: [
    '‘{name}’ — 이 날에서만 뗐어요. 다른 날에는 그대로 있어요.',
    'Took “{name}” off this day only. It stays on the other days.',
  ],

  none: ['안 함', 'Never'],
  weekly: ['매주', 'Weekly'],
  biweekly: ['2주마다', 'Every 2 weeks'],
  biweeklyShort: ['2주마다', 'Biweekly'],
  monthly: ['매달', 'Monthly'],
  yearly: ['매년', 'Yearly'],
  repeat: ['반복', 'Repeat'],
  repeatHelp: [
    '기다리는 날이 돌아오면 다음 회차까지 다시 세요',
    'When the day comes round, it counts again to the next one',
  ],
  start: ['시작', 'Starts'],
  startHelp: ['이 날이 든 주부터 2주마다 세요', 'Counts every 2 weeks from the week of this day'],
  startLabel: ['2주마다의 시작', 'Every 2 weeks from'],
  auto: ['날마다 저절로 붙이기', 'Attach by itself every day'],
  autoHint: [
    '켜 두면 오늘과 앞으로 펼치는 날에 저절로 붙어요. 뗀 날에는 다시 붙지 않아요.',
    'When on, it attaches by itself to today and to the days you open from now on. A day you took it off stays without it.',
  ],
  savedToo: [
    '반복 D-day 는 목록에 저장돼요 (다음 회차를 목록에서 세요)',
    'A repeating D-day is saved to the list (the list counts to its next one)',
  ],
  repeatingMark: ['반복 D-day', 'Repeating D-day'],
  missingWeekday: ['요일을 하나 이상 골라 주세요.', 'Pick at least one weekday.'],
  missingMonthDay: ['날짜를 하나 이상 골라 주세요.', 'Pick at least one day.'],
  missingYearDay: ['날을 하나 이상 더해 주세요.', 'Add at least one date.'],
  previewLabel: ['반복: {line}', 'Repeat: {line}'],
  editorNote: [
    '반복을 바꿔도 이미 붙인 지난 날은 그대로예요. 오늘부터 펼치는 날은 새 반복의 다음 회차로 세요.',
    'Days it was already attached to stay as they are. From today on, the days you open count to the new repeat’s next one.',
  ],
  cancel: ['취소', 'Cancel'],
  save: ['저장', 'Save'],
  edit: ['반복 고치기', 'Edit repeat'],
  make: ['반복 만들기', 'Make it repeat'],
  editHelp: [
    '저장한 D-day 의 반복을 고쳐요 (이미 붙인 지난 날은 그대로)',
    'Edit the saved D-day’s repeat (past days it is attached to stay)',
  ],
  makeHelp: ['반복 — 매주 · 2주마다 · 매달 · 매년', 'Repeat — weekly · every 2 weeks · monthly · yearly'],
  nextLabel: ['다음 회차 {date}', 'Next {date}'],
  nextHelp: [
    '반복 D-day 는 반복이 날짜를 정해요. 다음 회차예요',
    'The repeat decides a repeating D-day’s date. This is the next one',
  ],

  saved: ['저장한 D-day', 'Saved D-days'],
  count: ['{n}개', '{n}'],
  add: ['D-day 저장', 'Save D-day'],
  empty: ['아직 저장한 D-day 가 없어요', 'No saved D-days yet'],
  emptyDetail: [
    '시험, 런칭, 여행처럼 기다리는 날을 저장해 두면 날마다 골라 붙일 수 있어요.',
    'Save a day you are waiting for, like an exam, a launch or a trip, and pick it for any day.',
  ],
  savedPlaceholder: ['무엇까지? (예: 런칭)', 'Until what? e.g. Launch'],
  daysLeft: ['{n}일 남았어요', '{n} day{n|s} left'],
  isToday: ['바로 오늘이에요', 'It’s today'],
  daysPast: ['{n}일 지났어요', '{n} day{n|s} ago'],
  usedOn: ['{n}일에 붙어 있어요', 'on {n} day{n|s}'],
  remove: ['목록에서 지우기', 'Remove from the list'],
  removeKeeps: [
    '목록에서만 지워요. 이미 붙인 {n}일에는 그대로 남아요',
    'Removes it from the list only. It stays on the {n} day{n|s} it’s already on',
  ],
  noPageToday: [
    '이 플래너에는 오늘 장이 없어서 D-day 를 붙일 수 없어요.',
    'This planner has no page for today’s D-days.',
  ],
  removed: ['‘{name}’ — 목록에서 지웠어요.', 'Removed “{name}” from the list.'],
  removeNamed: ['‘{name}’ 지우기', 'Delete “{name}”'],
  delete: ['지우기', 'Delete'],
  preview: ['오늘 일간 페이지에서는', 'On today’s daily page'],
  previewFooter: [
    '오늘 붙인 D-day 예요. 붙이거나 떼려면 오늘 일간 페이지의 D-DAY 칸이나 팔레트의 D-day 버튼을 누르세요.',
    'D-days pinned to today. To pin or remove one, click the D-DAY box on today’s daily page or the D-day button in the palette.',
  ],
  previewFooterTouch: [
    '오늘 붙인 D-day 예요. 붙이거나 떼려면 오늘 일간 페이지의 D-DAY 칸을 누르세요.',
    'D-days pinned to today. To pin or remove one, tap the D-DAY box on today’s daily page.',
  ],
})

/** "2026년 3월 2일 (월)". */
export function longDateText(day: DayKey): string {
  // The result is read by position below, as year, month and day, and is empty when the key cannot
  // be split into a date.
  const civil = civilOfKey(day)
  // An unreadable key is given back as it stands, so a caller still has some text to show, and
  // neither the weekday lookup nor the table is reached with it.
  if (!civil) return day
  // ISO weekdays run from 1 for Monday to 7 for Sunday, while the list of names starts at index 0
  // with Monday. Monday 2 March 2026 is weekday 1 and takes index 0; a Sunday is 7 and takes index
  // 6. Without the subtraction each name would be a day late and Sunday would find none.
  const wd = weekdayShortNamesMondayFirst()[isoWeekdayOfKey(day) - 1]!
  // The order of the parts is left to the table: the same four values come out as year, month, day
  // in Korean and as month, day, year in English, so no order or punctuation may be built here.
  return ddayText('longDate', { y: civil[0], m: civil[1], d: civil[2], wd })
}

/** With its year only when that is another one than of the day it is seen from. */
export function ddayDateText(day: DayKey, from: DayKey): string {
  // The first four characters of a key are its year, so comparing them needs no parsing. A day in
  // 2027 seen from one in 2026 gets the long form, and a day in 2026 seen from the same year gets
  // the short one. `from` decides the form and appears nowhere in the text, so the same day can
  // read differently on two pages. The comparison relies on keys that begin with a four-digit
  // year.
  return day.slice(0, 4) === from.slice(0, 4) ? dayWithWeekday(day) : longDateText(day)
}

/** "26. 3. 2. (월)"; nothing for a date that cannot be read. */
export function ddayShortDateText(day: DayKey | null): string {
  // A missing day and an unreadable one take the same path: both leave `date` empty, so the caller
  // need not test for null first.
  const date = parseDayKey(day)
  // Here the fallback is empty text, while `longDateText` falls back to the key itself. A caller
  // that swaps one for the other therefore changes what is shown for a bad key, not just the
  // length of a good date.
  return date ? formatDateWithWeekday(date) : ''
}
