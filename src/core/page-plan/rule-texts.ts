// What the list of all rules says, and the settings' look at this week.
import { insertKindChoice } from '../inserts/kinds.ts'
import { textTable } from '../texts/text-table.ts'
import { kindNames, pageKindName } from './kind-names.ts'

/**
 * Holds the texts in pairs, Korean first and English second, and turns stored kinds, places and
 * page keys into labels. The functions below build text ids from data: anchorLabel completes "at."
 * with a letter or "page", and placeTitle joins a rule's two place fields. Renaming such an id
 * therefore breaks a lookup that no literal in the code shows. Names in braces are filled in by
 * the caller and must be the same in both languages.
 */
export const compositionText = textTable({
  noPlanner: ['플래너를 펼치면 구성할 수 있어요.', 'Open a planner to arrange it.'],
  weekOrder: ['이번 주 차례', 'This Week’s Order'],
  fromTodayNote: ['오늘부터 이렇게 들어가요. 지난 장은 그대로예요.', 'Pages follow this from today. Past pages stay.'],

  insertsTitle: ['속지', 'Inserts'],
  empty: ['속지가 없어요', 'No inserts'],
  emptyDetail: [
    '속지를 더하면 일간 장 사이에 끼워져요. 쓰기 전까지 빈 속지는 기록이 아니에요.',
    'Added inserts slip in between the daily pages. A blank insert isn’t a record until you write on it.',
  ],
  comesWithEnd: ['종료일을 정하면 나와요', 'Comes once there is an end date'],
  retired: ['예전 속지 — 새 장이 생기지 않아요', 'Old insert — no new pages'],
  removeRetired: ['규칙 빼기', 'Remove Rule'],
  written: ['· 쓴 장 {written}', '· {written} written'],
  noDays: ['요일 없음', 'No days'],
  up: ['위로', 'Move Up'],
  down: ['아래로', 'Move Down'],
  fromDay: ['{day}부터', 'From {day}'],
  fromToday: ['오늘부터', 'From today'],
  fromStart: ['책 처음부터', 'From the start'],
  'look.line': ['줄', 'Lined'],
  'look.grid': ['모눈', 'Grid'],
  'look.blank': ['무지', 'Blank'],
  remove: ['빼기', 'Remove'],
  removeTitle: ['{kind} 규칙 빼기', 'Remove the {kind} rule'],
  removeAsk: [
    '이 규칙으로 쓴 속지 {n}장은 그대로 남아요. 빈 장만 없어져요.',
    {
      one: 'The {n} insert you wrote stays. Only empty ones go.',
      other: 'The {n} inserts you wrote stay. Only empty ones go.',
    },
  ],
  addInsert: ['속지 더하기', 'Add Insert'],
  cancel: ['취소', 'Cancel'],
  footnote: [
    '새 규칙은 오늘부터예요 (지난 날에 빈 속지가 생기지 않게). 규칙을 끄거나 빼도 쓴 속지는 그대로 남아요.',
    'New rules start today (so no blank inserts appear on past days). Turning a rule off or removing it keeps the inserts you wrote.',
  ],
  allInserts: ['모든 속지', 'All Inserts'],
  open: ['열기', 'Open'],
  undo: ['되돌리기', 'Undo'],
  bundleFull: ['하루에 속지는 4장까지예요.', 'Up to 4 inserts a day.'],

  moved: ['{kind} 규칙을 옮겼어요', 'Moved the {kind} rule'],
  changed: ['{kind} 규칙을 바꿨어요', 'Changed the {kind} rule'],
  turnedOn: ['{kind} 규칙을 켰어요', 'Turned on the {kind} rule'],
  turnedOff: ['{kind} 규칙을 껐어요', 'Turned off the {kind} rule'],
  removed: ['{kind} 규칙을 뺐어요', 'Removed the {kind} rule'],
  added: ['{kind} 규칙을 더했어요', 'Added the {kind} rule'],

  'at.d': ['{m}월 {d}일', '{m|mon} {d}'],
  'at.w': ['{m}월 {d}일 주', 'Week of {m|mon} {d}'],
  'at.m': ['{y}년 {m}월', '{m|month} {y}'],
  'at.y': ['{v}년', '{v}'],
  'at.page': ['{v}쪽', 'p. {v}'],
})

/**
 * The ids are a rule's "every" and "at" joined by a dot, and "base" exists for days alone.
 */
const placeTitles = textTable({
  'day.base': ['기본 장', 'Daily Page'],
  'day.before': ['날마다 일간 앞', 'Before each day'],
  'day.after': ['날마다 일간 뒤', 'After each day'],
  'week.before': ['주마다 한 주 시작 앞', 'Before each week'],
  'week.after': ['주마다 한 주 끝 뒤', 'After each week'],
  'month.before': ['달마다 첫 날 앞', 'Before each month'],
  'month.after': ['달마다 마지막 날 뒤', 'After each month'],
  'year.before': ['해마다 앞', 'Before each year'],
  'year.after': ['해마다 뒤', 'After each year'],
  'book.before': ['책 앞', 'Front of the book'],
  'book.after': ['책 뒤', 'Back of the book'],
})

/**
 * Stored places are plain strings, so a pair may have no title. "week" with "base" then reads
 * "week · base", an empty part is dropped, and two empty parts give an empty text.
 */
export function placeTitle({ every, at }: { readonly every: string; readonly at: string }): string {
  const id = `${every}.${at}`
  return placeTitles.has(id) ? placeTitles(id) : [every, at].filter(Boolean).join(' · ')
}

/**
 * A kind without a name gets a question mark before its look is considered.
 */
export const kindLabel = (kind: string, look?: unknown): string =>
  kindNames.has(kind) ? pageKindName(insertKindChoice(kind, look)) : '?'

/** Where a written page stands, by its key. */
export function anchorLabel(key: string): string {
  // Cuts off the letter and the colon, so "y:2025" leaves "2025".
  const v = key.slice(2)
  // "d:2025-03-09" gives 2025, 3 and 9, with the leading zeros gone. Shorter keys leave the rest
  // at 0: "m:2025-03" has d = 0, which its text does not use.
  const [y = 0, m = 0, d = 0] = v.split('-').map(Number)
  // A key with another prefix finds no level and is shown as a page, with all that follows its
  // first two characters as the number.
  const level = (['d', 'w', 'm', 'y'] as const).find((letter) => key.startsWith(`${letter}:`))
  return compositionText(`at.${level ?? 'page'}`, { v, y, m, d })
}
