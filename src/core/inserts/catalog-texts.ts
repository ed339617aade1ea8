// The levels, names and hints under which pages are offered.

import type { DayPageKind } from '../page-plan/faces.ts'
import { pageKindName } from '../page-plan/kind-names.ts'
import { textTable } from '../texts/text-table.ts'
import { insertKindChoice } from './kinds.ts'
import type { CatalogLevel } from './places.ts'
import { INSERT_ROWS, type InsertId } from './table.ts'

/**
 * Each pair holds the Korean text and then the English one. `satisfies` makes a missing or
 * misspelt level a compile error.
 */
export const catalogLevelName = textTable({
  year: ['연 단위', 'Yearly'],
  month: ['월 단위', 'Monthly'],
  week: ['주 단위', 'Weekly'],
  day: ['일 단위', 'Daily'],
  other: ['기타', 'Other'],
} satisfies Record<CatalogLevel, [string, string]>)

/**
 * The keys cover both inserted pages and the kinds of day pages, so a new kind of either sort does
 * not compile without a hint. `insertName` also relies on these keys to recognise an id.
 */
const hints = textTable({
  mplan: ['한 달 달력 · 목표 · 메모', 'Month calendar · goals · notes'],
  mtask: ['할 일 · 기한 · D-day · 작은 달력', 'Tasks · due dates · D-day · mini calendar'],
  ledger: ['+ 수입 · − 지출 · 잔액', '+ Income · − expenses · balance'],
  ledgerw: ['요일별 합 · 주 예산 · 정기 결제', 'Each day · week budget · regular payments'],
  ledgerm: ['그 달 합계 · 흐름 · 월 예산 · 정기 결제', 'Month totals · flow · month budget · regular payments'],
  msum: ['한 달 셈 · 돌아보기', 'Month totals · review'],
  wplan: ['목표 · 요일 칸 · 메모', 'Goal · seven days · notes'],
  wsum: ['한 주 셈 · 돌아보기 · 별', 'Week totals · review · stars'],
  daily: ['할 일 · 시간표 · 메모', 'Tasks · timetable · memo'],
  tasks: ['시간표 없이 할 일 · 메모', 'Tasks and memo, no timetable'],
  tlog: ['할 일마다 시간 · 세운 TIME OF DAY · 메모', 'A time on each task · upright Time of Day · memo'],
  diary: ['날씨 · 기분 · 일기 · 오늘의 한 줄', 'Weather · mood · diary · one line'],
  blank: ['아무것도 없는 종이', 'Plain paper'],
  grid: ['5mm 모눈', '5 mm grid'],
  quote: ['좋아하는 말 · 출처', 'A favorite line · source'],
  lined: ['줄 노트', 'Lined notes'],
  cornell: ['키워드 · 노트 · 요약', 'Cues · notes · summary'],
  checklist: ['체크 칸 22줄', '22 check lines'],
} satisfies Record<InsertId | DayPageKind, [string, string]>)

/** By the id of the catalog. */
export function insertName(id: string): string {
  const row = INSERT_ROWS.find((one) => one.id === id)
  // The rows come first because the name of an inserted page depends on its kind and look
  // together. An id without a row but with a hint is a kind of day page; an unknown id is shown as
  // it is.
  return row ? pageKindName(insertKindChoice(row.k, row.look)) : hints.has(id) ? pageKindName(id) : id
}
/**
 * An unknown id gives an empty hint and does not fail.
 */
export const insertHint = (id: string): string => (hints.has(id) ? hints(id) : '')
