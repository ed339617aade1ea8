// What a phone shows of painting: the bubble, a frame around the cell under the finger, and afterwards the way to undo it.
import { useEffect, useState } from 'react'
import { hexWithAlpha, PAPER_INK } from '../../../core/page/colours.ts'
import { paintCursorRect } from '../../../core/touch/paint-feedback.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { type PaintStrokeEvent, paintStrokeEvents } from '../../../ui/input/events.ts'
import { toastCount } from '../../../ui/overlays/toast.ts'
import { fingerOf, PaintBubble, penColour, useTouchStroke } from './bubbles.tsx'
import { RangePaintPrompt } from './range-prompt.tsx'
import { offerUndo } from './undo-snack.tsx'

export function TouchPaintFeedback() {
  const stroke = useTouchStroke()
  useEffect(tellOfStrokes, [])
  return (
    <>
      <PaintCursor stroke={stroke} />
      {stroke && <PaintBubble stroke={stroke} />}
      <RangePaintPrompt />
    </>
  )
}

function tellOfStrokes(): () => void {
  let [before, told] = [plannerStore.getState().data, toastCount()]
  return paintStrokeEvents.on((event) => {
    if (event.phase === 'start') [before, told] = [plannerStore.getState().data, toastCount()]
    const isDone = event.phase === 'end' && !plannerStore.atSnapshot(before)
    // What was rubbed out with its words has been told by now.
    if (isDone && event.tool !== 'note' && told === toastCount()) offerUndo(event.tool, event)
  })
}

/** It fades where the stroke ended. */
function PaintCursor({ stroke }: { stroke: PaintStrokeEvent | null }) {
  const [last, setLast] = useState(stroke)
  if (stroke && stroke !== last) setLast(stroke)
  if (last?.source !== 'daily' || !last.layer?.width) return null
  const colour = last.tool === 'paint' ? penColour() : last.tool === 'erase' ? undefined : PAPER_INK.pen
  return (
    <div
      className={stroke ? 'ph-paint-cursor' : 'ph-paint-cursor off'}
      aria-hidden
      style={{
        ...paintCursorRect(last.layer, fingerOf(last)),
        borderColor: hexWithAlpha(colour ?? PAPER_INK.soft, 0.95),
      }}
      onTransitionEnd={() => stroke || setLast(null)}
    />
  )
}
