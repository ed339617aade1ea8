// The cover of the planner that a page belongs to.

import { useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { Point } from '../../core/base/rect.ts'
import { coverPhotoText } from '../../core/cover/photo-texts.ts'
import { plannerPeriodLabel } from '../../core/texts/planner-period.ts'
import { plannerStore, usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { PopupMenu } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { CoverFace, itemFaceOf } from '../cover/face/cover-face.tsx'
import { askCoverEditor } from '../cover/open-editor.ts'
import type { FaceProps } from '../faces.tsx'
import { usePaperView } from '../frame/page-context.ts'
import { CoverPadsLayer } from '../pads/cover/cover-pads-layer.tsx'
import { coverYearsText } from './period-text.ts'

/**
 * Puts the cover's face together from the active book and the planner's data. The edit target
 * comes before the face in the document, so the face is painted over it. The pads layer gets all
 * props of the page, but its `kind` stands after the spread and so replaces the page's own.
 */
export function CoverPage(props: FaceProps) {
  // There are two cover faces here: every kind other than daily takes the weekly one.
  const kind = props.kind === 'daily' ? 'daily' : 'weekly'
  const { mode } = usePaperView()
  // Editing needs all three: the app's own store rather than another planner given by the context,
  // a live view, and a page that takes input.
  const live = usePlanner() === plannerStore && mode === 'live' && props.interactive
  // There may be no active book. The name and the cover number then fall back to defaults, and the
  // years and the period stay undefined.
  const entry = usePlannerStore(({ activeBook }) => activeBook())
  const ext = usePlannerStore(({ data }) => data.ext)
  const book = { name: entry?.name ?? 'Quillmoor', cover: entry?.cover ?? 0, ext }
  return (
    <>
      {live && !getBridge().snap.active && <CoverEditTarget />}
      <CoverFace
        kind={kind}
        book={book}
        years={entry && coverYearsText(entry)}
        period={entry && plannerPeriodLabel(entry)}
        printing={mode === 'print'}
        paper
      >
        <Boundary name="pads and stickers of the cover">
          <CoverPadsLayer {...props} kind={itemFaceOf(book, kind)} />
        </Boundary>
      </CoverFace>
    </>
  )
}

/** Under the face, which lets presses through to it wherever no pad or sticker lies. */
function CoverEditTarget() {
  // Where the menu was asked for, in window coordinates; null while it is closed.
  const [menu, setMenu] = useState<Point | null>(null)
  // The same editor opens from this row and from a double click. On a touch form the double click
  // does nothing, which leaves the menu as the way in.
  const rows = [{ label: coverPhotoText('decorate'), onSelect: () => void askCoverEditor() }]
  return (
    <>
      <div
        data-cover-edit-target=""
        style={{ position: 'absolute', inset: 0, userSelect: 'none' }}
        onDoubleClick={() => isTouchForm() || void askCoverEditor()}
        onContextMenu={(event) => {
          // Keeps the browser's own menu from opening together with this one.
          event.preventDefault()
          setMenu({ x: event.clientX, y: event.clientY })
        }}
      />
      {menu && <PopupMenu {...menu} items={rows} onClose={() => setMenu(null)} />}
    </>
  )
}
