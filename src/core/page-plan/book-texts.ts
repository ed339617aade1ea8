// What an open book is called for those who hear it, and what its last pages say.
import { civilOfKey } from '../calendar/day-key.ts'
import type { BookEntry, PageKind } from '../records/types.ts'
import { dayLabel, monthLabel } from '../texts/dates.ts'
import { plannerPeriodLabel } from '../texts/planner-period.ts'
import { textTable } from '../texts/text-table.ts'
import type { BookLeafRef } from './leaves.ts'

/**
 * Each entry is Korean, then English. The leaf types without a date serve as keys themselves,
 * since `leafLabel` looks them up by type.
 */
export const bookText = textTable({
  cover: ['표지', 'Cover'],
  insideCover: ['속표지', 'Inside Cover'],
  motto: ['첫 장', 'First Page'],
  blank: ['빈 쪽', 'Blank Page'],
  insideBack: ['뒤 속표지', 'Inside Back Cover'],
  backCover: ['뒤표지', 'Back Cover'],
  week: ['{day} 주', 'Week of {day}'],
  memoPage: ['{human} 메모 쪽', '{human} memo page'],
  open: ['{join} 펼침', '{join} open'],
  endTitle: ['이 플래너는 여기까지예요', 'This planner ends here'],
  endNext: [
    '책장에서 다른 플래너를 펼치거나 새로 만들 수 있어요',
    'Open another planner or make a new one from the shelf',
  ],
})

/** `dated` is the key of a dated leaf's day, week or month. */
export function leafLabel(kind: PageKind, leaf: BookLeafRef, dated: string | null): string {
  if (leaf.type !== 'dated') return bookText(leaf.type)
  // A month's key, such as "2026-03", has no day, so the first is added to make it readable as a
  // date.
  const date = dated && civilOfKey(kind === 'monthly' ? `${dated}-01` : dated)
  // A dated leaf without a readable key gets an empty label.
  if (!date) return ''
  if (kind === 'monthly') return monthLabel(date[0], date[1])
  // For a week the key is a day, and the label names the week by it.
  return kind === 'weekly' ? bookText('week', { day: dayLabel(dated) }) : dayLabel(dated)
}

/**
 * Gives the closing words only for a planner with an end, on its inside back cover or a blank
 * leaf; otherwise null.
 */
export function endPageCaption({ type }: BookLeafRef, planner: BookEntry | undefined) {
  if (!planner?.end || (type !== 'insideBack' && type !== 'blank')) return null
  return {
    title: bookText('endTitle'),
    name: planner.name,
    period: plannerPeriodLabel(planner),
    next: bookText('endNext'),
  }
}
