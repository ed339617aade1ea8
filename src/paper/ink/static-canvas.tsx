// One layer of ink, from the strokes that it is given. A layer without strokes has no canvas.
import { type CSSProperties, useLayoutEffect, useMemo, useRef } from 'react'
import { decodeStrokes } from '../../core/ink/codec.ts'
import type { ShownGroup } from '../../core/ink/groups.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import type { StaticInkGroup } from '../../core/ink/on-pad.ts'
import { usePaperView } from '../frame/page-context.ts'
import { usePixelRatio } from '../frame/rings.tsx'
import { type InkLayerName, LayerPainter, type PlacedStroke, strokesOfLayer } from './layer-painter.ts'
import { type InkRoom, useInkResolution } from './paint.ts'
import { PrintedInk } from './printed-ink.tsx'

export interface LayerProps extends InkRoom {
  readonly layer: InkLayerName
  readonly style?: CSSProperties
  /** The page that is written on. Any other is painted whole before it shows: its picture may be taken at once. */
  readonly live?: boolean
}

/** For windows that hold no planner. */
export function StaticInkCanvas({ groups, ...props }: LayerProps & { readonly groups: readonly StaticInkGroup[] }) {
  const shown = useMemo(
    () =>
      groups.flatMap(({ st, x, y, s = InkLimits.scale.usual }): ShownGroup[] => {
        const strokes = decodeStrokes(st)
        return Array.isArray(strokes) ? [{ id: '', x, y, s, pa: false, strokes }] : []
      }),
    [groups],
  )
  return <GroupsCanvas {...props} groups={shown} />
}

export function GroupsCanvas({ groups, ...props }: LayerProps & { readonly groups: readonly ShownGroup[] }) {
  const strokes = useMemo(() => strokesOfLayer(groups, props.layer), [groups, props.layer])
  const Strokes = usePaperView().mode === 'print' ? PrintedInk : StrokesCanvas
  return strokes.length > 0 && <Strokes {...props} strokes={strokes} />
}

function StrokesCanvas(props: LayerProps & { readonly strokes: readonly PlacedStroke[] }) {
  const { strokes, layer, w, h, unit = 1, style, live = false } = props
  const canvas = useRef<HTMLCanvasElement>(null)
  const painter = useRef<LayerPainter | null>(null)
  const ratio = usePixelRatio()
  const resolution = useInkResolution(props)
  const [width, height] = [w, h].map((side) => Math.max(1, Math.round(side * resolution))) as [number, number]

  useLayoutEffect(() => {
    const surface = canvas.current?.getContext('2d')
    const own = surface && new LayerPainter(surface, resolution * unit, layer === 'paint')
    painter.current = own ?? null
    return () => own?.stop()
  }, [width, height, resolution, unit, layer])
  useLayoutEffect(() => painter.current?.show(strokes, live))

  return (
    <canvas
      ref={canvas}
      data-ink-layer={layer}
      aria-hidden
      width={width}
      height={height}
      style={{
        position: 'absolute',
        left: 0,
        top: 0,
        // The picture of a turning page takes a canvas pixel for pixel, whatever size it is given: only a transform stretches it.
        width: width / ratio,
        height: height / ratio,
        transform: `scale(${ratio / resolution})`,
        transformOrigin: '0 0',
        pointerEvents: 'none',
        ...(layer === 'paint' && { mixBlendMode: 'multiply' }),
        ...style,
      }}
    />
  )
}
