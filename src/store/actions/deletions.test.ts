/*
 * Deletes a month event and undoes that, then deletes a link on the same day and undoes that as
 * well. The second undo has to bring back the link and leave the restored event alone, so both
 * kinds of deletion must be steps of the one history.
 */
import { expect, test } from 'vitest'
import { storedDayLinks } from '../../core/links/day-links.ts'
import { findMonthEvent } from '../../core/monthly/events.ts'
import { bookId, loadedStore, plannerWith } from '../testing.ts'

const book = bookId(1)
const day = '2026-03-02'

test('the undo keys bring back a deleted event or link before they touch anything older', async () => {
  const { store } = await loadedStore([plannerWith('')])
  const data = () => store.getState().data
  const undoByKey = () => store.undo()
  const trip = store.monthEvents.event(book, { text: '여행', s: day })!
  store.setDayLink(book, day, 'daily', 0, 'https://example.org')
  store.monthEvents.event(book, { id: trip, text: '', s: day })
  undoByKey()
  expect(findMonthEvent(data(), trip)?.text).toBe('여행')
  store.setDayLink(book, day, 'daily', 0, '')
  undoByKey()
  expect([storedDayLinks(data(), day)?.length, findMonthEvent(data(), trip)?.text]).toEqual([1, '여행'])
})
