// Says what was painted and offers to take it back.
import { translate } from '../../../core/texts/translate.ts'
import { markerToast } from '../../../core/timetable/marker-texts.ts'
import type { SlotWords } from '../../../core/timetable/slots.ts'
import { undoIfLast } from '../../../store/history/undo-if-last.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { currentMarkerCatalog } from '../../../store/shared/markers.ts'
import { showSnack, type SnackMessage } from '../../../ui/state/phone-ui.ts'
import { timetableMarker } from '../../../ui/state/tool.ts'
import { MarkerIcon } from '../tool-art.tsx'
import { penColour } from './bubbles.tsx'

type Painting = 'paint' | 'erase' | 'meal'

/** Called right after the step. The button never takes back a later one. */
export function offerUndo(tool: Painting, { start, end }: SlotWords): void {
  const run = undoIfLast(plannerStore)
  showSnack({ ...paintUndoToast(tool, `${start}–${end}`), action: { label: translate('되돌리기'), run } })
}

function paintUndoToast(tool: Painting, time: string): SnackMessage {
  if (tool === 'erase') return { text: translate('{time} 지웠어요', { time }), icon: 'eraser' }
  const marker = timetableMarker()
  if (tool === 'meal')
    return { text: markerToast(currentMarkerCatalog(), marker, time), icon: <MarkerIcon marker={marker} font={15} /> }
  const tint = penColour()
  return { text: translate('{time} 칠했어요', { time }), icon: 'highlighter', ...(tint && { tint }) }
}
