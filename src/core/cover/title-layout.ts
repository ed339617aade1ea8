// Where the title's card and what belongs to it stand on a free cover, and writing in columns.
import { type Point, type Rect, rectBottom, rectXYWH } from '../base/rect.ts'
import { COVER_FACE_LAYOUT } from '../front/layout.ts'
import { graphemesOf } from '../lettering/breaks.ts'
import type { CoverTitle } from './design.ts'
import type { TitleLayer } from './layer-records.ts'

const L = COVER_FACE_LAYOUT.daily

/** What a version without free covers shows for a title at this height. */
export function nearestTitlePos(y: number): CoverTitle['pos'] {
  const distance = (pos: CoverTitle['pos']) => Math.abs(L.posY[pos] - y)
  return (['mid', 'top', 'bottom'] as const).reduce((best, pos) => (distance(pos) < distance(best) ? pos : best))
}

export const titleCentre = ({ xy, pos }: TitleLayer): Point => xy ?? { x: L.cx, y: L.posY[pos] }

export interface TitleCardLayout {
  readonly centre: Point
  readonly card: Rect
  readonly nameBox: Rect
  readonly nameSize: number
  readonly subSize: number
  /** The baseline of the subtitle; beside a vertical title the middle of its column. */
  readonly subAt: number
  /** The baseline of the period. */
  readonly period: number | null
  readonly tag: Rect | null
}

/** From the card to the baseline of the days. */
const LEAST_PERIOD_GAP = 40
const PERIOD_ROOM = { width: 540, height: 40 }

/** Before the title is turned about its centre. */
export function titleCardLayout(title: TitleLayer): TitleCardLayout {
  const n = title.size / 100
  const centre = titleCentre(title)
  const [length, thickness, band] = [L.card[0] * n, L.card[1] * n, title.sub ? L.subLine * n : 0]
  const [width, height] = title.vt ? [thickness + band, length] : [length, thickness + band]
  const card = rectXYWH(centre.x - width / 2, centre.y - height / 2, width, height)
  const subSize = L.name * n * L.subScale
  const bottom = rectBottom(card)
  // Low on the cover it moves up to the card before it changes sides: above there are often photos.
  const below = Math.max(bottom + LEAST_PERIOD_GAP, Math.min(bottom + L.textGap, L.periodMax))
  return {
    centre,
    card,
    nameBox: title.vt
      ? rectXYWH(card.x + 20 * n + band, card.y + 45 * n, thickness - 36 * n, length - 90 * n)
      : rectXYWH(card.x + 45 * n, card.y + 16 * n, length - 90 * n, thickness - 36 * n),
    nameSize: L.name * n,
    subSize,
    subAt: title.vt ? card.x + 30 * n + subSize / 2 : rectBottom(card) - 30 * n,
    period: !title.period ? null : below <= L.periodMax ? below : card.y - 60,
    tag: title.tag && rectXYWH(...L.tag),
  }
}

/** The days as they are printed; null when the title shows none. */
export function periodRoom(title: TitleLayer): Rect | null {
  const { centre, period } = titleCardLayout(title)
  if (period === null) return null
  const { width, height } = PERIOD_ROOM
  return rectXYWH(centre.x - width / 2, period - 0.8 * height, width, height)
}

export const COLUMN_PITCH = 1.25

export interface VerticalGrid {
  readonly cell: number
  /** The characters of each column, from the right to the left. */
  readonly columns: readonly (readonly string[])[]
  readonly w: number
  readonly h: number
  /** Each by the middle of its cell. */
  readonly glyphs: readonly (Point & { readonly g: string })[]
}

export function verticalTitleGrid(text: string, cell: number, height: number): VerticalGrid {
  const room = Math.max(1, Math.floor(height / cell))
  const columns = text.split('\n').flatMap((line) => {
    const all = graphemesOf(line)
    return Array.from({ length: Math.max(1, Math.ceil(all.length / room)) }, (_, at) =>
      all.slice(at * room, (at + 1) * room),
    )
  })
  const w = (columns.length - 1) * COLUMN_PITCH * cell + cell
  const glyphs = columns.flatMap((column, at) =>
    column.map((g, row) => ({ g, x: w - cell / 2 - at * COLUMN_PITCH * cell, y: (row + 0.5) * cell })),
  )
  return { cell, columns, w, h: Math.max(1, ...columns.map(({ length }) => length)) * cell, glyphs }
}

/** In two columns at most, as far as shrinking helps. */
export function fitVerticalTitle(text: string, size: number, box: Rect): VerticalGrid {
  const smallest = 0.45 * size
  for (let cell = size; ; cell = Math.max(smallest, cell * 0.94)) {
    const grid = verticalTitleGrid(text.replace(/[\r\n]+/g, ' '), cell, box.height)
    if (cell <= smallest || (grid.columns.length <= 2 && grid.w <= box.width + 0.01)) return grid
  }
}

/** How much of the spare room lies before a text. */
export const ALIGN_SHARE = { l: 0, c: 0.5, r: 1 } as const

/** The grid of a vertical name with its top left corner. */
export function verticalName(name: string, title: TitleLayer): Point & { readonly grid: VerticalGrid } {
  const { nameBox, nameSize } = titleCardLayout(title)
  const grid = fitVerticalTitle(name, nameSize, nameBox)
  const y = nameBox.y + (nameBox.height - grid.h) * ALIGN_SHARE[title.al]
  return { grid, x: nameBox.x + (nameBox.width - grid.w) / 2, y }
}
