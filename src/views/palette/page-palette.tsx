// The palette beside the page inside of the planner window, where it can have no window of its own.
import { useCallback, useMemo, useState } from 'react'
import { placePaletteBeside } from '../../core/window/palette-edge.ts'
import type { Rect, Size } from '../../core/base/rect.ts'
import type { PageKind } from '../../core/records/types.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { PaletteStage } from './stage.tsx'
import { PaletteTourGlow } from './tour-slot.tsx'

/** Out of sight until it has been measured. */
const unmeasured = { left: -4000, top: 0, width: 1400, height: 1400 }

export function PagePalette({ kind, page, room }: { kind: PageKind; page: Rect; room: Rect }) {
  const edge = useShared((shared) => shared.paletteEdge)
  const [size, setSize] = useState<Size | null>(null)
  const takeSize = useCallback((next: Size) => setSize(next), [])
  const place = useMemo(() => size && placePaletteBeside(size, page, room, edge, kind), [size, page, room, edge, kind])
  const style = place
    ? { left: place.frame.x, top: place.frame.y, width: place.frame.width, height: place.frame.height }
    : unmeasured
  return (
    <div className="pal-place" style={style}>
      <PaletteStage side={place?.side ?? edge} room={room} onSize={takeSize} />
      <PaletteTourGlow side={place?.side ?? edge} ownWindow={false} />
    </div>
  )
}
