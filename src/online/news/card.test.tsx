/*
 * Checks when a news card may be asked for, and which action a key gets for each place of the
 * focus. The first part runs `takeNewsTurn` against the real stores with a stubbed `open`, so a
 * call of that spy stands for a card used up. The second part calls `newsCardKeys` by itself and
 * needs no dialog.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge as installBridge } from '../../bridge/current.ts'
import type { NewsBridge } from '../../bridge/members/news.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { bookEntry, plannerWith } from '../../store/testing.ts'
import { setPartnerFlowBusy } from '../../store/tours/presence.ts'
import { beginEdit, endEdit } from '../../ui/state/editing.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { newsCardKeys } from './card-keys.ts'
import { closeNewsCard, newsCardStore, takeNewsTurn } from './turns.ts'

const card = { type: 'notice', id: 'a', date: '2026-03-01', title: '제목', body: '글', link: null } as const
const open = vi.fn(async () => card)

beforeEach(() => {
  // `open` is the one member of the news bridge that `takeNewsTurn` calls; the cast covers the
  // rest.
  installBridge({ ...createBrowserBridge(), news: { open } as Partial<NewsBridge> as NewsBridge })
  plannerStore.useMemoryBook(bookEntry(1), plannerWith(''))
  // With `known` set, the wait for the sync state in `takeNewsTurn` need not run to its limit of
  // 3000 ms.
  syncViewStore.setState({ known: true })
  open.mockClear()
})
// The store outlives a test, and a card left in it would count as a cover in the next case.
afterEach(closeNewsCard)

test.each([
  ['writing', () => beginEdit('motto'), endEdit],
  ['a sheet', () => overlayStore.getState().setOnboarding(true), () => overlayStore.getState().setOnboarding(false)],
  ['the offer of a plan', () => setPartnerFlowBusy(true), () => setPartnerFlowBusy(false)],
])('a card is not used up over %s, and comes with the next turn', async (_, begin, end) => {
  begin()
  await takeNewsTurn({ paperFront: true })
  end()
  // The cover is gone by now, so this turn is refused for `paperFront` alone.
  await takeNewsTurn({ paperFront: false })
  expect(open).not.toHaveBeenCalled()
  await takeNewsTurn({ paperFront: true })
  expect(newsCardStore.getState().card).toBe(card)
})

test.each([
  ['Enter', 'button', false, 'native'],
  ['Enter', 'body', false, 'rest'],
  ['Enter', 'outside', false, 'close'],
  ['PageDown', 'button', false, 'scroll'],
  ['c', 'body', true, 'native'],
  ['z', 'body', true, 'rest'],
] as const)('%s with the focus at the %s', (key, place, ctrlKey, action) => {
  expect(newsCardKeys({ key, ctrlKey, shiftKey: false, metaKey: false, altKey: false }, place)).toBe(action)
})
