// Whether the shelf lies over the page of the planner window, and which planner is picked on it.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import type { BookEntry, PageKind } from '../../core/records/types.ts'
import { isEditable } from '../../store/kernel.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setSharedStore, sharedStore } from '../../store/shared/view-state.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { makeWay } from '../../ui/overlays/floating.tsx'
import { storeHook } from '../../ui/state/store-hook.ts'
import { noteForwardOpened } from './last-opened.ts'

export interface PlannerPicker {
  readonly open: boolean
  readonly picked: string | null
  /** Books in a row: the arrow keys move by it. */
  readonly perRow: number
  /** The planner whose statistics stand in the place of the shelf. */
  readonly stats: string | null
}

export const plannerPickerStore = createStore<PlannerPicker>(() => ({
  open: false,
  picked: null,
  perRow: 1,
  stats: null,
}))
export const usePlannerPicker = storeHook(plannerPickerStore)
export const pickerOpen = () => plannerPickerStore.getState().open

const openId = () => plannerStore.getState().library.activeID ?? null

/** The other windows see the shelf as well: the palette marks its button. */
function showDeskHome(on: boolean): void {
  const { ext } = sharedStore.getState()
  if ((ext.deskHome === true) !== on) setSharedStore({ ext: { deskHome: on } })
}

/** Needs an open planner: there is none before the first one is made. */
export function openPlannerPicker(): void {
  if (pickerOpen() || !isEditable(plannerStore.getState())) return
  makeWay()
  heldUntil = 0
  plannerPickerStore.setState({ open: true, picked: openId() })
  showDeskHome(true)
}

/** With `back` the window takes the shape again that it had before the statistics; without, whoever closes chooses a page. */
export function closePicker({ back = false } = {}): void {
  if (!pickerOpen()) return
  if (back) closePickerStats()
  widened = false
  plannerPickerStore.setState({ open: false, stats: null })
  showDeskHome(false)
}

/** The window had the shape of a day, and lies on its side only for the statistics. */
let widened = false

export function pickerStats(id: string): void {
  if (!pickerOpen()) return
  if (sharedStore.getState().kind === 'daily') {
    widened = true
    void reshape('weekly')
  }
  plannerPickerStore.setState({ stats: id })
}

export function closePickerStats(): void {
  plannerPickerStore.setState({ stats: null })
  if (widened) void reshape('daily')
  widened = false
}

let reshaping = 0
/** The host may tell of the new shape a moment after it has answered. */
const SHAPE_TOLD_MS = 300

/** No change of page: the planner does not remember it, and the shelf stays. */
async function reshape(kind: PageKind): Promise<void> {
  reshaping++
  try {
    await getBridge().window.setKind(kind)
  } catch (error) {
    console.error('[shelf] the window keeps its shape', error)
  }
  setTimeout(() => reshaping--, SHAPE_TOLD_MS)
}

let heldUntil = 0

/** Keeps the shelf open although the page under it moves: for a change that was made on the shelf itself. */
export const holdPicker = (ms = 4000): void => void (heldUntil = nowMs() + ms)
export const releasePicker = (ms = 400): void => holdPicker(ms)

export function closeUnlessHeld(): void {
  if (nowMs() >= heldUntil) closePicker()
}

export const togglePicker = (): void => (pickerOpen() ? closePicker({ back: true }) : openPlannerPicker())
export const pickPlanner = (picked: string): void => plannerPickerStore.setState({ picked })

/** Answers true when the planner is open now. */
export type ActivatePlanner = (id: string) => Promise<boolean>

/** Opens a planner and goes to its page. One that cannot be opened leaves the shelf as it is. */
export async function activatePicked(id: string | null, activate: ActivatePlanner): Promise<void> {
  if (id !== null && (id.toUpperCase() === openId()?.toUpperCase() || (await activate(id)))) closePicker()
}

const steps: Readonly<Record<string, (perRow: number) => number>> = {
  ArrowLeft: () => -1,
  ArrowRight: () => 1,
  ArrowUp: (perRow) => -perRow,
  ArrowDown: (perRow) => perRow,
}

/** What a key does on the shelf; null for one that means nothing there. */
export function pickerKey(
  key: string,
  books: readonly Pick<BookEntry, 'id'>[],
  { picked, perRow }: Pick<PlannerPicker, 'picked' | 'perRow'>,
): 'close' | 'open' | { readonly pick: string } | null {
  if (key === 'Escape') return 'close'
  if (key === 'Enter') return 'open'
  const step = steps[key]?.(Math.max(1, perRow))
  if (!step || !books.length) return null
  const from = Math.max(
    0,
    books.findIndex((book) => book.id === picked),
  )
  return { pick: books[Math.min(Math.max(from + step, 0), books.length - 1)]!.id }
}

function focusBook(id: string): void {
  const books = document.querySelectorAll<HTMLElement>('[data-shelf-book]')
  ;[...books].find((book) => book.dataset.shelfBook === id)?.focus({ preventScroll: true })
}

interface PickerSurroundings {
  /** Nothing else holds the keyboard: no dialog, no menu, no lock. */
  readonly mayUseKeys: () => boolean
  readonly onLock: (callback: () => void) => () => void
  readonly activate: ActivatePlanner
}

/** Keeps the shelf in step with the window for as long as that lives. The answer ends it. */
export function watchPicker({ mayUseKeys, onLock, activate }: PickerSurroundings): () => void {
  const noteOpened = () => {
    const id = openId()
    if (id !== null && plannerStore.getState().status === 'ready') noteForwardOpened(id)
  }
  const onKey = (event: KeyboardEvent) => {
    if (!pickerOpen() || event.defaultPrevented || isComposing(event) || !mayUseKeys()) return
    if (event.ctrlKey || event.metaKey || event.altKey) return
    // Enter opens the book that has the focus; any other button takes it itself.
    const button = event.target instanceof HTMLButtonElement ? event.target : null
    const focused = button?.dataset.shelfBook
    if (event.key === 'Enter' && button && focused === undefined) return
    const { books } = plannerStore.getState().library
    const state = plannerPickerStore.getState()
    // The statistics have keys of their own.
    if (state.stats !== null) return
    const meant = pickerKey(event.key, books, state)
    if (!meant) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (meant === 'close') closePicker()
    else if (meant === 'open') void activatePicked(focused ?? state.picked, activate)
    else {
      pickPlanner(meant.pick)
      // Enter opens the book that has the focus: it goes along.
      if (focused !== undefined) focusBook(meant.pick)
    }
  }
  noteOpened()
  addEventListener('focus', noteOpened)
  addEventListener('keydown', onKey, true)
  const stops = [
    navStore.subscribe(closeUnlessHeld),
    sharedStore.subscribe((now, before) => {
      if (now.kind !== before.kind && reshaping === 0) closeUnlessHeld()
    }),
    plannerStore.subscribe((now, before) => {
      if (now.library === before.library && now.status === before.status) return
      if (now.library.activeID !== before.library.activeID || now.status !== before.status) noteOpened()
      const { picked, stats } = plannerPickerStore.getState()
      if (stats !== null && !now.library.books.some((book) => book.id === stats)) closePickerStats()
      if (!now.library.books.some((book) => book.id === picked)) plannerPickerStore.setState({ picked: openId() })
    }),
    onLock(() => closePicker({ back: true })),
  ]
  return () => {
    removeEventListener('focus', noteOpened)
    removeEventListener('keydown', onKey, true)
    for (const stop of stops) stop()
    closePicker()
  }
}
