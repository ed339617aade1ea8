/*
 * Runs real edits on a store held in memory and pins down what counts as one undo step. Most tests
 * begin a task, type or rub out text, let the cleanup remove blank lines, and then undo to see
 * which step comes off. The typing scope marks the field being written, and the cleanup follows
 * once that field is left, so the order of these calls is part of what is tested. The undo labels
 * show which step is on top.
 */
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
  // The clock stands at 0 and nothing handed to `after` ever runs, so no delayed work can
  // interfere with a test.
  const store = createPlannerStore({ now: () => 0, after: () => () => {} })
  store.useMemoryBook(entry, emptyPlannerData())
  return store
}

const day = '2026-03-02'

test('an empty task line that tidies itself away leaves the steps below usable', () => {
  const store = memoryStore()
  store.setComment(day, '비')
  const task = store.addTask(day, 0)
  expect(store.getState()).toMatchObject({ undoLabel: '할 일' })
  store.cleanupTasks(day)
  // The blank line takes its own step along: the comment's step is on top again, and there is
  // nothing to redo.
  expect(store.getState()).toMatchObject({ canUndo: true, undoLabel: 'COMMENT', canRedo: false })
  expect(store.getState().day(day).tasks).toEqual([])
  // Writing to the removed task must add no step, or the undo below would not reach the comment.
  store.setTaskText(day, task, 'gone')
  expect(store.undo()).toBe(true)
  expect(store.getState().day(day).comment).toBe('')
})

test('lines that were begun one after the other and left blank use up no undo, and do not come back', () => {
  const store = memoryStore()
  const task = store.addTask(day, 0)
  // The new line is added first and then passed to the cleanup, which spares it and removes the
  // blank one before it. After rows 3, 5 and 4 only the last is left, for the next cleanup.
  const beginLines = () => [3, 5, 4].forEach((row) => store.cleanupTasks(day, store.addTask(day, row)))
  store.setTaskText(day, task, '우유')
  store.setMark(day, task, 1)
  beginLines()
  store.setMark(day, task, 2)
  store.cleanupTasks(day)
  // One undo goes from mark 2 to mark 1, so the three blank lines in between left no step behind.
  store.undo()
  expect(store.getState().day(day).tasks).toMatchObject([{ text: '우유', mark: 1 }])
  beginLines()
  store.cleanupTasks(day)
  store.undo()
  expect(store.getState().day(day).tasks).toMatchObject([{ text: '우유', mark: 0 }])
})

test('a task whose text was rubbed out is deleted, and undo brings it back', () => {
  const store = memoryStore()
  const task = store.addTask(day, 0)
  const write = (text: string) => {
    // The scope is closed before the cleanup, as when a person leaves the field.
    store.setTypingScope(`t|${day}|${task}`)
    store.setTaskText(day, task, text)
    store.setTypingScope(null)
    store.cleanupTasks(day)
  }
  write('차 마시기')
  write('')
  expect(store.getState()).toMatchObject({ undoLabel: '할 일 지우기' })
  store.undo()
  expect(store.getState().day(day).tasks).toMatchObject([{ id: task, text: '차 마시기' }])
})

test('undo brings back a task that was rubbed out before another line was begun, whether the caret still stands there or not', () => {
  // Runs once with the caret still in the second line and once after it has left.
  for (const isLeft of [false, true]) {
    const store = memoryStore()
    const task = store.addTask(day, 0)
    store.setTaskText(day, task, '차 마시기')
    store.setTypingScope(`t|${day}|${task}`)
    store.setTaskText(day, task, '')
    const next = store.addTask(day, 1)
    store.setTypingScope(`t|${day}|${next}`)
    store.cleanupTasks(day, next)
    if (isLeft) {
      store.setTypingScope(null)
      store.cleanupTasks(day)
    }
    expect(store.getState()).toMatchObject({ undoLabel: '할 일 지우기' })
    store.undo()
    const [first, ...others] = store.getState().day(day).tasks
    expect(first).toMatchObject({ id: task, text: '차 마시기' })
    // Undo restores the first task without touching the blank second line: it stays while the
    // caret is in it, and is absent if it was already tidied away.
    expect(others.map(({ id }) => id)).toEqual(isLeft ? [] : [next])
    store.redo()
    // Redo empties the first task again, and this cleanup clears whatever blank line remains, so
    // both runs meet in the same state.
    store.cleanupTasks(day)
    expect(store.getState().day(day).tasks).toEqual([])
    store.undo()
    expect(store.getState().day(day).tasks).toMatchObject([{ id: task, text: '차 마시기' }])
  }
})

test('a task with details stays when its text is rubbed out', () => {
  const store = memoryStore()
  const task = store.addTask(day, 0)
  store.setTaskText(day, task, '차 마시기')
  store.setDetail(day, task, '우롱차, 85도')
  store.setTaskText(day, task, '')
  store.cleanupTasks(day)
  // Details alone keep the line, even with an empty text.
  expect(store.getState().day(day).tasks).toMatchObject([{ id: task, text: '', dt: '우롱차, 85도' }])
})

test('writing one task line is one step from its first letter to the next field', () => {
  const store = memoryStore()
  const task = store.addTask(day, 2, 4)
  store.setTypingScope(`t|${day}|${task}`)
  for (const text of ['차', '차 마', '차 마시기']) store.setTaskText(day, task, text)
  store.setTypingScope(null)
  store.setComment(day, '맑음')
  expect(store.getState().day(day)).toMatchObject({
    comment: '맑음',
    tasks: [{ id: task, text: '차 마시기', cat: 4, row: 2 }],
  })
  store.undo()
  expect(store.getState().undoLabel).toBe('할 일')
  store.undo()
  expect(store.getState()).toMatchObject({ canUndo: false, canRedo: true, redoLabel: '할 일' })
  // The second undo takes back the three texts and the adding of the line together, and the day's
  // record goes with them.
  expect(store.getState().data.days).toEqual({})
})

test('what the settings window changes while a field is being written is a step of its own', () => {
  const store = memoryStore()
  const saved = store.addLibraryDDay('시험', '2026-05-01')
  store.setTypingScope('comment')
  store.setComment(day, '비')
  const others: [step: string, run: () => void][] = [
    ['D-day', () => ['소', '소풍'].forEach((title) => store.editLibraryDDay(saved, { title }))],
    ['설정', () => store.setCarry('missed', true)],
    ['설정', () => store.setGroupPens(false)],
    ['형광펜', () => store.updateCategory(0, { name: '숲' })],
  ]
  for (const [label, run] of others) {
    run()
    store.setComment(day, `비 ${label}`)
    // The first undo removes only the comment typed after the change, the second the change
    // itself, so typing on in the same scope does not join the earlier comment step.
    store.undo()
    expect(store.getState().undoLabel).toBe(label)
    store.undo()
    expect(store.getState()).toMatchObject({ undoLabel: 'COMMENT' })
  }
  expect(store.getState().day(day).comment).toBe('비')
})
