/*
 * Checks how a planner leaves as a backup file and comes back, and how its statistics are counted.
 * Text passes through readBackupText, which answers null for what is no planner, and
 * importBackupBook then adds the result to the shelf as a new planner and opens it. The tests
 * share plannerStore, so they read the outcome from its state after the import has been awaited.
 */
import { beforeEach, expect, test } from 'vitest'
import { emptyDay } from '../../core/records/day.ts'
import { bookToText } from '../../core/records/planner.ts'
import { backupLabel } from '../../core/settings/file-texts.ts'
import { backupFileName, backupNameFromFile, importBackupBook, readBackupText } from './backups.ts'
import { plannerStore } from '../planner-store.ts'
import { bookStats } from '../summaries/stats.ts'
import { bookEntry, plannerWith } from '../testing.ts'

// The shelf starts each test with one planner called 여행; the name clash and the count of two below
// rest on it.
beforeEach(() => plannerStore.useMemoryBook(bookEntry(1, { name: '여행' }), plannerWith('하나')))

/**
 * The ending matches in either case, and a copy number or a count after the date is dropped. Null
 * comes from a missing prefix as well as from a name that is empty once the date is cut.
 */
const files: [file: string, name: string | null][] = [
  ['Quillmoor 백업 - 여행 2026-03-01.json', '여행'],
  ['Quillmoor 백업 - 여행 2026-03-01 (2).JSON', '여행'],
  ['Plumeleaf 백업 - 나의 2026-01-05 3.backup', '나의'],
  ['Quillmoor 백업 - 2026-03-01.json', null],
  ['여행.json', null],
]
for (const [file, name] of files)
  test(`the file "${file}" holds ${name ?? 'a planner without a name'}`, () =>
    expect(backupNameFromFile(file)).toBe(name))

test('names of backups can be file names, and their folders read as times', () => {
  expect(backupFileName('봄/여름: "25"', new Date(2026, 2, 1))).toBe('Quillmoor 백업 - 봄-여름- -25- 2026-03-01.json')
  expect([backupLabel('2026-03-01_081530'), backupLabel('2026-03-01')]).toEqual(['2026-03-01 08:15:30', '2026-03-01'])
})

test('a planner comes back from its file under a name of its own, from its first written day', async () => {
  const text = bookToText(
    plannerWith('둘', (data) => {
      // Import strips st and sm from tasks, so the task expected below lacks them.
      data.days['2026-02-03'] = { ...emptyDay(), tasks: [{ id: 'a', text: '차', mark: 0, row: 0, st: 'x', sm: 1 }] }
    }),
  )
  expect(await importBackupBook(readBackupText(text)!, 'Quillmoor 백업 - 여행 2026-03-01.json')).toBe('여행 (백업)')
  const { data, library } = plannerStore.getState()
  expect(library.books).toHaveLength(2)
  expect(data.prefs.mottoText).toBe('둘')
  expect(data.days['2026-02-03']!.tasks).toEqual([{ id: 'a', text: '차', mark: 0, row: 0 }])
  // The text carries no book entry, so the start is the earliest of the written days and today.
  expect(new Date(plannerStore.getState().activeBook()!.start)).toEqual(new Date(2026, 1, 3))
})

test('a diary, whose days have no records, comes back with its first page', async () => {
  const page = { k: 'diary', at: 'd:2026-01-05', pos: 'before', t: '1', text: '첫눈' }
  const diary = plannerWith('일기', (data) => void (data.ext['ins-2026-01'] = { A: page }))
  await importBackupBook({ data: diary }, 'diary.json')
  expect(new Date(plannerStore.getState().activeBook()!.start)).toEqual(new Date(2026, 0, 5))
})

const others: [name: string, text: string][] = [
  ['broken JSON', '{"days":{'],
  ['a list', '[]'],
  ['an empty object', '{}'],
  ['the list of planners', '{"books":[],"sampleSeeded":true}'],
  ['days that are no table', '{"days":4}'],
]
for (const [name, text] of others) test(`${name} is no backup`, () => expect(readBackupText(text)).toBeNull())

test('statistics count what stands on the days, with the pens that are there', () => {
  const data = plannerWith('하나', (draft) => {
    // Six cells of pen 1 make the 60 minutes; the two cells of pen 99, which is not among the
    // pens, add nothing.
    const slots = emptyDay().slots.map((_, slot) => (slot < 6 ? 1 : slot < 8 ? 99 : -1))
    draft.days['2026-03-02'] = { ...emptyDay(), slots, tasks: [{ id: 'a', text: '차', mark: 0, cat: 1 }], theme: 2 }
    draft.days['2026-03-03'] = { ...emptyDay(), comment: '비' }
    // A day off alone makes no record, so this date is absent from recordKeys.
    draft.days['2026-03-04'] = { ...emptyDay(), dayOff: true }
    draft.ext.skip = { '2026-03-05': {} }
  })
  expect(bookStats(data, bookEntry(1))).toMatchObject({
    tasks: 1,
    paintedMinutes: 60,
    customThemeDays: 1,
    penUsage: { 1: { cells: 6, tasks: 1 }, 0: { cells: 0, tasks: 0 } },
    recordKeys: ['2026-03-02', '2026-03-03'],
    hiddenKeys: ['2026-03-05'],
  })
})
