// The sheets that a turn is made of: a page in a layer over the window, with what makes it look like a sheet that moves.

import { useLayoutEffect, useRef, type CSSProperties, type ReactNode, type Ref } from 'react'
import { bindingEdgeOf } from '../../core/page/sizes.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { PageKind } from '../../core/records/types.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { positionKey, type PagePosition } from '../../store/nav/position.ts'
import { cloneRingsForSheet, ringsElementOf } from './rings-copy.ts'

interface PageSheetProps {
  readonly position: PagePosition
  readonly page: Rect
  readonly zIndex: number
  /** A sheet that turns takes no presses, and brings its shade and its rings along. */
  readonly turns: boolean
  readonly live: boolean
  readonly ref: Ref<HTMLDivElement>
  readonly children?: ReactNode
}

export function PageSheet({ position, page, zIndex, turns, live, ref, children }: PageSheetProps) {
  const { kind, day, week, front, slot } = position
  const still = turns || !live
  return (
    <div
      ref={ref}
      className="qm-page-layer"
      data-page={live ? positionKey(position) : undefined}
      data-turns={turns ? '' : undefined}
      inert={!live}
      style={{ ...layer, zIndex, pointerEvents: still ? 'none' : undefined }}
    >
      <PageFace kind={kind} day={day} week={week} front={front} slot={slot} interactive={live} tabs>
        {children}
      </PageFace>
      {turns && <div data-turn-veil="" style={{ ...box(page), zIndex: 50, background: '#000', opacity: 0 }} />}
      {turns && <RingsCopy page={page} />}
    </div>
  )
}

const layer: CSSProperties = { position: 'fixed', inset: 0, overflow: 'hidden' }

const box = ({ x, y, width, height }: Rect): CSSProperties => ({
  position: 'absolute',
  left: x,
  top: y,
  width,
  height,
  pointerEvents: 'none',
})

/** The part of the rings that lies on the sheet, so that it turns with the sheet. */
function RingsCopy({ page: { x, y, width, height } }: { page: Rect }) {
  const place = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const rings = ringsElementOf(place.current?.parentElement ?? null)
    const copy = rings && cloneRingsForSheet(rings)
    if (copy) place.current?.append(copy)
    return () => copy?.remove()
  }, [])
  const corners = [`${x}px ${y}px`, `${x + width}px ${y}px`, `${x + width}px ${y + height}px`, `${x}px ${y + height}px`]
  return (
    <div
      ref={place}
      style={{
        position: 'absolute',
        inset: 0,
        zIndex: 60,
        clipPath: `polygon(${corners.join(', ')})`,
        pointerEvents: 'none',
      }}
    />
  )
}

/** The shadow that a turning sheet casts near the binding on the page below. */
export function PageShade({ kind, page, ref }: { kind: PageKind; page: Rect; ref: Ref<HTMLDivElement> }) {
  const away = bindingEdgeOf(kind) === 'leading' ? 'right' : 'bottom'
  const shade = (strength: number) => `rgba(40, 36, 30, ${strength})`
  const background = `linear-gradient(to ${away}, ${shade(0.22)}, ${shade(0.06)} 45%, ${shade(0)} 80%)`
  return <div ref={ref} style={{ ...box(page), position: 'fixed', zIndex: 2, background }} />
}
