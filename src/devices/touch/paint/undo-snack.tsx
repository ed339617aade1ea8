// Says what was painted and offers to take it back.
import { translate } from '../../../core/texts/translate.ts'
import { markerToast } from '../../../core/timetable/marker-texts.ts'
import type { SlotWords } from '../../../core/timetable/slots.ts'
import { currentMarkerCatalog } from '../../../store/shared/markers.ts'
import { undoAction } from '../../../ui/overlays/toast.ts'
import { showSnack, type SnackMessage } from '../../../ui/state/phone-ui.ts'
import { timetableMarker } from '../../../ui/state/tool.ts'
import { MarkerIcon } from '../tool-art.tsx'
import { penColour } from './bubbles.tsx'

/**
 * Builds the message for a finished stroke and shows it with an undo action. The wording and icon
 * follow the kind of stroke, and the time is the start and end of its range joined by a dash.
 * Marker and pen colour are read at that moment, so the call must follow the stroke directly.
 */
type Painting = 'paint' | 'erase' | 'meal'

/** Called right after the step. */
export function offerUndo(tool: Painting, { start, end }: SlotWords): void {
  showSnack({ ...paintUndoToast(tool, `${start}–${end}`), action: undoAction() })
}

function paintUndoToast(tool: Painting, time: string): SnackMessage {
  if (tool === 'erase') return { text: translate('{time} 지웠어요', { time }), icon: 'eraser' }
  const marker = timetableMarker()
  if (tool === 'meal')
    return { text: markerToast(currentMarkerCatalog(), marker, time), icon: <MarkerIcon marker={marker} font={15} /> }
  // A missing colour leaves the key out altogether instead of passing an undefined tint.
  const tint = penColour()
  return { text: translate('{time} 칠했어요', { time }), icon: 'highlighter', ...(tint && { tint }) }
}
