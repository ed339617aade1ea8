// What is said about the memo pads to the left of the planner, by the host and by the views.
import { weekdayShortNamesMondayFirst } from '../calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import { monthDaySlash } from '../texts/dates.ts'
import { textTable } from '../texts/text-table.ts'
import type { Language } from '../texts/translate.ts'

/**
 * Names in braces are filled in by the caller, so a renamed one must change in both languages and
 * wherever the text is used. `{mdw}` is a single day, as `monthDayWeekday` writes it, while the
 * week's heading takes two ends, `{from}` and `{to}`. Only the English texts carry plural forms,
 * either as a mark like `{lines|s}` or as a `one` and `other` pair. "Always Shown" is the name of
 * a place and is repeated in headings, menus, messages and spoken labels, so renaming it means
 * changing all of those rows together.
 */
export const sideText = textTable(
  {
    'side.name': ['왼쪽 자리', 'Left Side'],
    'side.pad': ['왼쪽 메모지', 'Left memo pad'],
    'zone.top': ['항상 보기', 'Always Shown'],
    'zone.bottom.today': ['오늘 기록 · {mdw}', 'Today’s notes · {mdw}'],
    'zone.bottom.day': ['이 날 기록 · {mdw}', 'This day’s notes · {mdw}'],
    'zone.bottom.week': ['이 주 기록 · {from}–{to}', 'This week’s notes · {from}–{to}'],
    'zone.noDay': ['이 장에는 오늘 기록 칸이 없어요', 'This page has no place for a day’s notes'],
    'drop.paperDay': ['{mdw} 종이에', 'On {mdw}'],
    'refuse.here': ['여기에는 붙일 수 없어요', 'It can’t be stuck here'],
    'refuse.right': ['메모지는 플래너 왼쪽이나 종이 위에 붙여요', 'Memo pads go left of the planner or on the paper'],
    'refuse.sticker': ['스티커는 종이 위에만 붙어요', 'Stickers only stick to the paper'],
    'toast.pinned': ['항상 보기에 붙였어요 · 어느 장에서나 보여요', 'Stuck to Always Shown · it shows on every page'],
    'toast.day': ['{mdw} 기록에 붙였어요', 'Stuck to the notes of {mdw}'],
    'toast.paper': ['{mdw} 종이에 붙였어요', 'Stuck to the page of {mdw}'],
    'tab.count': ['메모지 {n}', 'Memo pads {n}'],
    'tab.noRoom': ['왼쪽에 자리가 없어요 · 메모지 판에서 보여요', 'No room on the left · it shows on the Memo Board'],
    'menu.toTop': ['항상 보기로 옮기기', 'Move to Always Shown'],
    'menu.toBottom': ['오늘 기록으로 옮기기', 'Move to Today’s Notes'],
    'menu.toPaper': ['종이에 붙이기', 'Stick to the Paper'],
    'menu.toSide': ['왼쪽으로 떼기', 'Peel to the Left'],
    'menu.collapse': ['왼쪽 메모지 접기', 'Collapse Left Memo Pads'],
    'menu.expand': ['왼쪽 메모지 펴기', 'Expand Left Memo Pads'],
    'list.top': ['항상 보기', 'Always Shown'],
    'list.bottom': ['오늘 기록 (그 날)', 'Day’s Notes'],
    'list.paper': ['종이 위', 'On Paper'],
    'list.putBack': ['왼쪽에 다시 놓기', 'Put Back on the Left'],
    'list.newSide': ['+ 왼쪽 메모지', '+ Left Memo Pad'],
    'a11y.top': ['메모지, {color}, 항상 보기, {lines}줄', 'Memo pad, {color}, Always Shown, {lines} line{lines|s}'],
    'a11y.bottom': [
      '메모지, {color}, {date} 기록, {lines}줄',
      'Memo pad, {color}, {date} notes, {lines} line{lines|s}',
    ],
    'first.side': [
      '플래너 왼쪽에 붙었어요. 위는 항상 보기, 아래는 그 날 기록이에요',
      'Stuck left of the planner. The top is Always Shown, the bottom holds the day’s notes',
    ],
    'drawer.hint': [
      '맨 위 장을 끌어서 플래너 왼쪽이나 종이에 붙여요. 누르면 오늘 기록에 붙어요',
      'Drag one to the paper or left of it. Click for today’s notes',
    ],
    'drawer.head': ['왼쪽 메모지 {n}장', '{n} pad{n|s} on left'],
    'drawer.headNoRoom': ['왼쪽 메모지 {n}장 · 자리 없음 {m}', '{n} pad{n|s} on left · {m} without room'],
    'drawer.stickerHint': [
      '스티커를 끌어서 종이에 붙여요. 누르면 보이는 종이 가운데에 붙어요',
      'Drag a sticker onto the paper, or press one',
    ],
    'drawer.touchPadHint': [
      '맨 위 장을 끌어서 종이나 왼쪽에 붙여요. 누르면 보이는 종이 가운데에 붙어요',
      'Drag the top sheet onto the paper or to its left. A tap sticks it in the middle',
    ],
    'touch.offscreen': ['‹ 메모지 {n}장', { one: '‹ {n} memo pad', other: '‹ {n} memo pads' }],
    'touch.first': [
      '왼쪽 메모지가 있어요. 두 손가락으로 오므리면 종이 왼쪽에 보여요',
      'There are memo pads on the left. Pinch in with two fingers to see them',
    ],
  },
  { strict: 'sideText' },
)

/** "3/7 (토)": the `{mdw}` of the texts. */
export function monthDayWeekday(day: DayKey, language?: Language): string {
  // ISO weekdays run from 1 for Monday to 7 for Sunday, while the list of names starts at 0 with
  // Monday, hence the minus one. Saturday is 6 and takes the name at index 5; without the step it
  // would be called Sunday, and Sunday itself would find no name.
  const weekday = weekdayShortNamesMondayFirst(language)[isoWeekdayOfKey(day) - 1]
  // `language` reaches only the name of the weekday. The month and day are written from the key
  // alone, so that part does not follow a language passed in here.
  return `${monthDaySlash(day)} (${weekday})`
}
