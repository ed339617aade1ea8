// Opening and closing the cover editor, and taking back a whole run.
import { applicableChanges, hasChanges, NO_CHANGES, reversed } from '../../core/cover/changes.ts'
import { layerImageNamespace, staleCoverImages } from '../../core/cover/images.ts'
import type { CoverTab } from '../../core/cover/tables.ts'
import { coverText } from '../../core/cover/texts.ts'
import { extRemove } from '../../core/records/ext-bag.ts'
import { type PlannerStore, plannerStore } from '../planner-store.ts'
import { endCoverEditing } from './pending.ts'
import { coverEditor, coverEditorStore, type CoverRun, dismissCoverClosed, openCoverContext } from './state.ts'
import { applyCoverOp, commitCoverChanges } from './steps.ts'

export interface CoverRunOptions {
  readonly tab?: CoverTab | undefined
  readonly store?: PlannerStore
  /** The editor shows in an `EmbeddedCoverEditor`, and leaves no notice. */
  readonly embedded?: boolean
}

/** The planner must be the open one of its store. */
export function startCoverEditing(bookId: string, options: CoverRunOptions = {}): boolean {
  const { tab = 'photo', store = plannerStore, embedded = false } = options
  const run: CoverRun = { bookId, store, embedded, ledger: NO_CHANGES, removedImages: new Set() }
  if (!openCoverContext(run)) return false
  closeCoverEditor({ quiet: true })
  coverEditorStore.setState({ ...coverEditorStore.getInitialState(), open: run, tab })
  return true
}

/** What is still being written or cropped is kept. */
export function closeCoverEditor({ quiet = false } = {}): void {
  const run = coverEditor().open
  if (!run) return
  endCoverEditing()
  if (run.removedImages.size) applyCoverOp(coverText('close'), { gc: [...run.removedImages] })
  const closed = !quiet && !run.embedded && hasChanges(run.ledger) ? run : null
  coverEditorStore.setState({ ...coverEditorStore.getInitialState(), closed })
}

/** When the planner refuses, the notice stays for another try. */
export function revertCoverEditing(): boolean {
  const run = coverEditor().closed
  const book = openCoverContext(run)
  if (run && book && !commitCoverChanges(run, applicableChanges(book, reversed(run.ledger)))) return false
  dismissCoverClosed()
  return book !== null
}

/** No step: nothing shows these pictures. Answers how many went. */
export function pruneStaleCoverImages(nowMs: number): number {
  const { open } = coverEditor()
  const book = openCoverContext()
  if (!open || !book) return 0
  const stale = staleCoverImages(book, nowMs).filter((img) => !open.removedImages.has(img))
  const pruned = open.store.applyLinked((data) =>
    stale.forEach((img) => extRemove(data, layerImageNamespace(img), 'i')),
  )
  return pruned ? stale.length : 0
}
