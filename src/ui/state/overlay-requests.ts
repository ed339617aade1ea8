// Which of the planner window's editors and sheets is asked for. The shell shows them.
import { createStore } from 'zustand/vanilla'
import type { DayKey } from '../../core/records/types.ts'
import { storeHook } from './store-hook.ts'

export interface Anchor {
  readonly rect: { readonly x: number; readonly y: number; readonly width: number; readonly height: number }
  readonly placement?: 'above' | 'below' | 'left' | 'right'
}

export interface PageMenuRequest {
  readonly day: DayKey
  readonly where: 'kept' | 'page' | 'insertDay' | 'insertSpan' | 'weekHead'
  readonly screen?: 'move' | 'calendar' | 'swap' | 'addOne'
  readonly keptChoice?: string
  /** Of an inserted page that is stored. */
  readonly pageId?: string
  readonly insertKind?: string
  readonly anchor?: Anchor['rect']
}

/**
 * Null means closed for the four requests, so an open settings sheet without a chosen pane is `{
 * pane: null }`, not null.
 */
export interface OverlayRequests {
  readonly dday: { readonly day: DayKey | null; readonly anchorY: number | null; readonly anchor?: Anchor } | null
  /** One that comes late finds the person writing elsewhere, and takes no key. */
  readonly pen: { readonly id: number; readonly anchorY: number | null; readonly isLate?: true } | null
  readonly page: PageMenuRequest | null
  readonly settings: { readonly pane: string | null } | null
  readonly onboarding: boolean
  openDDay(day: DayKey | null, anchorY?: number | null, anchor?: Anchor): void
  openPen(id: number, anchorY?: number | null): void
  openPage(day: DayKey, options: Omit<PageMenuRequest, 'day'>): void
  closePage(): void
  /** Closes the D-day and the pen editor. */
  close(): void
  openSettings(pane?: string | null): void
  closeSettings(): void
  setOnboarding(on: boolean): void
}

/**
 * Null, undefined, NaN and the infinities all become null, while 0 stays a valid position.
 */
const finiteOr = (value: number | null | undefined) => (Number.isFinite(value) ? (value as number) : null)

export const overlayStore = createStore<OverlayRequests>((set) => ({
  dday: null,
  pen: null,
  page: null,
  settings: null,
  onboarding: false,
  // The D-day and the pen editor exclude each other, so opening one clears the other in the same
  // update. A page menu or the settings stay as they are. Without an `anchor` its key is left out
  // altogether.
  openDDay: (day, anchorY, anchor) =>
    set({ dday: { day, anchorY: finiteOr(anchorY), ...(anchor && { anchor }) }, pen: null }),
  // An id that is not finite still closes the D-day but leaves the pen request as it was; id 0
  // counts as a pen.
  openPen: (id, anchorY) =>
    set((state) => ({ dday: null, pen: Number.isFinite(id) ? { id, anchorY: finiteOr(anchorY) } : state.pen })),
  // The request is built anew each time, so a `pageId` or `screen` of the menu before does not
  // linger.
  openPage: (day, options) => set({ page: { day, ...options }, dday: null, pen: null }),
  closePage: () => set({ page: null }),
  close: () => set({ dday: null, pen: null }),
  openSettings: (pane = null) => set({ settings: { pane } }),
  closeSettings: () => set({ settings: null }),
  setOnboarding: (onboarding) => set({ onboarding }),
}))

export const useOverlay = storeHook(overlayStore)
