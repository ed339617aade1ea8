// Where the cells of the gallery lie for a width and a number of columns, and how zooming changes that number.

import { clamp } from '../base/numbers.ts'
import type { Point, Rect } from '../base/rect.ts'

export type GalleryDevice = 'desktop' | 'tablet' | 'phone'

/** `targets` are the widths of cells that zooming offers. */
const forms = {
  phone: { targets: [340, 168, 110, 78, 52], start: 110, gap: 6 },
  tablet: { targets: [300, 200, 140, 100, 70, 48], start: 140, gap: 10 },
  desktop: { targets: [280, 190, 132, 96, 68, 46], start: 132, gap: 10 },
} as const

export const GALLERY_GRID = {
  inset: 16,
  maxColumns: 16,
  aspect: 2000 / 1277,
  labelH: 22,
  labelMin: 72,
  header: 44,
  headerCompact: 32,
  compactFrom: 8,
  sectionGap: 16,
  top: 8,
  /** A pinch beyond this factor changes the columns in any case. */
  commit: 1.15,
  wheel: 80,
} as const
const G = GALLERY_GRID

export interface SectionRun {
  readonly id: string
  /** The place of its first entry among those shown. */
  readonly start: number
  readonly count: number
}

export interface GridSection extends SectionRun {
  /** The tops of its heading and of its first row. */
  readonly y: number
  readonly itemsY: number
  readonly rows: number
}

export interface GalleryLayout {
  readonly columns: number
  readonly cell: number
  /** With the label. */
  readonly cellH: number
  readonly label: number
  readonly header: number
  readonly gap: number
  readonly sections: readonly GridSection[]
  readonly height: number
}

export function gallerySectionRuns(entries: readonly { readonly section: string }[]): SectionRun[] {
  const runs: { id: string; start: number; count: number }[] = []
  entries.forEach(({ section }, start) => {
    const last = runs.at(-1)
    if (last?.id === section) last.count++
    else runs.push({ id: section, start, count: 1 })
  })
  return runs
}

export function galleryLayout(
  width: number,
  columns: number,
  device: GalleryDevice,
  runs: readonly SectionRun[],
  /** All that is listed are pages for weeks or months, which lie. */
  lying = false,
): GalleryLayout {
  const { gap } = forms[device]
  const cell = (width - 2 * G.inset - (columns - 1) * gap) / columns
  const label = cell >= G.labelMin ? G.labelH : 0
  const cellH = (lying ? cell / G.aspect : cell * G.aspect) + label
  const header = columns >= G.compactFrom ? G.headerCompact : G.header
  let height: number = G.top
  const sections = runs.map((run) => {
    const section = { ...run, y: height, itemsY: height + header, rows: Math.ceil(run.count / columns) }
    height += header + section.rows * (cellH + gap) - gap + G.sectionGap
    return section
  })
  return { columns, cell, cellH, label, header, gap, sections, height }
}

const sectionOf = ({ sections }: GalleryLayout, index: number) => sections.findLastIndex(({ start }) => start <= index)

export function galleryCellRect(layout: GalleryLayout, index: number): Rect {
  const { columns, cell, cellH, gap, sections } = layout
  const { start, itemsY } = sections[sectionOf(layout, index)]!
  const [row, column] = [Math.floor((index - start) / columns), (index - start) % columns]
  return { x: G.inset + column * (cell + gap), y: itemsY + row * (cellH + gap), width: cell, height: cellH }
}

/** The entries whose rows reach into a band of the content; `to` is the first that does not. */
export function visibleCells(layout: GalleryLayout, top: number, bottom: number): { from: number; to: number } {
  if (!layout.sections.length) return { from: 0, to: 0 }
  const from = anchorAt(layout, { x: -Infinity, y: top }).index
  return { from, to: anchorAt(layout, { x: Infinity, y: bottom }).index + 1 }
}

/** A spot in a cell, which zooming keeps at its height in the view. */
export interface GridAnchor {
  readonly index: number
  /** From the cell's top, 0, to its bottom, 1. */
  readonly fy: number
}

export function anchorAt(layout: GalleryLayout, { x, y }: Point): GridAnchor {
  const { columns, cell, cellH, gap, sections } = layout
  const { start, count, itemsY, rows } = sections.findLast((section) => section.y <= y) ?? sections[0]!
  const row = clamp(Math.floor((y - itemsY) / (cellH + gap)), 0, rows - 1)
  const column = clamp(Math.floor((x - G.inset) / (cell + gap)), 0, columns - 1)
  const index = start + Math.min(count - 1, row * columns + column)
  return { index, fy: clamp((y - itemsY - row * (cellH + gap)) / cellH, 0, 1) }
}

/** The entry one row up or down, in the same column where the row has it. */
export function galleryGridMove(layout: GalleryLayout, index: number, step: 1 | -1): number {
  const { columns, sections } = layout
  const at = sectionOf(layout, index)
  const own = sections[at]!
  const row = Math.floor((index - own.start) / columns) + step
  const inside = row >= 0 && row < own.rows
  const section = inside ? own : sections[at + step]
  if (!section) return index
  const toRow = inside ? row : step > 0 ? 0 : section.rows - 1
  return section.start + Math.min(section.count - 1, toRow * columns + ((index - own.start) % columns))
}

// Zooming

function columnsFor(width: number, target: number, device: GalleryDevice): number {
  const { gap } = forms[device]
  return clamp(Math.floor((width - 2 * G.inset + gap) / (target + gap)), 1, G.maxColumns)
}

/** From the fewest to the most. */
export const galleryColumns = (width: number, device: GalleryDevice): number[] => [
  ...new Set(forms[device].targets.map((target) => columnsFor(width, target, device))),
]

export const galleryStartColumns = (width: number, device: GalleryDevice): number =>
  columnsFor(width, forms[device].start, device)

export function nearestColumns(choices: readonly number[], wanted: number): number {
  const distance = (columns: number) => Math.abs(Math.log(columns / wanted))
  return choices.reduce((best, columns) => (distance(columns) < distance(best) - 1e-9 ? columns : best))
}

/** A step below 0 makes the pages larger. */
export function stepColumns(choices: readonly number[], current: number, step: number): number {
  const all = [...new Set([...choices, current])].sort((a, b) => a - b)
  return all[clamp(all.indexOf(current) + step, 0, all.length - 1)]!
}

/** `sum` is what is left over for the next turn of the wheel. */
export function wheelZoomStep(before: number, deltaY: number, inLines: boolean): { step: number; sum: number } {
  const sum = before + deltaY * (inLines ? 40 : 1)
  return Math.abs(sum) >= G.wheel ? { step: Math.sign(sum), sum: 0 } : { step: 0, sum }
}

/** The columns during a pinch that began with `start`, and the scale that still has to be shown on top of them. */
export function pinchColumns(choices: readonly number[], start: number, scale: number) {
  const columns = nearestColumns(choices, start / scale)
  return { columns, rest: (scale * columns) / start }
}

export function releaseColumns(choices: readonly number[], start: number, scale: number): number {
  const { columns } = pinchColumns(choices, start, scale)
  const meant = Math.abs(Math.log(scale)) > Math.log(G.commit)
  return columns === start && meant ? stepColumns(choices, start, scale > 1 ? -1 : 1) : columns
}
