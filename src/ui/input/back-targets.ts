// What is open or picked and wants the system's back gesture, besides fields, menus and dialogs.

export interface BackSelection {
  readonly store: { subscribe(listener: () => void): () => void }
  has(): boolean
  clear(): void
}

export const backTargets = new Set<() => boolean>()
/** Pads and stickers: one back step clears them all. */
export const backSelections = new Set<BackSelection>()
const trackers = new Set<() => void>()

export function notifyBackTargets(): void {
  for (const tracker of trackers) tracker()
}

/** The listener is told when a target comes, goes or changes. */
export function trackBackTargets(tracker: () => void): () => void {
  trackers.add(tracker)
  return () => void trackers.delete(tracker)
}

export function registerBackTarget(isOpen: () => boolean): () => void {
  backTargets.add(isOpen)
  notifyBackTargets()
  return () => {
    backTargets.delete(isOpen)
    notifyBackTargets()
  }
}

/** For as long as the window lives. */
export function clearOnBack(selection: BackSelection): void {
  backSelections.add(selection)
  selection.store.subscribe(notifyBackTargets)
}
