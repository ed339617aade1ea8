// What the ink layers of a window share. Page turning asks here too, so this file loads nothing of the ink itself.
import { createStore } from 'zustand/vanilla'
import type { InkPlacement } from '../../core/ink/frames.ts'
import type { OpenGroup } from '../../core/ink/gathering.ts'
import type { StoredGroup } from '../../core/ink/groups.ts'
import type { InsertDays } from '../../core/inserts/day-boxes.ts'
import type { ExtRecord, PageKey } from '../../core/records/types.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import type { InsertPlace } from '../inserts/shown-insert.ts'

/** A page part or a pad, with the planner that it belongs to whichever is open later. */
export interface InkHome {
  readonly planner: PlannerStore
  readonly book: string
  readonly at: PageKey
  /** Of a page that shows several. */
  readonly days?: InsertDays | undefined
  /** Asked at each write: the first stroke may make the page. */
  readonly place: () => InsertPlace | { readonly kind: 'pad'; readonly padId: string }
}

export interface InkSession extends OpenGroup {
  readonly home: InkHome
}

export interface InkSessionState {
  /** The group that further strokes may join. */
  readonly session: InkSession | null
  /** Closed groups that their planner could not take yet. */
  readonly waiting: readonly InkSession[]
  /** The strokes that the eraser has touched so far, by the record of their group. */
  readonly hidden: ReadonlyMap<ExtRecord, ReadonlySet<number>> | null
  readonly picked: { readonly at: PageKey; readonly id: string } | null
  /** A group in the hand, and where it is shown meanwhile. */
  readonly drag: { readonly at: PageKey; readonly group: StoredGroup; readonly to: InkPlacement } | null
  /** A stylus has touched a page or pad in this window. */
  readonly stylusUsed: boolean
}

export const inkSessionStore = createStore<InkSessionState>(() => ({
  session: null,
  waiting: [],
  hidden: null,
  picked: null,
  drag: null,
  stylusUsed: false,
}))
export const useInkSession = storeHook(inkSessionStore)

/** The places of strokes that no planner has yet. */
export const unwrittenPlaces = ({ session, waiting }: InkSessionState): PageKey[] =>
  [...waiting, ...(session ? [session] : [])].map(({ home }) => home.at)

export function clearInkPick(): void {
  if (inkSessionStore.getState().picked) inkSessionStore.setState({ picked: null })
}

let inking = false
export const setInking = (on: boolean): void => void (inking = on)

/** A pointer is drawing, erasing or moving ink: it opens no menu and turns no page. */
export const isInking = (): boolean => inking

/** Also in the pause between two strokes, when heavy work would hold up the next one. */
export function isHandwriting(): boolean {
  const { session } = inkSessionStore.getState()
  return inking || (session !== null && session.strokes.length > session.baseN)
}
