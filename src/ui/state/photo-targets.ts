// The diary pages that are shown and take photos. The one that was worked on last comes first.
import { createStore } from 'zustand/vanilla'
import type { PageRequest } from '../../core/inserts/pages.ts'
import type { DayKey } from '../../core/records/types.ts'

export interface PhotoTarget {
  /** The id of the page, also while it is only promised. */
  readonly pageKey: string
  readonly part: 1 | 2
  readonly day: DayKey | null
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

export function raisePhotoTarget(pageKey: string, part: 1 | 2): void {
  const found = targets.find((target) => target.pageKey === pageKey && target.part === part)
  if (found) targets = [found, ...targets.filter((other) => other !== found)]
}

export const currentPhotoTarget = (): PhotoTarget | null => targets[0] ?? null
