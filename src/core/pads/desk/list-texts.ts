// What the lists of pads say, beside the words that all memo pads share.
import { textTable } from '../../texts/text-table.ts'

export const padListText = textTable({
  toTop: ['항상 보기로', 'To Always Shown'],
  toBottom: ['오늘 기록으로', 'To Today’s Notes'],
  empty: ['플래너 왼쪽에 붙인 메모지가 여기에 보여요', 'Memo pads stuck left of the planner show here'],
  emptyOnPaper: ['종이에 붙인 메모지가 여기에 보여요', 'Memo pads stuck on the paper show here'],
  dayZone: ['{m}/{d} 왼쪽', 'Left of {m}/{d}'],
  todayHead: ['오늘 기록 {md} {wdOf}', 'Today’s notes {md} {wdOf}'],
})
