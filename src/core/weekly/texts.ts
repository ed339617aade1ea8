// What the weekly page says.
import { textTable } from '../texts/text-table.ts'

/**
 * Each pair gives the Korean text first and the English second, and both name the same
 * placeholders, so a renamed one has to change on both sides. Only the English carries plural
 * forms: `stars` as separate one and other texts, `more` inside the sentence.
 */
export const weekText = textTable({
  goal: ['이번 주 목표', 'This week’s goal'],
  stars: ['별 {i}개', { one: '{i} star', other: '{i} stars' }],
  outside: ['이 플래너의 기간이 아닌 날이에요', 'This day is outside the planner’s dates'],
  openDay: ['이 날 일간 페이지 열기', 'Open this day’s daily page'],
  more: ['할 일 {more}개 더 — 일간 페이지에서 보기', '{more} more task{more|s} — see them on the daily page'],
  dayFull: [
    '이 날은 여기에 더 쓸 줄이 없어요 — 일간 페이지에 이어 적을 수 있어요.',
    'This day has no more lines here — its daily page has.',
  ],
  swapTag: ['이 날만 {kind}', '{kind} this day'],

  skippedTag: ['생략', 'Skipped'],
  skippedDay: ['생략한 날', 'Skipped day'],
  hiddenDay: ['{text}이라 숨은 날', 'Hidden day ({text|lower})'],
  skippedHint: ['생략한 날이에요 — 오른쪽 클릭으로 되살릴 수 있어요', 'A skipped day — right-click to restore it'],
  skippedTouchHint: ['생략한 날이에요 — 길게 눌러 되살릴 수 있어요', 'A skipped day — long-press to restore it'],
  restore: ['이 날 되살리기', 'Restore This Day'],
})
