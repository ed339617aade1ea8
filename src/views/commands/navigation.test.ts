/*
 * Checks that turning a page or going to today closes the list of all pages, which would otherwise
 * hide the page asked for, by running each command with that list open.
 */
import { expect, test } from 'vitest'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, plannerWith } from '../../store/testing.ts'
import { galleryListOpen, galleryOpenStore } from '../../ui/state/gallery.ts'
import { runCommand } from './run.ts'

test.each([
  ['nav.flip', { delta: 1 }],
  ['nav.today', {}],
] as const)('the page that %s asks for is seen, also while all pages are listed', async (name, args) => {
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  galleryOpenStore.setState({ open: true })
  await runCommand(name, args as never)
  expect(galleryListOpen()).toBe(false)
})
