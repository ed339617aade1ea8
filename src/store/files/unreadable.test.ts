import { expect, test } from 'vitest'
import { createKernel } from '../kernel.ts'
import { bookEntry, Folder, handClock, plannerWith } from '../testing.ts'
import { createBooks } from './books.ts'
import { createSaving } from './save.ts'

// The store never opens such a planner; the writer is the last to stand between a mistake there and the only copy of the file.
test('nothing is written over the file of a planner that could not be read, however it is saved', async () => {
  const folder = new Folder()
  const entry = bookEntry(1)
  const kernel = createKernel(handClock().surroundings)
  kernel.adapter = folder
  const { saving, writer } = createSaving(kernel)
  const books = createBooks(kernel, writer)
  books.open(
    { entry, data: plannerWith('new'), missing: false, outdated: null },
    { books: [entry], sampleSeeded: true },
  )
  books.noteFailure({ what: 'book', bookId: entry.id, error: 'damaged', quarantined: null })

  saving.scheduleSave()
  saving.saveWithoutWaiting()
  await saving.saveNow()
  expect(folder.log).toEqual(['write library', 'write library'])
})
