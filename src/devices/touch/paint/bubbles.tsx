// The bubble beside a painting finger or stylus: from when to when, and how long.
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { type Point, type Rect, rectCentre } from '../../../core/base/rect.ts'
import { normaliseHex, paletteColour } from '../../../core/page/colours.ts'
import { paintBubbleText, placePaintBubble, placeTabletPaintBubble } from '../../../core/touch/paint-feedback.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { RollingText } from '../../../ui/controls/rolling-text.tsx'
import { Icon } from '../../../ui/icons/icon.tsx'
import { type PaintStrokeEvent, paintStrokeEvents } from '../../../ui/input/events.ts'
import { timetableMarker } from '../../../ui/state/tool.ts'
import { MarkerIcon } from '../tool-art.tsx'
import './paint.css'

/** The latest word of the stroke under way; a mouse hides nothing and needs none. */
export function useTouchStroke(): PaintStrokeEvent | null {
  const [stroke, setStroke] = useState<PaintStrokeEvent | null>(null)
  useEffect(
    () =>
      paintStrokeEvents.on((event) => {
        // Any phase other than start or move ends the bubble. Mouse events are skipped altogether,
        // so they neither show a stroke nor clear one.
        if (event.pointerType !== 'mouse') setStroke(event.phase === 'start' || event.phase === 'move' ? event : null)
      }),
    [],
  )
  return stroke
}

export function penColour(): string | undefined {
  // Reads both stores at the moment of the call without subscribing, so a component sees a new
  // colour at its next drawing. The result is undefined when no category has the chosen id.
  const { category } = sharedStore.getState()
  const pen = plannerStore.getState().data.prefs.categories.find(({ id }) => id === category)
  return pen && normaliseHex(pen.hex)
}

export function PaintBubble({ stroke }: { stroke: PaintStrokeEvent }) {
  const bubble = useRef<HTMLDivElement>(null)
  // Placing needs the width of the text just drawn, so it is measured after each new stroke event
  // and set before the browser paints.
  useLayoutEffect(() => {
    const { style, offsetWidth } = bubble.current!
    const { left, top } = placePaintBubble(fingerOf(stroke), offsetWidth, innerWidth)
    style.translate = `${left}px ${top}px`
  }, [stroke])
  return (
    <div ref={bubble} className="touch-paint-bubble" role="status">
      <PaintToolIcon tool={stroke.tool} />
      <RollingText text={paintBubbleText(stroke)} value={stroke.minutes} />
    </div>
  )
}

function PaintToolIcon({ tool }: Pick<PaintStrokeEvent, 'tool'>) {
  if (tool === 'meal') return <MarkerIcon marker={timetableMarker()} font={15} />
  const colour = tool === 'paint' ? penColour() : undefined
  // Reached with a colour only while painting with a known pen. Painting without one falls through
  // to the highlighter icon, and erasing to the eraser.
  if (colour) return <i style={{ background: colour }} />
  return <Icon name={tool === 'erase' ? 'eraser' : tool === 'note' ? 'pencilLine' : 'highlighter'} font={15} />
}

export function TabletPaintBubble() {
  const stroke = useTouchStroke()
  if (!stroke) return null
  const finger = fingerOf(stroke)
  // Placed against the page under the finger, which is null when neither a page nor a usable layer
  // is found.
  const { x, y } = placeTabletPaintBubble(finger, pageRectAt(finger, stroke.layer))
  const { data, day } = plannerStore.getState()
  // A day without its own theme takes the planner's default. The accent stands in for tools other
  // than paint, and for paint without a pen.
  const { accent } = paletteColour(day(stroke.day).theme ?? data.prefs.defaultTheme)
  return (
    <div className="touch-paint-bubble small" role="status" style={{ left: Math.round(x), top: Math.round(y) }}>
      {stroke.tool === 'erase' ? (
        <Icon name="eraser" font={12} />
      ) : (
        <i style={{ background: (stroke.tool === 'paint' && penColour()) || accent }} />
      )}
      {paintBubbleText(stroke, '  ')}
    </div>
  )
}

/**
 * Viewport coordinates, the same ones that elementFromPoint and getBoundingClientRect use below.
 */
export const fingerOf = ({ clientX: x, clientY: y }: PaintStrokeEvent): Point => ({ x, y })

/** A stroke may leave its page: then the one that holds its timetable counts. */
function pageRectAt(point: Point, layer: Rect | null): Rect | null {
  // Gives undefined outside the viewport or off any page, which lets the fallbacks below take
  // their turn.
  const at = ({ x, y }: Point) => document.elementFromPoint(x, y)?.closest('[data-page-kind]')?.getBoundingClientRect()
  // Tries the page under the finger, then the page at the middle of the layer, then the layer
  // itself. A layer at x 100, y 50, 200 wide and 300 high is probed at 200, 200. With no layer, or
  // one of no width, the answer is null.
  return at(point) ?? (layer?.width ? (at(rectCentre(layer)) ?? layer) : null)
}
