// The diary pages that are shown and take photos.
import { createStore } from 'zustand/vanilla'
import type { PageRequest } from '../../core/inserts/pages.ts'
import type { DayKey } from '../../core/records/types.ts'

export interface PhotoTarget {
  /** The id of the page, also while it is only promised. */
  readonly pageKey: string
  readonly part: 1 | 2
  readonly day: DayKey | null
  readonly isInFront: () => boolean
  /** Asked at each write: the first one makes the page. */
  readonly where: () => { readonly ref: PageRequest; readonly pageId: string }
  readonly at?: { readonly x: number; readonly y: number }
}

let targets: readonly PhotoTarget[] = []

export const photoTargetStore = createStore<{ readonly n: number }>(() => ({ n: 0 }))

function setTargets(next: readonly PhotoTarget[]): void {
  targets = next
  photoTargetStore.setState({ n: next.length })
}

export function addPhotoTarget(target: PhotoTarget): () => void {
  setTargets([target, ...targets])
  return () => setTargets(targets.filter((other) => other !== target))
}

/** Of two diaries side by side, the one in front. */
export const currentPhotoTarget = (): PhotoTarget | null =>
  targets.find(({ isInFront }) => isInFront()) ?? targets[0] ?? null
