/*
 * Checks the repeat draft by round trips: a stored rule becomes a draft, setters change it, and
 * the rule built from it is compared.
 */
import { expect, test } from 'vitest'
import { isValidRepeatRule } from '../repeats/rules.ts'
import {
  draftFromRepeatRule,
  repeatRuleFromDraft,
  setDraftKind,
  setDraftStart,
  setDraftWeekdays,
} from './repeat-draft.ts'

const [monday, thursday] = ['2026-03-02', '2026-04-16']

test('every two weeks starts where it is due next, until a start is picked', () => {
  // An unreadable rule gives an empty draft, so the weekday is seeded from the anchor, a Thursday:
  // 4.
  const draft = setDraftKind(draftFromRepeatRule('nonsense', monday), 'biweekly', thursday, monday)
  expect(repeatRuleFromDraft(draft, monday)).toEqual({ freq: 'weekly', on: [4], every: 2, start: '2026-03-05' })
  expect(setDraftWeekdays(draft, [4, 2], monday).start).toBe('2026-03-03')
  // A picked start stays even off the chosen weekday: 12 March is a Thursday.
  expect(setDraftWeekdays(setDraftStart(draft, '2026-03-12'), [2], monday).start).toBe('2026-03-12')
  expect(repeatRuleFromDraft(setDraftWeekdays(draft, [], monday), monday)).toBeNull()
})

test('an edit keeps start, end and what the editor does not know, and the days of a kind that was tried', () => {
  const stored = { freq: 'weekly', on: [3], every: 2, start: '2025-01-01', end: '2027-01-01', auto: false, later: 1 }
  const draft = draftFromRepeatRule(stored, monday)
  // The monthly list is empty, so 16 comes from the anchor's date.
  const monthly = setDraftKind({ ...draft, auto: true }, 'monthly', thursday, monday)
  expect(repeatRuleFromDraft(monthly, monday)).toEqual({
    freq: 'monthly',
    on: [16],
    start: '2025-01-01',
    end: '2027-01-01',
    later: 1,
  })
  const back = setDraftKind({ ...monthly, auto: false }, 'biweekly', thursday, monday)
  expect(repeatRuleFromDraft(back, monday)).toEqual(stored)
  // This start lies past the stored end, so the end moves up to it.
  expect(isValidRepeatRule(repeatRuleFromDraft(setDraftStart(draft, '2028-01-01'), monday))).toBe(true)
})
