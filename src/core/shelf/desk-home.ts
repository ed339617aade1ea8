// Where the books and the card of the picked one stand on the sheet of the desktop's shelf. In pixels.
import type { Rect } from '../base/rect.ts'

export const DESK_HOME = {
  margin: 40,
  /** From the sheet's edge to the books, below the heading. */
  top: 72,
  book: { width: 76, height: 102 },
  gap: 20,
  /** Above the books, where the open one stands higher. */
  raise: 8,
  /** The board under the books. */
  ledge: 10,
  name: 22,
  /** Rows of books to be seen at once. */
  mostRows: 3,
  ruleGap: 28,
  card: { height: 330, least: 100, gap: 24, radius: 18, cover: { width: 90, height: 121 }, wide: 560 },
  heat: { weeks: 12, cell: 10, gap: 3 },
} as const

const { margin, top, book, gap, raise, ledge, name, mostRows, ruleGap, card } = DESK_HOME
export const SHELF_ROW_HEIGHT = raise + book.height + ledge + name

export interface DeskHomeLayout {
  readonly perRow: number
  readonly rows: number
  readonly scrolls: boolean
  readonly shelf: Rect
  readonly card: Rect
  /** The lines of the paper under it all. */
  readonly rules: { readonly first: number | null; readonly count: number }
}

export const countThatFits = (length: number, item: number, between: number): number =>
  Math.max(1, Math.floor((length + between) / (item + between)))

/** The book for a new planner stands behind the others. */
export function deskHomeLayout(paper: Rect, books: number): DeskHomeLayout {
  const width = paper.width - 2 * margin
  const perRow = countThatFits(width, book.width, gap)
  const needed = Math.ceil((books + 1) / perRow)
  const bottom = paper.y + paper.height
  const cardTopBelow = (rows: number) => paper.y + top + rows * SHELF_ROW_HEIGHT + card.gap
  // In a very small window the shelf scrolls earlier, or nothing of the card would be left.
  let rows = Math.min(mostRows, needed)
  while (rows > 1 && bottom - margin - cardTopBelow(rows) < card.least) rows--
  const shelf = { x: paper.x + margin, y: paper.y + top, width, height: rows * SHELF_ROW_HEIGHT }
  const cardTop = cardTopBelow(rows)
  const first = paper.y + top - 12 + ruleGap
  const count = Math.max(0, Math.ceil((bottom - 8 - first) / ruleGap))
  return {
    perRow,
    rows,
    scrolls: needed > rows,
    shelf,
    card: { x: shelf.x, y: cardTop, width, height: Math.min(card.height, bottom - margin - cardTop) },
    rules: { first: count ? first : null, count },
  }
}
