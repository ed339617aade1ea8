// What the memo page, the desk around the book and the decorating sheet of a tablet say.
import { textTable } from '../../texts/text-table.ts'

/**
 * Each pair holds the Korean text first and the English second. Names in braces are filled from
 * the values a caller passes, so they must match in both languages and in the call:
 * `memoText('memo.tabCount', { n: 3 })` reads "메모 3" or "Memo 3". Where the English wording
 * changes with the number, `one` and `other` stand in for the single string; Korean needs just one
 * form. `memoLabel` passes `{d}` for a single day and `{a}` and `{b}` for the first and last of
 * several, and it names the language itself through `memoText.in`.
 */
export const memoText = textTable({
  'memo.tab': ['메모', 'Memo'],
  'memo.tabCount': ['메모 {n}', 'Memo {n}'],
  'memo.tabBack': ['두 쪽', 'Two pages'],
  'memo.tabClose': ['메모 닫기', 'Close memo'],
  'memo.pill': ['‹ 메모', '‹ Memo'],
  'memo.label.day': ['{d} 메모', '{d} Memo'],
  'memo.label.week': ['{a} – {b} 메모', '{a} – {b} Memo'],
  'memo.empty': ['메모지를 끌어 여기에 붙여요', 'Drag a memo pad here'],
  'memo.guide': ['메모 쪽 · {d}', 'Memo page · {d}'],
  'memo.noDay': ['이 장에는 메모 쪽이 없어요', 'This page has no memo page'],
  'memo.a11y': [
    '{d} 메모 쪽, 메모지 {n}장',
    { one: '{d} memo page, {n} memo pad', other: '{d} memo page, {n} memo pads' },
  ],
  'memo.a11yTabOpen': ['메모 쪽 보기', 'Show the memo page'],
  'memo.a11yTabBack': ['두 쪽 보기', 'Show two pages'],
  'pin.guide': ['항상 보기 — 책 밖 아무 곳', 'Always shown — anywhere outside the book'],
  'pin.added': ['항상 보기에 붙였어요 · 오므리면 보여요', 'Stuck to Always shown · pinch in to see it'],
  'pin.noRoom': [
    '책 밖에 자리가 없어요. 두 손가락으로 오므리면 배경이 넓어져요',
    'No room outside the book. Pinch in with two fingers to see more background',
  ],
  'pin.pill': ['메모지 {n}장', { one: '{n} memo pad', other: '{n} memo pads' }],
  'menu.title': ['꾸미기', 'Decorate'],
  'menu.pads': ['메모지', 'Memo Pads'],
  'menu.stickers': ['스티커', 'Stickers'],
  'menu.allPads': ['항상 보기 {p} · 메모 {m} ›', 'Always shown {p} · Memo {m} ›'],
  'menu.hintPad': [
    '누르면 메모 쪽에 붙어요. 끌어서 종이나 책 밖에도 붙여요',
    'Tap to stick it on the memo page. Drag it onto the paper or outside the book too',
  ],
  'menu.hintSticker': [
    '누르면 보이는 종이 가운데에 붙어요. 끌어서 종이에 붙여요',
    'Tap to stick it in the middle of the paper. Drag it onto the paper',
  ],
  'menu.close': ['닫기', 'Close'],
  'pad.toMemo': ['메모 쪽으로 떼기', 'Peel to the Memo Page'],
  'pad.moveToMemo': ['메모 쪽으로 옮기기', 'Move to the Memo Page'],
  'pad.moveToPin': ['항상 보기로 옮기기', 'Move to Always Shown'],
  weeklyPageOnly: ['주간에서는 메모지를 종이에만 붙여요', 'On a weekly page, memo pads stick only to the paper'],
})
