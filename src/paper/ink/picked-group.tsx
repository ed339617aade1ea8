// The frame and the handles around a picked group, and the group itself while it is dragged.
import { type CSSProperties, useEffect, useLayoutEffect, useRef } from 'react'
import { grownFrame, inkBounds, type InkFrame, type InkPlacement, placedFrame } from '../../core/ink/frames.ts'
import type { StoredGroup } from '../../core/ink/groups.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import { inkText } from '../../core/ink/texts.ts'
import { INK_SELECT_COLOUR } from '../../core/page/colours.ts'
import type { PageKey } from '../../core/records/types.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { onEditKeyChange } from '../../ui/state/editing.ts'
import { usePageScale } from '../frame/page-context.ts'
import { usePicked } from '../gestures/picked.ts'
import { type InkRoom, LONGEST_CANVAS_SIDE, paintPlaced, useInkResolution } from './paint.ts'
import { handleInkKey } from './picking.ts'
import { clearInkPick, useInkSession } from './session-store.ts'
import { inkLayers } from './surfaces.ts'

/**
 * Ink units become layout units here: with a unit of 0.3, an x of 100 lands 30 from the left edge.
 */
export const frameStyle = ({ x, y, w, h }: InkFrame, unit: number): CSSProperties => ({
  position: 'absolute',
  left: x * unit,
  top: y * unit,
  width: w * unit,
  height: h * unit,
})

const CORNERS = ['nw', 'ne', 'sw', 'se']

type GroupProps = Required<InkRoom> & { readonly group: StoredGroup }

export function PickedGroup({ at, ...props }: GroupProps & { readonly at: PageKey }) {
  const { group, unit } = props
  // Only a drag of this very record moves the frame. Without one, `to` is null and the stored
  // placement counts.
  const to = useInkSession(({ drag }) => (drag?.group.item === group.item ? drag.to : null))
  // Layout units for one screen pixel, so that the frame's measures hold at any zoom: a page scale
  // of 0.5 gives 2. The floor of 0.05 keeps it at 20 or less.
  const pixel = 1 / Math.max(0.05, usePageScale())
  usePicked({
    own: '[data-ink-picked]',
    onKey: (event) => inkLayers.has(at) && handleInkKey(inkLayers.get(at)!, event),
    letGo: clearInkPick,
  })
  // Once a field is being edited the keys belong to it, so the pick is dropped. A null key means
  // that editing has ended, and leaves the pick alone.
  useEffect(() => onEditKeyChange((_, key) => key !== null && clearInkPick()), [])

  // The slop is in screen pixels: `pixel` takes it to layout units and the division by `unit` to
  // ink units.
  const frame = grownFrame(placedFrame(inkBounds(group.strokes), to ?? group), (InkLimits.hitSlop * pixel) / unit)
  const look = { '--pixel': `${pixel}px`, '--handle': isTouchForm() ? 30 : 14, color: INK_SELECT_COLOUR }
  return (
    <>
      {to && <DraggedGroup {...props} to={to} />}
      <div
        role="group"
        aria-label={inkText('a11y.ink', { n: group.strokes.length })}
        data-ink-picked={group.id}
        style={{ ...frameStyle(frame, unit), ...look }}
      >
        {CORNERS.map((corner) => (
          <div
            key={corner}
            role="button"
            aria-label={`${inkText('bigger')} · ${inkText('smaller')}`}
            data-ink-handle={corner}
          />
        ))}
      </div>
    </>
  )
}

/** Painted once, finer than its layer so that it may grow, and then only moved. */
function DraggedGroup({ group, to, ...room }: GroupProps & { readonly to: InkPlacement }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const bounds = grownFrame(inkBounds(group.strokes), 1)
  // Canvas pixels for each unit of the group's own strokes. It takes the stored `group.s` and not
  // `to.s`, so a drag that scales the group repaints nothing. The cap keeps the longer side near
  // half the longest canvas: bounds 1000 wide allow at most 2.048.
  const wanted = (2 * useInkResolution(room) * room.unit * group.s) / InkLimits.scale.usual
  const scale = Math.min(wanted, LONGEST_CANVAS_SIDE / 2 / Math.max(bounds.w, bounds.h))
  const { x, y } = bounds
  // `to` is no dependency, since a move changes only the style of the canvas. `x` and `y` stand in
  // for `bounds`, which is a new object at each render and would cause a repaint every time.
  useLayoutEffect(() => {
    const surface = canvas.current?.getContext('2d')
    if (!surface) return
    surface.reset()
    surface.scale(scale, scale)
    // Puts the corner of the bounds at the canvas's own corner, at a factor of 1. The group's
    // placement is left to the frame below.
    const origin = { x: -x, y: -y, s: InkLimits.scale.usual }
    for (const tool of ['marker', 'pen'])
      for (const stroke of group.strokes) if (stroke.tool === tool) paintPlaced(surface, stroke, origin, group.pa)
  }, [group, scale, x, y])
  const [width, height] = [Math.ceil(bounds.w * scale), Math.ceil(bounds.h * scale)]
  // Measured from the rounded pixels, so that the picture is not stretched: a width of 100.3 at
  // scale 2 takes 201 pixels and is shown as 100.5.
  const frame = placedFrame({ x, y, w: width / scale, h: height / scale }, to)
  return (
    <div data-ink-live={group.pa ? 'paint' : 'group'}>
      <canvas ref={canvas} width={width} height={height} style={frameStyle(frame, room.unit)} />
    </div>
  )
}
