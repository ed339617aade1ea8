// Measures of a memo pad's paper, in units of its side, and where it is written on.

import { PAD_SIDE, type PadSize } from './geometry.ts'
import { DailyPageGeometry as P } from '../daily/layout.ts'
import { INSERT_BODY_WIDTH, tidyRegion, type WritingRegion } from '../page/regions.ts'

interface PadMeasures {
  /** The strip that sticks. */
  readonly glue: number
  readonly inset: number
  readonly font: number
  readonly line: number
}

const measures: Readonly<Record<PadSize, PadMeasures>> = {
  xs: { glue: 40, inset: 30, font: 32, line: 46 },
  s: { glue: 40, inset: 50, font: 36, line: 52 },
  m: { glue: 60, inset: 50, font: 42, line: 60 },
  l: { glue: 80, inset: 50, font: 50, line: 72 },
}

const sizeOr = (size: unknown): PadSize =>
  typeof size === 'string' && Object.hasOwn(measures, size) ? (size as PadSize) : 'm'

export function padMetrics(size: unknown, scale = 1) {
  const known = sizeOr(size)
  const { glue, inset, font, line } = measures[known]
  return {
    w: PAD_SIDE[known] * scale,
    glue: glue * scale,
    inset: inset * scale,
    font: font * scale,
    line: line * scale,
    textTop: (glue + inset / 2) * scale,
    /** The height of a folded pad. */
    folded: (glue + inset + line) * scale,
  }
}

/** What a look says of the writing on it. */
export interface PadWriting {
  readonly ref: string
  /** In thousandths of the side. */
  readonly textBox?: readonly [x: number, y: number, width: number, height: number] | null
  readonly pattern?: string | null
}

/** The region that is written on, and the lowest y that its text may reach. */
export function padRegions(look: PadWriting, size: unknown, face: string = 'daily'): { r: WritingRegion; end: number } {
  const { w: side, glue, inset, font, line } = padMetrics(size)
  const region = (r: Omit<WritingRegion, 'field'>, end: number) => ({ r: tidyRegion({ field: 'text', ...r }), end })

  // This one fits the block under the tasks.
  if (look.ref === 'base/memobox') {
    const width = face === 'tasks' ? INSERT_BODY_WIDTH : 722.5
    const box = { mode: 'sit', top: 24, pitch: P.pitch, count: 3, left: 20, width, fs: 46, snap: 'line' } as const
    return region(box, 24 + 3 * P.pitch)
  }
  if (look.textBox) {
    const [x, y, width, height] = look.textBox.map((part) => (part * side) / 1000) as [number, number, number, number]
    const count = Math.max(1, Math.floor(height / line))
    return region({ mode: 'centre', top: y, pitch: line, count, left: x, width, fs: font, snap: 'none' }, y + height)
  }
  if (look.pattern === 'grid') {
    const cell = 50
    const cols = Math.ceil(side / cell) - 1
    const grid = { x0: 0, y0: glue, cell, cols, rows: Math.floor((side - glue) / cell), first: 1, last: cols }
    const count = Math.max(1, Math.floor((side - glue) / (2 * cell)))
    const width = (cols - 1) * cell
    return region(
      { mode: 'centre', top: glue, pitch: 2 * cell, count, left: cell, width, fs: font, snap: 'grid', grid },
      side,
    )
  }
  const top = glue + inset / 2
  const lined = look.pattern === 'lined'
  return region(
    {
      mode: lined ? 'sit' : 'centre',
      top,
      pitch: line,
      count: Math.max(1, Math.floor((side - top - inset) / line)),
      left: inset,
      width: side - 2 * inset,
      fs: font,
      snap: lined ? 'line' : 'none',
    },
    side - inset,
  )
}
