// What only the desk of the touch forms says about its pads.
import { padLookName } from '../../art/look-facts.ts'
import { dayOfPlace } from '../../pads/paper-page.ts'
import type { PadView } from '../../pads/records.ts'
import { sideText } from '../../pads/side-texts.ts'
import { dayLabel } from '../../texts/dates.ts'
import { textTable } from '../../texts/text-table.ts'

/**
 * Every entry holds the Korean wording first and the English second. Korean keeps one form for any
 * count, while the English of the counted texts has its plural either as a one/other pair or
 * inline as {n|s}. Names in braces are filled in by the caller, so they have to match in both
 * languages.
 */
export const touchPadText = textTable({
  'offScreen.left': [
    '왼쪽에 메모지 {n}장. 누르면 보여요',
    { one: '{n} memo pad on the left. Tap to see it', other: '{n} memo pads on the left. Tap to see them' },
  ],
  'offScreen.right': [
    '오른쪽에 메모지 {n}장. 누르면 보여요',
    { one: '{n} memo pad on the right. Tap to see it', other: '{n} memo pads on the right. Tap to see them' },
  ],
  'offScreen.top': [
    '위에 메모지 {n}장. 누르면 보여요',
    { one: '{n} memo pad above. Tap to see it', other: '{n} memo pads above. Tap to see them' },
  ],
  'offScreen.bottom': [
    '아래에 메모지 {n}장. 누르면 보여요',
    { one: '{n} memo pad below. Tap to see it', other: '{n} memo pads below. Tap to see them' },
  ],
  openAll: ['왼쪽 메모지 {n}장 — 모든 메모지 열기', '{n} memo pad{n|s} on the left — open all memo pads'],
  firstOnTablet: [
    '메모 탭을 눌러 메모 쪽 보기 · 책 밖에 항상 보기',
    'Tap the Memo tab for the memo page · Always Shown lies outside the book',
  ],
  firstOnPhone: ['{first} (위는 항상 보기, 아래는 그 날 기록)', '{first} (Always Shown above, the day’s notes below)'],
  stuckUnseen: [
    '종이 왼쪽 오늘 기록에 붙였어요 · 오므리면 보여요',
    'Stuck to today’s notes left of the paper · pinch in to see it',
  ],
  dayZone: ['오늘 기록', 'Today’s Notes'],
  noPaper: ['일간 · 주간 장에서 붙여요', 'Stick them on a daily or weekly page'],
})

export function deskPadLabel({ at, look, text }: PadView): string {
  const day = dayOfPlace(at)
  // The test for empty text is needed because ''.split('\n') still gives one element, which would
  // count a blank pad as one line.
  const facts = { color: padLookName(look), lines: text ? text.split('\n').length : 0 }
  const name = day ? sideText('a11y.bottom', { ...facts, date: dayLabel(day) }) : sideText('a11y.top', facts)
  // A pad reading "Milk\nEggs" ends its label with ", Milk". When the first line is blank the
  // filter drops it, so the name stands without a trailing comma.
  return [name, text.split('\n', 1)[0]!.trim()].filter(Boolean).join(', ')
}
