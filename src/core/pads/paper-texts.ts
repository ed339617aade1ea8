// What the pads on the paper and their drawer say, beside the words that all memo pads share.
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry gives the Korean text first and the English second, so a swapped pair would show the
 * wrong language. A placeholder such as {weekly} or {m} has to stand in both texts under the same
 * name, because one value fills whichever is shown. 'drawer.closeKey' and 'bar.hint' name their
 * keys in plain words, so they must be edited by hand when the shortcuts change.
 */
export const paperPadText = textTable({
  field: ['메모지 글', 'Memo pad text'],
  hasInk: ['필기', 'Handwriting'],
  monthPage: ['{m}월 월간', 'Monthly ({m})'],
  'mark.weekly': ['주간에 {weekly}', 'Weekly {weekly}'],
  'mark.weeklyLabel': [
    '주간 장에 이 날의 메모지 · 스티커 {weekly}개 — 누르면 주간 장',
    'Memo pads and stickers of this day on the weekly page: {weekly} — click to open it',
  ],
  'mark.daily': ['일간 장에 메모지 · 스티커 있음', 'Memo pads or stickers on the daily page'],
  'toTasks.noPage': ['이 날의 할 일이 보이는 쪽이 없어요', 'No page shows the tasks of this day'],
  'toTasks.outside': ['이 날은 플래너 기간 밖이에요', 'This day is outside the planner’s dates'],
  'toTasks.noRow': [
    '빈 줄이 없어서 할 일로 바꾸지 못했어요. 메모지는 그대로예요.',
    'There is no empty line for a task. The memo pad stays as it is.',
  ],
  'detach.menuMemo': ['메모 쪽으로 떼기', 'Peel to the Memo Page'],
  'detach.toMemo': [
    '메모 쪽에 붙였어요 · 컴퓨터에서는 플래너 왼쪽 아래 칸에 보여요',
    'Stuck to the memo page · on your computer it shows at the lower left of the planner',
  ],
  'detach.toSide': [
    '종이 왼쪽 오늘 기록에 붙였어요 · 컴퓨터에서는 플래너 왼쪽에 보여요',
    'Stuck to today’s notes left of the paper · on your computer it shows left of the planner',
  ],

  drawer: ['서랍', 'Drawer'],
  'drawer.close': ['서랍 닫기', 'Close Drawer'],
  'drawer.closeKey': ['닫기 (Esc)', 'Close (Esc)'],
  'drawer.paperHint': [
    '맨 위 장을 끌어서 종이에 붙여요. 누르면 보이는 종이 가운데에 붙어요',
    'Drag one onto the paper, or click it',
  ],
  'bar.back': ['앞쪽 보기', 'Show Previous'],
  'bar.forward': ['뒤쪽 보기', 'Show Next'],
  'bar.hint': ['Alt + ← → 로 넘겨요 · 휠도 돼요', 'Alt + ← → or the wheel for more'],
  padToPaper: ['종이에 메모지 붙이기', 'Stick Memo Pad to the Paper'],
  padToLeft: ['플래너 왼쪽에 붙이기', 'Stick Left of the Planner'],
  stickerToPaper: ['종이에 스티커 붙이기', 'Stick Sticker to the Paper'],
})

/**
 * 'notHere' matches the rule in placeOnPage, which sends a memo box back from every page that is
 * not daily. The 3 lines in 'a11y' are written out and not filled in, so both languages need an
 * edit if the box gets another number of lines.
 */
export const MEMOBOX_TEXT = textTable({
  name: ['메모 칸 메모지', 'Memo Box'],
  hint: ['하루 장의 LINKS 칸에 꼭 맞는 줄 메모지', 'A lined memo pad that fits the LINKS box of a daily page'],
  notHere: ['메모 칸 메모지는 하루 장에 붙어요', 'The memo box sticks to a daily page'],
  a11y: ['메모 칸 메모지, 줄 3개', 'Memo box, 3 lines'],
  covers: ['이 칸에 적은 것은 메모지 아래에 그대로 있어요', 'What you wrote here is under the memo box'],
})
