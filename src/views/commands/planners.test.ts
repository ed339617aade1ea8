import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import type { Bridge } from '../../bridge/contract.ts'
import { useBridge } from '../../bridge/current.ts'
import { dateStyleOf } from '../../core/calendar/date-style.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, plannerWith } from '../../store/testing.ts'
import { runCommand } from './run.ts'

const disk = new Map<string, string>()
/** The file that a person chooses next; null for a dialog that they close. */
let chosen: { name: string; text: string } | null = null

useBridge({
  shell: {
    saveTextFile: async (name: string, text: string) => (disk.set(name, text), { ok: true, path: `/d/${name}`, name }),
    openTextFile: async () => (chosen ? { ok: true, ...chosen } : { ok: false, canceled: true }),
    readBackupBook: async (day: string) => disk.get(day) ?? null,
  },
} as unknown as Bridge)

afterAll(() => useBridge(null))
beforeEach(() => plannerStore.useMemoryBook(bookEntry(1, { name: '여행' }), plannerWith('하나')))

test('a planner goes into a file and comes back from it, or from a backup, beside the first', async () => {
  const saved = await runCommand('data.export')
  expect(saved).toMatchObject({ ok: true, message: expect.stringMatching(/^Quillmoor 백업 - 여행 .*\.json$/) })
  expect(await runCommand('data.import')).toEqual({ ok: false, message: '' })
  chosen = { name: saved.message!, text: disk.get(saved.message!)! }
  expect(await runCommand('data.import')).toEqual({ ok: true, value: '여행 (백업)' })
  disk.set('2026-03-01_081530', chosen.text)
  const backup = { id: bookEntry(1).id, name: '여행' }
  expect(await runCommand('data.importBackup', { ...backup, day: '2026-03-01_081530' })).toEqual({
    ok: true,
    value: '여행 (2026-03-01 08:15:30 백업)',
  })
  expect(plannerStore.getState()).toMatchObject({
    data: { prefs: { mottoText: '하나' } },
    library: { books: { length: 3 } },
  })

  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  chosen = { name: 'a.json', text: '{"days":4}' }
  for (const result of [runCommand('data.import'), runCommand('data.importBackup', { ...backup, day: 'x' })])
    expect(await result).toEqual({ ok: false, message: expect.stringMatching(/백업/) })
  expect(plannerStore.getState().library.books).toHaveLength(3)
  expect(warned).toHaveBeenCalledTimes(1)
  warned.mockRestore()
})

test('a planner is made as it was arranged, with the chosen pens, and members that do not fit are left out', async () => {
  const wish = { name: ' 봄 ', start: '2026-03-01', end: '2026-02-01', cover: 2 }
  const plan = { base: Array(7).fill('tasks'), off: [7], w: 'both', m: 'todo', inserts: [] }
  const penSet = { id: 'P', name: '둘', pens: [{ name: '빨강', hex: 'ff0000', counts: true }] }
  expect(await runCommand('book.create', { ...wish, plan, penSet, coverExt: 'x' })).toMatchObject({ ok: true })
  const { data, activeBook } = plannerStore.getState()
  expect(activeBook()).toMatchObject({ name: '봄', end: activeBook()!.start })
  expect(data.prefs.categories).toEqual([{ id: 0, name: '빨강', hex: 'FF0000', counts: true }])
  expect(Object.keys(data.ext).sort()).toEqual(['layout', 'looks', 'pen-set-state', 'pen-sets'])
  expect(await runCommand('book.create', { ...wish, name: ' ' })).toMatchObject({ ok: false })

  await runCommand('book.create', { ...wish, preset: 'holiday', weekendIncluded: false })
  expect(plannerStore.getState().data.ext).toEqual({ layout: { weekend: { hide: [6, 7] } } })
})

test('a new look of dates and days leaves what was written undoable', async () => {
  plannerStore.setTheme('2026-03-02', 3)
  plannerStore.setComment('2026-03-03', '비')
  expect(await runCommand('prefs.dateStyle.set', { style: 'dots' })).toEqual({ ok: true })
  expect(await runCommand('theme.resetDays')).toEqual({ ok: true })
  const { data, undoLabel } = plannerStore.getState()
  expect([dateStyleOf(data), Object.keys(data.days), undoLabel]).toEqual(['dots', ['2026-03-03'], 'COMMENT'])
  expect(plannerStore.undo()).toBe(true)
  expect([dateStyleOf(plannerStore.getState().data), plannerStore.getState().data.days]).toEqual(['dots', {}])
})
