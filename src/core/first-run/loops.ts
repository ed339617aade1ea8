// How far the lessons' drawings are at each second of their loops.
import { smoothstep } from '../base/numbers.ts'

/** A corner rests, is lifted, held, and falls back: from 0 to 1 and back. */
export function turnPhase(seconds: number): number {
  const part = (seconds % 3.6) / 3.6
  return smoothstep(0.18, 0.58, part) - smoothstep(0.74, 1, part)
}

export const PAINT_STROKES = [
  { row: 0, first: 0, last: 5, pen: 0 },
  { row: 1, first: 0, last: 2, pen: 0 },
  { row: 1, first: 3, last: 5, pen: 1 },
  { row: 2, first: 0, last: 3, pen: 1 },
  { row: 4, first: 1, last: 5, pen: 2 },
] as const

const PAINT_CELLS = PAINT_STROKES.reduce((sum, { first, last }) => sum + last - first + 1, 0)

/** Blank, painted at an even pace, full for a while, wiped. */
export function paintedCells(seconds: number): number {
  const at = seconds % 7.5
  if (at < 5.7) return (PAINT_CELLS * Math.max(0, at - 0.5)) / 5.2
  return PAINT_CELLS * (1 - smoothstep(7.05, 7.5, at))
}

/** The strokes that have begun, each with the cells that it covers so far. */
export function strokesAt(painted: number) {
  let left = painted
  return PAINT_STROKES.flatMap((stroke) => {
    const whole = stroke.last - stroke.first + 1
    const cells = Math.min(whole, left)
    left -= cells
    return cells > 0 ? [{ ...stroke, cells, filling: cells < whole }] : []
  })
}
