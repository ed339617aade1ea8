/*
 * Checks the date rules of a planner draft and the smoothness of the lesson loops by calling the
 * pure functions directly.
 */
import { expect, test } from 'vitest'
import { firstRunDraft, plannerLengthText, withStart } from './draft.ts'
import { paintedCells, turnPhase } from './loops.ts'

/**
 * The third row is exactly 18 months, yet reads as days: only whole years, or whole months under
 * twelve, are named. The last row is one day short of a month, since January ends on the 31st.
 */
const lengths = [
  ['2026-01-01', '2026-12-31', '1년 · 365일'],
  ['2026-01-15', '2026-04-14', '3개월 · 90일'],
  ['2026-01-01', '2027-06-30', '546일'],
  ['2026-01-01', '2026-01-30', '30일'],
] as const
for (const [start, end, text] of lengths)
  test(`from ${start} to ${end} a planner is ${text} long`, () => expect(plannerLengthText({ start, end })).toBe(text))

test('a start that is moved past the end takes the end along', () => {
  const draft = { ...firstRunDraft([], new Date()), start: '2026-03-01', end: '2026-03-10' }
  // The end on 2026-03-10 equals the first new start, so it stays. The second start lies past it,
  // so the old distance of 9 days is added to 2026-04-01.
  expect([withStart(draft, '2026-03-10').end, withStart(draft, '2026-04-01').end]).toEqual(['2026-03-10', '2026-04-10'])
})

test('no drawing jumps, also not where its loop begins again', () => {
  // Compares samples 0.01 s apart over 20 s, which spans the restart of both loops several times
  // (3.6 s and 7.5 s long).
  const biggestStep = (loop: (seconds: number) => number) =>
    Math.max(...Array.from({ length: 2000 }, (_, at) => Math.abs(loop((at + 1) / 100) - loop(at / 100))))
  // The limits are per 0.01 s. The steepest stretch of painting is the wipe, where all 21 cells go
  // within 0.45 s, so its limit is far wider than the even pace of about 0.04 cells needs.
  expect([biggestStep(turnPhase) < 0.02, biggestStep(paintedCells) < 0.8]).toEqual([true, true])
})
