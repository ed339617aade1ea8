// The one way in which news come unasked: a card, at a moment when it interrupts nothing.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import type { NewsTurn } from '../../bridge/members/news.ts'
import { THOUGHT_MS } from '../../core/base/waits.ts'
import type { NewsCard } from '../../core/news/rules.ts'
import { usageCount } from '../../core/usage/usage.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockedNow } from '../../store/shared/lock.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { deviceFlagsStore, loadDeviceFlags } from '../../store/tours/device-flags.ts'
import { anyTourUp, noteNewsCardShown, tourPresence } from '../../store/tours/presence.ts'
import { isStillWriting } from '../../ui/input/still-writing.ts'
import { isWriting } from '../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { anyDialogOpen } from '../../ui/state/dialog-open.ts'
import { editStore } from '../../ui/state/editing.ts'
import { firstRunIsUp } from '../../ui/state/first-run.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { waitUntil } from '../../ui/state/waiting.ts'

export const newsCardStore = createStore<{ card: NewsCard | null }>(() => ({ card: null }))
export const useNewsCardState = storeHook(newsCardStore)
export const closeNewsCard = (): void => newsCardStore.setState({ card: null })

/**
 * Answers the function that `onTurn` returns for stopping, or undefined when `snap.active` is set
 * or the host offers no turns.
 */
export function followNewsTurns(): (() => void) | undefined {
  const { news, snap } = getBridge()
  // A turn can wait for many seconds. One that arrives meanwhile is dropped, not queued; otherwise
  // two could both find the screen free and use up two cards.
  let busy = false
  if (snap.active) return
  return news?.onTurn?.((turn) => {
    if (busy) return
    busy = true
    takeNewsTurn(turn)
      .catch((error: unknown) => console.warn('[news] no card', error))
      .finally(() => (busy = false))
  })
}

/** The host counts a card as seen when it is asked for it, so it is asked only when the card can be shown. */
export async function takeNewsTurn({ paperFront, firstRun }: NewsTurn): Promise<void> {
  const ask = (first: boolean) =>
    getBridge().news?.open?.({ syncOn: syncViewStore.getState().inGroup, firstRun: first })
  // A planner that is not ready after 15 seconds does not end the turn here, as the first-run path
  // below goes on without it. `loaded` is checked after that.
  const loaded = await waitUntil(() => plannerStore.getState().status === 'ready', 15_000)
  // The result is ignored: after 3 seconds the host is asked with whatever `inGroup` says by then.
  await waitUntil(() => syncViewStore.getState().known || !syncViewStore.getState().available, 3000)
  // The host's own true or false wins; only when it says neither does a touch form work it out.
  // The answer to this request is dropped, so no card shows on a first run.
  if (firstRun ?? (isTouchForm() && (await touchFirstRunDue()))) return void (await ask(true))
  // The cover is checked last, after every wait, because the user may have opened something in the
  // meantime. Nothing is awaited between this check and the request, which uses the card up.
  if (!loaded || paperFront === false || !(await waitUntil(plannerReady, 5000)) || newsScreenCovered()) return
  const card = await ask(false)
  if (!card) return
  noteNewsCardShown()
  newsCardStore.setState({ card })
  usageCount('news.open')
}

function plannerReady(): boolean {
  const { status, library } = plannerStore.getState()
  return status === 'ready' && library.activeID !== undefined
}

/**
 * Any one of three signs is enough: the first run is on screen, the onboarding flag is exactly
 * false, or the library holds only samples. A flag that is still undefined does not count.
 */
async function touchFirstRunDue(): Promise<boolean> {
  await loadDeviceFlags()
  await waitUntil(() => deviceFlagsStore.getState().settled, 3000)
  // `every` is true for an empty list, so a library without books counts as only samples.
  const onlySamples = plannerStore.getState().library.books.every((book) => book.isSample)
  return firstRunIsUp() || deviceFlagsStore.getState().onboardingDone === false || onlySamples
}

export function newsScreenCovered(): boolean {
  // A card that is already open counts as a cover, so a later turn cannot replace it.
  if (document.hidden || lockedNow() || !plannerReady() || newsCardStore.getState().card) return true
  if (editStore.getState().key !== null || isWriting() || isStillWriting(THOUGHT_MS)) return true
  if (syncViewStore.getState().flow) return true
  if (anyTourUp() || tourPresence.getState().partnerFlowBusy) return true
  // The query finds covers by their markup, such as the message with `role="alert"` in the partner
  // flow.
  return anyDialogOpen() || document.querySelector('[data-tour-overlay], [role="alert"]') !== null
}
