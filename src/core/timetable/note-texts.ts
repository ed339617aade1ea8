// What the program says about notes on timetables.

import { textTable } from '../texts/text-table.ts'
import { translate } from '../texts/translate.ts'

/**
 * Each entry gives the Korean words first and the English second, and a placeholder such as {time}
 * stands in both. The keys pointHint and blocked are spelt like the reasons for a refusal in
 * PastePlan, so renaming either breaks that match.
 */
export const noteTexts = textTable({
  field: ['타임테이블 메모, {time}', 'Timetable note, {time}'],
  copy: ['복사', 'Copy'],
  cut: ['오려두기', 'Cut'],
  pasteHere: ['여기에 붙이기', 'Paste Here'],
  remove: ['메모 지우기', 'Delete Note'],
  pointHint: ['붙일 칸에 마우스를 두고 Ctrl+V 를 눌러요', 'Point at a cell and press Ctrl+V'],
  copiedTouch: ['메모를 복사했어요', 'Note copied'],
  cutTouch: ['메모를 오려 뒀어요 — 붙일 칸을 길게 눌러요', 'Note cut — long-press a cell to paste'],
  cutIsBack: [
    '오려 두고 붙이지 않아 제자리에 돌려놨어요: {notes}',
    'Cut but never pasted, so it’s back in its place: {notes}',
  ],
  blocked: ['다른 메모가 있어요', 'Another note is there'],
  rubbedOut: ['{time} 칸을 글씨까지 지웠어요.', 'Erased {time} and the words there.'],
  otherDay: ['다른 날로는 Ctrl+X · Ctrl+V 로 옮겨요', 'To move to another day, cut and paste'],
  otherDayTouch: ['다른 날로는 오려두기 · 붙이기로 옮겨요', 'To move to another day, cut and paste'],
  shortcutCopyCut: ['고른 메모 복사 · 오려두기', 'Copy · cut the picked note'],
  shortcutPaste: ['가리킨 칸에 메모 붙이기', 'Paste a note at the pointer'],
})

/**
 * The words differ because classifyNotePress picks a note at once for a mouse alone; by touch it
 * takes a long press.
 */
export const noteHint = (touch: boolean): string =>
  touch
    ? translate('메모 — 길게 누르면 골라요 (끌어 옮기기 · 지우기) · 글씨 도구로 누르면 고쳐 써요')
    : translate('메모 — 클릭하면 골라요 · 오른쪽 클릭으로 지우기')

/**
 * Arrow keys, Delete and Esc are named just in the words without touch.
 */
export const pickedNoteHint = (touch: boolean): string =>
  touch
    ? translate('고른 메모 — 끌어서 옮기고, 한 번 더 누르면 고쳐 써요')
    : translate('고른 메모 — 끌거나 화살표 키로 옮기고, 한 번 더 누르면 고쳐 써요 (Delete 지우기 · Esc 끝)')
