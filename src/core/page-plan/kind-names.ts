// What the pages that a day can show are called.
import { textTable } from '../texts/text-table.ts'

const names = textTable({
  daily: ['기본 플래너', 'Daily Planner'],
  tasks: ['체크리스트', 'Checklist'],
  tlog: ['타임로그 플래너', 'Time-log Planner'],
  diary: ['일기장', 'Diary'],
  note: ['줄 페이지', 'Lined Page'],
  'note/grid': ['그리드 페이지', 'Grid Page'],
  'note/blank': ['빈 페이지', 'Blank Page'],
  quote: ['명언 페이지', 'Quote Page'],
  todo: ['할 일 목록', 'To-do List'],
  cornell: ['코넬 노트', 'Cornell Notes'],
  ledger: ['일간 가계부', 'Daily Budget'],
  unknown: ['새 판의 속지', 'Newer Insert'],
})

/** By the choice that a page plan or a swap names; a kind of a later version has one name for all. */
export const pageKindName = (choice: string): string => names(names.has(choice) ? choice : 'unknown')
