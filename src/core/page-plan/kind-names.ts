// What every kind of page is called. Menus, tags, bookmarks and the shelf all take their words from here.
import type { InsertKind } from '../inserts/kinds.ts'
import { type TextRows, textTable } from '../texts/text-table.ts'

export const kindNames = textTable({
  daily: ['기본 플래너', 'Daily Planner'],
  tasks: ['체크리스트', 'Checklist'],
  tlog: ['타임로그 플래너', 'Time Log Planner'],
  diary: ['일기장', 'Diary'],
  note: ['노트', 'Notes'],
  'note/line': ['줄 페이지', 'Lined Page'],
  'note/grid': ['그리드 페이지', 'Grid Page'],
  'note/blank': ['빈 페이지', 'Blank Page'],
  quote: ['명언 페이지', 'Quote Page'],
  todo: ['할 일 목록', 'To-do List'],
  cornell: ['코넬 노트', 'Cornell Notes'],
  wplan: ['주간 계획', 'Week Plan'],
  wsum: ['한 주 정리', 'Week Review'],
  mplan: ['월간 계획표', 'Monthly Planner'],
  msum: ['한 달 정리', 'Month Review'],
  mtask: ['월간 할 일', 'Monthly Tasks'],
  ledger: ['일간 가계부', 'Daily Budget'],
  ledgerw: ['주간 가계부', 'Weekly Budget'],
  ledgerm: ['월간 가계부', 'Monthly Budget'],
  unknown: ['새 버전의 속지', 'Newer Insert'],
  // Where there is little room.
  'daily/short': ['일간', 'Daily'],
  'diary/short': ['일기', 'Diary'],
  'mplan/short': ['달 계획', 'Month Plan'],
} satisfies Record<InsertKind, TextRows[string]> & TextRows)

/** By the choice that a page plan or a swap names, where "note" is the lined one; a kind of a later version has one name for all. */
export function pageKindName(choice: string): string {
  return kindNames(choice === 'note' ? 'note/line' : kindNames.has(choice) ? choice : 'unknown')
}

/** The id of a kind's name on a tab or a card; null for a kind of a later version. */
export function shortKindNameId(kind: string) {
  const short = `${kind}/short`
  return kindNames.has(short) ? short : kindNames.has(kind) ? kind : null
}
