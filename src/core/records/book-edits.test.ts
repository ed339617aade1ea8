/*
 * Builds an empty planner, a full one and an edited copy, then takes each ordered pair of them, a
 * state with itself and backward steps included. The file of the first, with the edits laid over
 * it, must read as the file of the second.
 */
import { expect, test } from 'vitest'
import { everyKindPlanner } from '../../../tests/every-kind.ts'
import { bookEdits, withBookEdits } from './book-edits.ts'
import { emptyDay } from './day.ts'
import { bookToText, emptyPlannerData, parseBookText } from './planner.ts'

test('the edits since some states of a planner turn the file of each into that of the last', () => {
  const { data } = everyKindPlanner('2026-03-02')
  const { days, weeks, prefs, ext } = data
  const [[day], [ns, records]] = [
    Object.entries(days)[2]!,
    Object.entries(ext).find(([, all]) => Object.keys(all).length > 1)!,
  ]
  const [gone, changed] = Object.keys(records)
  const edited = {
    days: { ...days, [day]: { ...days[day]!, comment: '비' }, '2027-01-01': emptyDay() },
    weeks: { ...weeks, '2026-03-09': { goal: 'Ziel', review: '', stars: 2 } },
    prefs: { ...prefs, mottoText: '천천히' },
    ext: { ...ext, [ns]: { ...records, [changed!]: { text: '"\\\\' } }, own: { a: { text: 'neu' } } },
  }
  // `ext[ns]` was spread anew above, so this delete leaves `data` with both records.
  delete (edited.ext[ns] as Record<string, unknown>)[gone!]
  const states = [emptyPlannerData(), data, edited]
  for (const before of states)
    for (const after of states) {
      // One text, made against all three states, has to serve whichever is `before`.
      const text = withBookEdits(bookToText(before), bookEdits(states, after))
      expect(bookToText(parseBookText(text)) === bookToText(after)).toBe(true)
    }
})
