// Where the cover editor shows: over the whole planner window, or in a box that somebody else gives it.
import { type ReactNode, useEffect } from 'react'
import type { Size } from '../../../core/base/rect.ts'
import { coverText } from '../../../core/cover/texts.ts'
import { revertCoverEditing } from '../../../store/cover-editor/run.ts'
import { type CoverRun, dismissCoverClosed, useCoverEditor } from '../../../store/cover-editor/state.ts'
import { PlannerStoreContext } from '../../../store/planner-store.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { CoverEditor } from './editor.tsx'

const NOTICE_MS = 8000

/** `caption` has the buttons of a window without a frame. */
export function CoverEditorHost({ caption }: { caption?: ReactNode }) {
  const run = useCoverEditor(({ open }) => open)
  const closed = useCoverEditor(({ closed }) => closed)
  if (!run) return closed && <CoverClosedToast run={closed} />
  return (
    !run.embedded && (
      <PlannerStoreContext value={run.store}>
        <CoverEditor key={run.bookId} run={run} caption={caption} />
      </PlannerStoreContext>
    )
  )
}

/** Shows the run that was started with `embedded`. Whoever started it closes it. */
export function EmbeddedCoverEditor(size: Size) {
  const run = useCoverEditor(({ open }) => open)
  return (
    run?.embedded && (
      <PlannerStoreContext value={run.store}>
        <CoverEditor key={run.bookId} run={run} embedded={size} />
      </PlannerStoreContext>
    )
  )
}

function CoverClosedToast({ run }: { run: CoverRun }) {
  useEffect(() => {
    const timer = setTimeout(dismissCoverClosed, NOTICE_MS)
    return () => clearTimeout(timer)
  }, [run])
  return (
    <div
      className={`ce-toast ${isTouchForm() ? 'ce-material' : ''}`}
      role="status"
      style={{ zIndex: LAYERS.coverEditor }}
    >
      {coverText('changedCover')}
      <button type="button" className="qm-ui" onClick={revertCoverEditing}>
        {coverText('undoSession')}
      </button>
    </div>
  )
}
