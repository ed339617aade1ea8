/*
 * Checks that an edit ends before its planner is left, both for a switch to an existing book and
 * for a new one. A listener stands in for a field that hands over its last letters when the edit
 * key changes, and the text must land in the first book's file.
 */
import { expect, onTestFinished, test } from 'vitest'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText, parseBookText } from '../../core/records/planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, bookId, Folder, plannerWith } from '../../store/testing.ts'
import { beginEdit, editStore, endEdit, onEditKeyChange } from '../../ui/state/editing.ts'
import { endEditWithPlanner } from './leaving.ts'

const day = '2026-03-02'

test.each([
  ['opened', () => plannerStore.activate(bookId(2))],
  ['made', () => plannerStore.createBook({ name: '새 플래너', start: new Date(2026, 2, 1) })],
])('what a field hands over at its end stays in its planner when another is %s', async (_, leave) => {
  const folder = new Folder()
  const books = [bookEntry(1), bookEntry(2)]
  for (const { id } of books) folder.files.set(id, bookToText(plannerWith('')))
  folder.files.set('library', libraryToText({ books, activeID: bookId(1), sampleSeeded: true }))
  await plannerStore.load(folder)
  const stops = [endEditWithPlanner(), onEditKeyChange((left) => left && plannerStore.setComment(day, '마지막 글자'))]
  onTestFinished(() => {
    for (const stop of stops) stop()
    plannerStore.useMemoryBook(bookEntry(1), plannerWith(''))
  })

  beginEdit('comment')
  await leave()
  expect(editStore.getState().key).toBeNull()
  // The edit is over by now. Ending it once more must not hand the text to the planner that is
  // open, whose day has to stay unwritten.
  endEdit()
  expect(parseBookText(folder.files.get(bookId(1))!).days[day]?.comment).toBe('마지막 글자')
  expect(plannerStore.getState().data.days[day]).toBeUndefined()
})
