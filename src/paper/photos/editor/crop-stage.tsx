// The picture under its crop: dragged, pinched, zoomed by the wheel, and cut by the handles of the frame.
import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react'
import type { Point, Rect, Size } from '../../../core/base/rect.ts'
import { cropMatrix, panCrop, photoFrameBox, zoomCrop } from '../../../core/photos/crop.ts'
import { distance } from '../../../core/photos/placing.ts'
import type { PhotoCrop } from '../../../core/photos/record.ts'
import {
  type CropHandle,
  cropStageBox,
  cropWithin,
  draggedCropBox,
  toggleCropZoom,
  zoomCropAbout,
} from '../../../core/photos/stage.ts'
import { photoText } from '../../../core/photos/texts.ts'
import { useLatest } from '../../../ui/overlays/floating.tsx'
import { rectStyle } from '../../frame/page-drawing.tsx'
import type { CropEditing } from './crop-history.ts'
import { sliderStep } from './slider-keys.ts'

/**
 * Across, then down: -1 is the left or top edge, 1 the right or bottom, and 0 means the handle
 * does not lie at an edge of that axis.
 */
const CORNERS: readonly CropHandle[] = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
]
/**
 * Offered only while the aspect is free.
 */
const SIDES: readonly CropHandle[] = [
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
]
/** For each pixel of the wheel; with Ctrl it is a pinch on a trackpad. */
const WHEEL_ZOOM = { plain: 0.0018, pinch: 0.01 }

interface Gesture {
  /** As it was when the last finger came or went. */
  readonly crop: PhotoCrop
  /**
   * Null when the picture itself is moved or pinched.
   */
  readonly handle: CropHandle | null
  /**
   * By pointer id. `from` stays fixed for the whole gesture, `at` follows the finger.
   */
  readonly fingers: Map<number, { readonly from: Point; at: Point }>
}

/**
 * Panning and pinching change the crop at once, as passing changes reckoned from the crop at the
 * gesture's start. Dragging a handle only moves the drawn frame, and the crop is cut on release.
 */
export function CropStage({ src, editing }: { src: string; editing: CropEditing }) {
  const { crop, W, H, change } = editing
  const stage = useRef<HTMLDivElement>(null)
  const gesture = useRef<Gesture | null>(null)
  // Null until the observer first reports; without a size there is no box, and neither picture nor
  // frame is drawn.
  const [size, setSize] = useState<Size | null>(null)
  const [moving, setMoving] = useState(false)
  const [dragged, setDragged] = useState<Rect | null>(null)
  const box = size && cropStageBox(size, crop)

  const pointOf = ({ clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>): Point => {
    const { x, y } = stage.current!.getBoundingClientRect()
    return { x: clientX - x, y: clientY - y }
  }
  // The listener is attached once, so it goes through a ref to reach the box and crop of the
  // latest render.
  const onWheel = useLatest((event: WheelEvent) => {
    event.preventDefault()
    // The exponential makes equal turns up and down cancel out. A `deltaY` of 100 gives
    // exp(-0.18), about 0.84; with Ctrl it gives exp(-1), about 0.37.
    const [factor, at] = [Math.exp(-event.deltaY * WHEEL_ZOOM[event.ctrlKey ? 'pinch' : 'plain']), pointOf(event)]
    // Ignored during a gesture, whose next move starts from its own stored crop and would
    // overwrite the zoom.
    if (box && !gesture.current) change((now) => zoomCropAbout(now, factor, box, at, W, H), true)
  })
  useEffect(() => {
    const own = stage.current!
    const sizes = new ResizeObserver(() => setSize({ width: own.clientWidth, height: own.clientHeight }))
    const listener = (event: WheelEvent) => onWheel.current(event)
    sizes.observe(own)
    // Must not be passive, or `preventDefault` would have no effect and the page could scroll or
    // zoom.
    own.addEventListener('wheel', listener, { passive: false })
    return () => {
      sizes.disconnect()
      own.removeEventListener('wheel', listener)
    }
  }, [onWheel])

  // Starts afresh from the current crop and finger positions whenever a finger comes or goes, so
  // the picture does not jump. No points means the gesture is over.
  const begin = (points: [id: number, at: Point][], handle: CropHandle | null) => {
    gesture.current = points.length
      ? { crop, handle, fingers: new Map(points.map(([id, at]) => [id, { from: at, at }])) }
      : null
    setMoving(points.length > 0)
    setDragged(null)
  }
  const fingersBut = (gone: number) =>
    [...(gesture.current?.fingers ?? [])].flatMap(([id, { at }]): [number, Point][] => (id === gone ? [] : [[id, at]]))

  const press = (event: PointerEvent, handle: CropHandle | null) => {
    if (event.button !== 0) return
    // Handles lie inside the stage. Without this, the stage's own handler would run next and
    // replace the gesture by one without a handle.
    event.stopPropagation()
    stage.current!.setPointerCapture(event.pointerId)
    const others = fingersBut(event.pointerId)
    // A second finger turns a handle drag into a pinch, and the frame dragged so far is dropped
    // uncut.
    begin([...others, [event.pointerId, pointOf(event)]], others.length ? null : handle)
  }
  const move = (event: PointerEvent) => {
    const finger = gesture.current?.fingers.get(event.pointerId)
    if (!finger || !box) return
    const { crop: start, handle, fingers } = gesture.current!
    // Two fingers count; a third is tracked but does not steer. These are the same objects as in
    // the map, so they show the position set on the next line.
    const [one, other] = fingers.values()
    finger.at = pointOf(event)
    const by = { x: finger.at.x - finger.from.x, y: finger.at.y - finger.from.y }
    if (handle) return setDragged(draggedCropBox(box, handle, by, size, start.ar !== 'free'))
    // Turns screen pixels into picture pixels, with one scale for both axes: in a box 300 wide
    // over a crop 600 wide, a drag of 10 pans by 20.
    if (!one || !other)
      return change(() => panCrop(start, (by.x * start.w) / box.width, (by.y * start.w) / box.width, W, H), true)
    // The middle of the starting points stays the centre throughout, so moving both fingers along
    // together does not pan.
    const middle = { x: (one.from.x + other.from.x) / 2, y: (one.from.y + other.from.y) / 2 }
    // At least 1 on both sides, so fingers on the same spot cannot divide by zero. From 100 apart
    // to 150 gives 1.5.
    const factor = Math.max(1, distance(one.at, other.at)) / Math.max(1, distance(one.from, other.from))
    change(() => zoomCropAbout(start, factor, box, middle, W, H), true)
  }
  const release = ({ pointerId }: PointerEvent, kept: boolean) => {
    // Lifting a finger also loses its capture, so this runs twice; the second time the finger is
    // already gone. If the capture is lost without a lift, `kept` is false and the cut is dropped.
    if (!gesture.current?.fingers.has(pointerId)) return
    if (kept && box && dragged) change((now) => cropWithin(now, box, dragged, W, H))
    // A finger that remains goes on as a pan.
    begin(fingersBut(pointerId), null)
  }

  return (
    <div
      ref={stage}
      className={moving ? 'crop-stage moving' : 'crop-stage'}
      onPointerDown={(event) => press(event, null)}
      onPointerMove={move}
      onPointerUp={(event) => release(event, true)}
      onLostPointerCapture={(event) => release(event, false)}
      onDoubleClick={(event) => {
        const at = pointOf(event)
        if (box) change((now) => toggleCropZoom(now, box, at, W, H))
      }}
    >
      {box && (
        <>
          <img
            src={src}
            alt=""
            width={W}
            height={H}
            draggable={false}
            style={{
              left: box.x,
              top: box.y,
              transform: `matrix(${cropMatrix(crop, W, H, box.width, box.height).join()})`,
            }}
          />
          <div
            role="slider"
            tabIndex={0}
            aria-label={photoText('crop.zoom')}
            aria-valuemin={100}
            aria-valuemax={400}
            aria-valuenow={Math.round((photoFrameBox(W, H, crop.q).Wn / crop.w) * 100)}
            className={`qm-ui crop-frame ${moving ? 'thirds' : crop.a ? 'ninths' : ''}`}
            style={rectStyle(dragged ?? box)}
            onKeyDown={(event) => {
              const step = sliderStep(event)
              // A step of 1 zooms in by 1.1, a step of -1 out by the same factor.
              if (step) change((now) => zoomCrop(now, 1.1 ** step, W, H))
            }}
          >
            {[...(crop.ar === 'free' ? SIDES : []), ...CORNERS].map((handle) => (
              <i
                key={handle.join()}
                data-across={handle[0]}
                data-down={handle[1]}
                onPointerDown={(event) => press(event, handle)}
              />
            ))}
          </div>
        </>
      )}
    </div>
  )
}
