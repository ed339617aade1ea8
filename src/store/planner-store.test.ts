import { expect, test } from 'vitest'
import { emptyPlannerData } from '../core/records/planner.ts'
import type { BookEntry } from '../core/records/types.ts'
import { createPlannerStore } from './planner-store.ts'

const entry: BookEntry = {
  id: 'A0000000-0000-4000-8000-000000000001',
  name: '봄',
  start: '2026-03-01T00:00:00Z',
  created: '2026-03-01T00:00:00Z',
  cover: 0,
}

function memoryStore() {
  const store = createPlannerStore({ now: () => 0, after: () => () => {} })
  store.useMemoryBook(entry, emptyPlannerData())
  return store
}

test('typing in one field is one step, tidying up joins it, and what tidied itself away leaves the steps below usable', () => {
  const store = memoryStore()
  const write = (motto: string) => store.stepEdit('다짐', (data) => void (data.prefs.mottoText = motto), true)
  store.stepEdit('기본 컬러', (data) => void (data.prefs.defaultTheme = 3))
  store.setTypingScope('motto')
  write('a')
  write('ab')
  expect(store.getState()).toMatchObject({ canUndo: true, undoLabel: '다짐' })
  store.stepCleanup((data) => void delete data.prefs.mottoText)
  expect(store.getState().undoLabel).toBe('기본 컬러')
  expect(store.undo()).toBe(true)
  expect(store.getState().data.prefs.defaultTheme).toBe(0)
  expect(store.redo()).toBe(true)
  expect(store.getState().data.prefs.defaultTheme).toBe(3)
})
