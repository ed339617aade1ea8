// Which question about a shared task is open.
import { createStore } from 'zustand/vanilla'
import type { DayKey } from '../../../core/records/types.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'

interface SharedTaskRef {
  readonly day: DayKey
  readonly id: string
}

/** Takes the task out in place of a plain deletion. */
export type SharedRemoval = (everywhere: boolean) => unknown

interface ShareRequests {
  /** The list of planners to write a task into, at a point of the window. */
  readonly share: (SharedTaskRef & { readonly x: number; readonly y: number }) | null
  /** Where a task is to be removed from. */
  readonly ask: (SharedTaskRef & { readonly remove?: SharedRemoval | undefined }) | null
}

const closed: ShareRequests = { share: null, ask: null }
const shareTaskStore = createStore<ShareRequests>(() => closed)
export const useShareRequests = storeHook(shareTaskStore)

let lastPress = { x: 0, y: 0 }
if (typeof addEventListener === 'function')
  addEventListener('pointerdown', ({ clientX: x, clientY: y }) => void (lastPress = { x, y }), true)

export function openShareTask(day: DayKey, id: string): void {
  endEdit()
  shareTaskStore.setState({ share: { day, id, ...lastPress }, ask: null })
}

export const askSharedDelete = (day: DayKey, id: string, remove?: SharedRemoval) =>
  shareTaskStore.setState({ share: null, ask: { day, id, remove } })
export const closeShareRequests = () => shareTaskStore.setState(closed)
