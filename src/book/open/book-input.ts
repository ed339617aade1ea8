// What keys, buttons, fingers and pads may ask of the open book.

import { rectContains } from '../../core/base/rect.ts'
import { type LeafLayout, leafSides, pagesOf } from '../../core/page-plan/book-layout.ts'
import { isPageLeaf, leafIndexOf, pageAtLeaf, spreadForLeaf } from '../../core/page-plan/leaves.ts'
import {
  type BookDrag,
  deskSpreadHost,
  type DeskSpreadHost,
  setDeskSpreadHost,
} from '../../paper/pads/desk/spread-state.ts'
import { type BookPager, setBookPager, setTurnQueue } from '../../store/nav/nav-store.ts'
import { placeOfEditKey } from '../../store/edit-keys.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { onEditKeyChange } from '../../ui/state/editing.ts'
import { dragZone } from './curl-drag.ts'
import { posToLeaf } from './leaf-position.ts'
import type { LeafDirection } from './leaf-turn.ts'
import { memoPageOfLeaf, memoTargetOfSpread, placeOfLeaf, shownMemoLayout, type WrittenBook } from './memo-layouts.ts'
import type { TurnDirector } from './turn-director.ts'

/**
 * Turns the requests of the pager, the edit keys and the drags into calls on one TurnDirector, as
 * long as the window shows that book's kind. The pager and the touch host share one turn function,
 * which brings an idle book up to date, closes the desk memo and lets the stage's host hold the
 * step back. The layout that lies open decides which leaf is meant by a point or an edit key.
 * Watching the pointer stands apart from this and keeps its own state.
 */
const MEMO_SWIPE_PX = 60

/** What lies open: on a tablet in its memo view, on the desktop with its memo page, or the book as it is bound. */
export function shownLayout(open: WrittenBook, memo: 'steps' | 'desk' | null): LeafLayout {
  if (memo === 'steps') return shownMemoLayout(open)
  // Without a memo page for the focused leaf, the desktop falls back to the bound spread.
  const page = memo && memoPageOfLeaf(open, open.focus)
  return page ? { memo: page, P: open.focus } : { spread: open.spread }
}

/** Lets the book take the moves of the window; the answer ends it. */
export function takeBookInput(director: TurnDirector): () => void {
  const { place } = director
  const isShown = () => place.now.book !== null && sharedStore.getState().kind === place.kind
  // True means that the host holds the step back: the caller stops there, having handed itself
  // over as the retry.
  const waits = (retry: () => void) => director.stage?.host?.gate(retry) ?? false
  // Set from the start of a drag in the memo view until its release, which then measures a swipe
  // and leaves the director out.
  let memoDrag: BookDrag | null = null

  function turn(dir: LeafDirection): boolean {
    if (!isShown()) return false
    // Recounting after an edit may still be waiting for its pause, so an idle book catches up
    // first. During a turn it must not, since the plan of the turn holds spread numbers of the old
    // count.
    if (!director.busy()) place.refresh()
    if (director.canStep(dir)) {
      director.stage?.closeDeskMemo?.()
      if (waits(() => turn(dir))) return true
    }
    // Also reached when no step is possible: the director gets the request all the same, and it
    // counts as taken.
    director.turn(dir)
    return true
  }

  const pager: BookPager = {
    busy: () => director.busy(),
    // Null says that another book is shown, false that this one cannot go further.
    canFlip: (n) => (isShown() ? director.canStep(Math.sign(n)) : null),
    // The size of n is ignored: 3 turns one step forward, -2 one step back, and 0 is refused.
    flip: (n) => n !== 0 && turn(n > 0 ? 1 : -1),
    go(position, reason) {
      if (!isShown() || position.kind !== place.kind) return false
      // Counts at least as far as the page asked for, so that its leaf can be found in the book.
      if (!director.busy()) place.refresh(position)
      const { book, planner, focus, spread } = place.now
      const leaf = posToLeaf(position, planner)
      if (!book || !leaf) return false
      // The desk memo belongs to the focused leaf, so it closes when the focus moves, even within
      // the same spread.
      if (leafIndexOf(leaf, book) !== focus) director.stage?.closeDeskMemo?.()
      const turns = spreadForLeaf(leaf, null, book) !== spread
      // Only a change of spread has to pass the gate. If it is held back, the retry runs the whole
      // request again.
      if (!turns || !waits(() => pager.go(position, reason))) director.go(leaf, reason === 'today')
      return true
    },
  }

  function openPages() {
    const { stage, written } = director
    if (!stage || !written.book) return []
    const layout = shownLayout(written, stage.memoSteps ? 'steps' : stage.closeDeskMemo ? 'desk' : null)
    return pagesOf(leafSides(written.book, layout)).filter((page) => !page.memo)
  }

  // Without a stage there are no open pages, so the callback that reads its geometry does not run
  // then.
  const pageAt = (x: number, y: number) =>
    openPages().find(({ side }) => rectContains(director.stage!.geo[side], { x, y }))?.leaf ?? null

  function focusOn(leaf: ReturnType<typeof pageAt>): boolean {
    if (!isShown() || director.busy() || !isPageLeaf(leaf)) return false
    // A page already in focus still answers true, but the window's position is left alone.
    if (leafIndexOf(leaf, place.now.book!) !== place.now.focus) place.moveTo(leaf)
    return true
  }

  /** Whoever writes on a page means that one from then on, also when keys have led there. A diary may have both. */
  function focusOnWritten(key: string | null): void {
    const { written } = director
    const place = placeOfEditKey(key)
    const leaves = openPages().flatMap(({ leaf }) => (placeOfLeaf(written, leaf) === place ? leaf : []))
    // With two leaves for the same place, the one in focus keeps it; otherwise the first would
    // take the focus away.
    const isInFront = leaves.some((leaf) => leafIndexOf(leaf, written.book!) === written.focus)
    if (leaves.length && !isInFront) focusOn(leaves[0]!)
  }

  const touch: DeskSpreadHost = {
    drag(drag) {
      if (!isShown()) return false
      if (director.stage?.memoSteps) {
        memoDrag = drag
        return true
      }
      const dir = dragZone(drag)
      if (!director.busy()) place.refresh()
      if (!director.dragging() && director.canStep(dir)) {
        director.stage?.closeDeskMemo?.()
        // When the gate holds back a drag that has a zone, the drag is given up and the retry
        // makes a plain turn instead.
        if (drag.zone && waits(() => turn(dir))) return false
      }
      return director.drag(drag)
    },
    release(fling) {
      if (!memoDrag) return director.release(fling)
      memoDrag = null
      const across = director.stage?.geo.axis === 'h' ? 'x' : 'y'
      // With pages side by side, a fling of -80 along x turns forward and 80 turns back; 60 or
      // less, or a fling along the other axis, does nothing.
      if (fling?.axis === across && Math.abs(fling.distance) > MEMO_SWIPE_PX) turn(fling.distance < 0 ? 1 : -1)
    },
    dragging: () => memoDrag !== null || director.dragging(),
    turn,
    pageAt,
    focusAt: (x, y) => focusOn(pageAt(x, y)),
    memoFocus() {
      const target = memoTargetOfSpread(director.written)
      return target !== null && focusOn(pageAtLeaf(target.P, place.now.book!))
    },
  }

  const stops = [
    setBookPager(pager),
    setTurnQueue(director),
    onEditKeyChange((_, key) => key !== null && focusOnWritten(key)),
  ]
  setDeskSpreadHost(touch)
  return () => {
    for (const stop of stops) stop()
    // Another book may have put its own host here since, and that one must stay.
    if (deskSpreadHost() === touch) setDeskSpreadHost(null)
  }
}

/** The end of a drag comes within this time after its pointer is up, unless it got lost. */
const LOST_MS = 250

/** Answers whether the pointer is down. */
export function watchPointer(lost: () => void, signal: AbortSignal): () => boolean {
  let down = false
  let timer: ReturnType<typeof setTimeout> | undefined
  const set = (on: boolean) => {
    // Repeated reports change nothing, so a blur after a pointerup does not start the wait again.
    if (down === on) return
    down = on
    // A new press within the wait cancels the call of the last release.
    clearTimeout(timer)
    if (!on) timer = setTimeout(lost, LOST_MS)
  }
  const options = { capture: true, signal }
  addEventListener('pointerdown', ({ isPrimary }) => isPrimary && set(true), options)
  // A move without buttons shows that the release was missed.
  addEventListener('pointermove', ({ isPrimary, buttons }) => isPrimary && buttons === 0 && set(false), options)
  for (const name of ['pointerup', 'pointercancel'] as const)
    addEventListener(name, ({ isPrimary }) => isPrimary && set(false), options)
  addEventListener('blur', () => set(false), { signal })
  // The signal removes the listeners but not a running timer.
  signal.addEventListener('abort', () => clearTimeout(timer))
  return () => down
}
