/*
 * Walks the welcome's state functions through whole routes: making a first planner, adding
 * another, and joining a group whose planner arrives late. Each move returns a new state that is
 * fed into the next call, while the shelf is passed in by hand, so a test swaps `bare` for `owned`
 * to show that a planner has come. Time is passed in too, which lets the waiting limit be tested
 * without a timer.
 */
import { expect, test } from 'vitest'
import type { BookEntry } from '../records/types.ts'
import { firstRunDraft, firstRunDraftName, monthsEnd } from './draft.ts'
import {
  firstRunBackAction,
  firstRunCreateAnother,
  firstRunCreated,
  firstRunFinishMode,
  firstRunGoTo,
  firstRunInitial,
  firstRunJoin,
  firstRunJoined,
  firstRunNextAction,
  firstRunNextStep,
  firstRunShowsSkip,
  firstRunStopWaiting,
} from './steps.ts'

/**
 * The last day of January makes month arithmetic meet a shorter month.
 */
const now = new Date(2025, 0, 31, 9)
const time = now.getTime()
/**
 * The name doubles as the id, so names must differ within a shelf wherever books are looked up by
 * id.
 */
const book = (name: string, cover: number, more = {}): BookEntry => ({
  id: name,
  name,
  cover,
  start: '',
  created: '',
  ...more,
})
const sample = book('내 플래너', 0, { isSample: true })
const bare = { books: [sample], activeId: null }
/**
 * The sample holds the first name and colour 0, the own book the second name and colour 1. Once an
 * own book exists both count, so the next draft gets number 3 and colour 2.
 */
const owned = { books: [book('내 플래너 2', 1), sample], activeId: null }

test('a draft takes the first free name and colour, for which a sample alone does not count', () => {
  const first = firstRunDraft(bare.books, now)
  expect(first).toMatchObject({ name: '내 플래너', cover: 0, start: '2025-01-31', hasEnd: false, end: '2026-01-30' })
  expect(firstRunDraft(owned.books, now)).toMatchObject({ name: '내 플래너 3', cover: 2 })
  // A blank name falls back to the placeholder, and 40 characters are cut to 30.
  expect([' ', '가'.repeat(40)].map((name) => firstRunDraftName({ ...first, name }))).toEqual([
    '내 플래너',
    '가'.repeat(30),
  ])
  // One month on from 31 January is held to 28 February, and the last day of the period is the day
  // before that.
  expect(monthsEnd('2025-01-31', 1)).toBe('2025-02-27')
})

test('the pages that teach are reached only through a planner', () => {
  const form = firstRunGoTo(firstRunInitial(bare, time), bare, 'planner')!
  expect([firstRunGoTo(form, bare, 'turn'), firstRunNextStep(form), firstRunShowsSkip(form, bare)]).toEqual([
    null,
    null,
    false,
  ])
  expect(firstRunNextAction(form, time)).toEqual({ type: 'create' })
  // The end is one day before the start, so the draft is invalid and there is no action.
  expect(firstRunNextAction({ ...form, draft: { ...form.draft, hasEnd: true, end: '2025-01-30' } }, time)).toBeNull()

  const created = firstRunCreated(form, 'A')
  expect([created.step, firstRunShowsSkip(created, owned)]).toEqual(['turn', true])
  // Going to the planner page first resets its mode to "existing"; only then does asking for
  // another open the form, whose way back is a cancel.
  const again = firstRunCreateAnother(firstRunGoTo(created, owned, 'planner')!, owned, time)
  expect(firstRunBackAction(again, owned, false)).toEqual({ type: 'cancelExtra' })
})

test('after a join the group’s planner is waited for, until it comes or half a minute is over', () => {
  const joining = firstRunJoin(firstRunInitial(bare, time))
  expect([true, false].map((merging) => firstRunBackAction(joining, bare, merging))).toEqual([
    null,
    { type: 'leaveJoin' },
  ])
  expect(firstRunJoined(joining, owned, 'restore', time).ready).toBe('restored')

  const joined = firstRunJoined(joining, bare, 'join', time)
  // The page before "turn" is the planner form, which is closed while the group's planner is
  // awaited.
  expect(firstRunBackAction(joined, bare, false)).toBeNull()
  const waiting = firstRunGoTo(joined, bare, 'ready')!
  // The limit is inclusive: at exactly 30,000 ms the offer of a new planner appears.
  expect([29_999, 30_000].map((ms) => firstRunNextAction(waiting, time + ms))).toEqual([null, { type: 'newPlanner' }])
  expect(firstRunFinishMode(bare, { inGroup: true, merging: false })).toBe('wait')
  expect(firstRunNextAction(firstRunStopWaiting(waiting, owned), time)).toEqual({ type: 'finish' })
})
