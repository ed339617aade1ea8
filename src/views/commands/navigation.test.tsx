import { expect, test } from 'vitest'
import { pickerOpen, plannerPickerStore } from '../../book/shelf/planner-picker.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, plannerWith } from '../../store/testing.ts'
import { galleryListOpen, galleryOpenStore } from '../../ui/state/gallery.ts'
import { runCommand } from './run.ts'

test.each([
  ['nav.flip', { delta: 1 }],
  ['nav.today', {}],
  ['nav.kind', { kind: 'daily' }],
  ['book.activate', { id: bookEntry(1).id }],
] as const)('the page that %s asks for is seen, also below the list of all pages or the shelf', async (name, args) => {
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  galleryOpenStore.setState({ open: true })
  plannerPickerStore.setState({ open: true })
  await runCommand(name, args as never)
  expect([galleryListOpen(), pickerOpen()]).toEqual([false, false])
})
