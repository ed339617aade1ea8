/*
 * Checks that the tour flags of a device survive being stored, that damaged values fall back to
 * defaults, and which offer a launch makes. The cases start from `none`, the flags read from an
 * empty record, and change only the fields they are about. Stored flags pass through JSON before
 * they are read again, so the reader meets plain data as it would from storage.
 */
import { expect, test } from 'vitest'
import type { DayKey } from '../../records/types.ts'
import { type DeviceFlags, guideTourDecision, readGuideTourFlags, writeGuideTourFlags } from './flags.ts'

/**
 * A fixed day, since the reader puts it in place of a stored day that is not valid.
 */
const today = '2026-09-29' as DayKey
/**
 * What an empty record reads as: null for the fields that can be undecided, 0 for `resumeAsks` and
 * false for the two hints of `weeklyHint` and `railFolded`.
 */
const none = readGuideTourFlags({}, today)
/**
 * The writer marks a key for removal with `undefined`, and JSON drops such keys, so the result
 * holds only what would stay stored.
 */
const stored = (change: Partial<DeviceFlags>) => JSON.parse(JSON.stringify(writeGuideTourFlags(change)))

test('flags come back as they were written, and those at their default take no key', () => {
  const ret = { book: 'A', kind: 'monthly', day: today, week: today, front: null, slot: 2 } as const
  // `onboardingDone: false` matters here: for this field false is an answer and differs from null,
  // so the writer has to keep it, while a false `weeklyHint` loses its key and is read back as
  // false all the same.
  const flags: DeviceFlags = { ...none, onboardingDone: false, status: 'running', step: 'daily.paint', ret, version: 2 }
  expect(readGuideTourFlags(stored(flags), today)).toEqual(flags)
  // Null, 0 and false all turn into `undefined` on writing, so nothing is left.
  expect(stored(none)).toEqual({})
})

test('damaged flags are defaults, but a way back with a bad day still names its planner', () => {
  // Each value fails in its own way: a string is no boolean, 7 is no status, -2 is raised to 0,
  // and an empty array is no way back.
  const damaged = { onboardingDone: 'yes', 'guideTour.status': 7, 'guideTour.resumeAsks': -2, 'guideTour.return': [] }
  expect(readGuideTourFlags(damaged, today)).toEqual(none)
  // February has no 31st and `soon` is no day, so both become `today`. The kind `home` is read as
  // `monthly`, and the absent `front` and `slot` become null and 0.
  const old = { book: 'A', kind: 'home', day: '2026-02-31', week: 'soon' }
  expect(readGuideTourFlags({ 'guideTour.return': old }, today).ret).toEqual({
    book: 'A',
    kind: 'monthly',
    day: today,
    week: today,
    front: null,
    slot: 0,
  })
})

/**
 * The flags in a row are laid over a device whose first run has ended and which has stored nothing
 * else. So the empty row has a null status, which counts as owed and comes back as `due`. In the
 * `news` row the version is null, which counts as 1 and is below `GUIDE_TOUR_VERSION`. Two earlier
 * asks still allow a resume; with three the status turns to `skipped`.
 */
const decisions: [name: string, flags: Partial<DeviceFlags>, userBook: boolean, action: unknown, status: unknown][] = [
  ['nothing before the first run has ended', { onboardingDone: false, status: 'due' }, true, null, 'due'],
  ['nothing with the sample alone', { status: 'due' }, false, null, 'due'],
  ['the intro when it is owed', {}, true, 'intro', 'due'],
  ['to go on after an interruption', { status: 'running', resumeAsks: 2 }, true, 'resume', 'running'],
  ['no more after three times', { status: 'running', resumeAsks: 3 }, true, null, 'skipped'],
  ['what is new after an older tour', { status: 'done' }, true, 'news', 'done'],
  ['nothing after the newest', { status: 'done', version: 2 }, true, null, 'done'],
]
// The row is spread last so that its own `onboardingDone: false` wins over the true set here.
for (const [name, flags, userBook, action, status] of decisions)
  test(`a launch offers ${name}`, () =>
    expect(guideTourDecision({ ...none, onboardingDone: true, ...flags }, userBook)).toEqual({ action, status }))
