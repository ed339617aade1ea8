// The coil in the gutter of an open book. Its drawing and the outline of the window are both made from these figures.
import type { Size } from '../base/rect.ts'
import { RING_STYLE } from './rings.ts'

/** Design units, but for `oblique`: how far a loop reaches along the binding for each unit across it. */
export const COIL_GEOMETRY = { holeInset: 15, twin: RING_STYLE.twin, wire: RING_STYLE.wire, oblique: 0.24 } as const

/** The desktop's two pages have one hole more than a single sheet. */
export const SPREAD_RING_CENTERS: readonly number[] = Array.from({ length: 20 }, (_, index) => 120 + 94.5 * index)
export const SPREAD_RING_HOLE: Size = { width: 13, height: 21 }

// In pixels, with `u` of them for each design unit.

export const coilRadius = (gutter: number, u: number): number => gutter / 2 + COIL_GEOMETRY.holeInset * u
export const coilWireWidth = (u: number): number => Math.max(0.9, COIL_GEOMETRY.wire * u)
/** The strip of a page that lies under the rings. */
export const coilRingSpan = (u: number): number => Math.ceil(21 * u)

/** Along the binding, from the start of the page: two wires run through each hole. */
export function coilWirePositions(centres: readonly number[], u: number): number[] {
  return centres.flatMap((centre) => [(centre - COIL_GEOMETRY.twin) * u, (centre + COIL_GEOMETRY.twin) * u])
}
