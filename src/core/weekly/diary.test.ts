/*
 * Checks how a week's diary is read from the stored records and which record an edit would store.
 * Reading is tested on a week that spans two monthly namespaces; writing goes through a table of
 * cases, each with a record before, one change and the record expected after it. Nothing is stored
 * by the tests: writeWeekDiary returns the new record, or null when there is nothing to write.
 */
import { expect, test } from 'vitest'
import type { ExtBag, ExtRecord } from '../records/types.ts'
import { type DiaryChange, weekDiaryDays, writeWeekDiary } from './diary.ts'

const NOW = '2026-03-05T00:00:00Z'
const day = '2026-03-05'
const bag = (record: ExtRecord): { ext: ExtBag } => ({ ext: { 'wdia-2026-03': { [day]: record } } })

test('a week over the end of a month reads both months, and keeps its own line under its Monday', () => {
  // "hail" is no known weather and 9 is more than five stars, so they are read as null and 0 while
  // the texts beside them survive.
  const ext: ExtBag = {
    'wdia-2026-03': { '2026-03-31': { text: '비', wx: 'hail' }, 'w:2026-03-30': { line: '봄', star: 9 } },
    'wdia-2026-04': { '2026-04-01': { text: '꽃', mood: 'calm' } },
  }
  // The week starts on Sunday 29 March, ISO weekday 7, so its Monday is (8 - 7) % 7 = 1 day later.
  // The week's line thus lies under 30 March, in March's namespace.
  const { days, week } = weekDiaryDays({ ext }, '2026-03-29')
  expect(days.map((entry) => [entry.text, entry.wx, entry.mood])).toEqual([
    ['', null, null],
    ['', null, null],
    ['비', null, null],
    ['꽃', null, 'calm'],
    ...Array.from({ length: 3 }, () => ['', null, null]),
  ])
  expect(week).toEqual({ key: 'w:2026-03-30', ns: 'wdia-2026-03', line: '봄', star: 0 })
})

/**
 * A null after means that nothing is to be written; an empty record still is, since it clears a
 * field. The emoji take two UTF-16 units each, so 300 of them show that characters are counted,
 * not units. Zero stars equal a missing value and change nothing, yet after 2 they are stored as
 * 0.
 */
const writes: [name: string, before: ExtRecord, change: Omit<DiaryChange, 'day'>, after: ExtRecord | null][] = [
  ['cuts a long text', {}, { field: 'text', value: '😀'.repeat(301) }, { text: '😀'.repeat(300) }],
  [
    'takes no more from a text that is too long since earlier days than its person does',
    { text: '😀'.repeat(310) },
    { field: 'text', value: '😀'.repeat(309) },
    { text: '😀'.repeat(309) },
  ],
  ['leaves the same text', { text: 'a' }, { field: 'text', value: 'a' }, null],
  [
    'clears an empty text and keeps what it does not know',
    { text: 'a', later: 1 },
    { field: 'text', value: null },
    { later: 1 },
  ],
  ['clears the weather that is chosen again', { wx: 'sun' }, { field: 'wx', value: 'sun' }, {}],
  ['refuses a weather that there is not', {}, { field: 'wx', value: 'hail' }, null],
  ['takes no stars from none', {}, { field: 'star', value: 0 }, null],
  ['takes five stars at most', {}, { field: 'star', value: 6 }, null],
  ['keeps no stars as a choice', { star: 2 }, { field: 'star', value: 0 }, { star: 0 }],
]
for (const [name, before, change, after] of writes)
  test(`an edit ${name}`, () => {
    // Without a fourth argument the stored value counts as what the person saw, so choosing "sun"
    // over "sun" clears it.
    const written = writeWeekDiary(bag(before), { day, ...change }, NOW)
    expect(written).toEqual(after && { ns: 'wdia-2026-03', id: day, f: { ...after, t: NOW } })
  })
