// Where the books and the card of the picked one stand on the glass of the touch forms, above the tilted paper. In pixels.
import type { Rect, Size } from '../base/rect.ts'
import { countThatFits, DESK_HOME } from './desk-home.ts'

export type ViewShape = 'phone' | 'tablet' | 'landscape' | 'wide'

/**
 * Only the proportions decide, not the size: 390 × 844 gives 0.46, a phone, and 820 × 1180 gives
 * 0.69, a tablet. A square counts as landscape. A height of 0 is taken as 1, so there is no
 * division by zero.
 */
export function formFactorOf({ width, height }: Size): ViewShape {
  const ratio = width / Math.max(1, height)
  return ratio < 0.58 ? 'phone' : ratio < 1 ? 'tablet' : ratio < 1.8 ? 'landscape' : 'wide'
}

const small = {
  book: { width: 66, height: 88 },
  gap: 14,
  pad: 16,
  header: 40,
  margin: 12,
  cover: { width: 84, height: 113 },
  cell: 10,
  radius: 28,
}
const large = {
  book: { width: 88, height: 118 },
  gap: 18,
  pad: 24,
  header: 48,
  margin: 48,
  cover: { width: 96, height: 129 },
  cell: 11,
  radius: 32,
}

/** `widest` is that of the glass, `card` the height that the card wants. */
const shapes = {
  phone: { ...small, widest: 560, card: 470 },
  wide: { ...small, widest: Infinity, card: 300 },
  tablet: { ...large, widest: 700, card: 340 },
  landscape: { ...large, widest: 920, card: 360 },
} satisfies Record<ViewShape, unknown>

/** Between panes, and above the paper. */
const APART = 12
/**
 * Caps the rows on a tablet and the height that the shelf may ask for in landscape. The wide form
 * does not use it and shows as many rows as its height holds.
 */
const MOST_ROWS = 2

export interface TouchShelfRoom {
  readonly view: Size
  readonly insets: { readonly top: number; readonly right: number; readonly bottom: number; readonly left: number }
  /** The number of planners. */
  readonly books: number
  readonly cardOpen?: boolean
  /** Where the tilted paper begins. */
  readonly paperTop: number
}

/**
 * What each form works out for itself. With a panel, shelf and card are the areas inside its
 * padding and below its header; without one they are the whole panes, padding and header included.
 */
interface Panes {
  /** The one glass that holds shelf and card; without it each has its own. */
  readonly panel?: Rect
  readonly shelf: Rect
  readonly card: Rect
  readonly perRow: number
  readonly rows: number
}

export type TouchShelfLayout = ReturnType<typeof shelfLayoutTouch>

/**
 * Measures the frame for the shape of the view, lets that shape's layout place the panes, and then
 * compares what they hold with what is wanted. On a phone the books run on sideways in their one
 * row; elsewhere they scroll down. The card scrolls when it got less height than its shape asks
 * for.
 */
export function shelfLayoutTouch(room: TouchShelfRoom) {
  const cls = formFactorOf(room.view)
  const frame = frameOf(room, cls)
  const panes = layouts[cls](frame)
  const { book, gap, rowH, cover, cell, pad, header, radius } = frame
  const overflows = frame.places > panes.perRow * panes.rows
  return {
    ...panes,
    cls,
    book,
    gap,
    rowH,
    cover,
    cell,
    pad,
    header,
    radius,
    scroll: !overflows ? ('none' as const) : cls === 'phone' ? ('x' as const) : ('y' as const),
    cardShown: cls !== 'phone' || room.cardOpen === true,
    cardScroll: panes.card.height < frame.card,
  }
}

/** The first row to show, so that `row` is among the `visible` ones. */
export const scrollRowFor = (row: number, visible: number, rows: number): number =>
  Math.max(0, Math.min(row - visible + 1, rows - visible))

/**
 * Takes the insets off the view and centres what is left, up to the widest glass: 820 less two
 * margins of 48 is 724, cut to 700, so x is 60. `paper` and `bottom` have the distance APART taken
 * off already, and the layouts must not take it off again.
 */
function frameOf({ view, insets, books, paperTop }: TouchShelfRoom, cls: ViewShape) {
  const shape = shapes[cls]
  const free = view.width - insets.left - insets.right
  const width = Math.min(free - 2 * shape.margin, shape.widest)
  const below = { phone: 10, wide: 10, tablet: 0.04 * view.height, landscape: 24 }[cls]
  return {
    ...shape,
    // The last place is that of the book that makes a new planner.
    places: books + 1,
    rowH: DESK_HOME.raise + shape.book.height + DESK_HOME.ledge + DESK_HOME.name,
    x: insets.left + (free - width) / 2,
    y: insets.top + below,
    width,
    paper: paperTop - APART,
    bottom: view.height - insets.bottom - APART,
  }
}

type Frame = ReturnType<typeof frameOf>

/**
 * As many full rows as fit under the header, but no more than the books need and at least one.
 */
const rowsWithin = ({ pad, header, rowH, places }: Frame, height: number, perRow: number) =>
  Math.max(1, Math.min(Math.ceil(places / perRow), Math.floor((height - 2 * pad - header) / rowH)))

const layouts: Readonly<Record<ViewShape, (frame: Frame) => Panes>> = {
  // The card hangs from the bottom edge and pays no heed to the paper. On 844 it gets its full 470
  // and begins at 328; on 640 only 382 are left below the shelf, so it is cut to that and scrolls.
  phone({ x, y, width, pad, header, rowH, book, gap, bottom, card }) {
    const shelf = { x, y, width, height: 2 * pad + header + rowH }
    const height = Math.min(card, bottom - (y + shelf.height + APART))
    const perRow = countThatFits(width - 2 * pad, book.width, gap)
    return { shelf, card: { x, y: bottom - height, width, height }, perRow, rows: 1 }
  },
  // Shelf and card stand side by side and end above the paper or the bottom edge, whichever comes
  // first. The shelf takes 46% of the width but stops at 420, and the card gets the rest.
  wide(frame) {
    const { x, y, width, pad, book, gap, paper, bottom } = frame
    const height = Math.min(paper, bottom) - y
    const shelf = { x, y, width: Math.min(Math.floor(width * 0.46), 420), height }
    const perRow = countThatFits(shelf.width - 2 * pad, book.width, gap)
    const card = { x: x + shelf.width + APART, y, width: width - shelf.width - APART, height }
    return { shelf, card, perRow, rows: rowsWithin(frame, height, perRow) }
  },
  // The card stands under the books in one panel. When the paper is high the card alone gives way:
  // with two rows 400 go to what is above it, and of a panel of 616.8 the card keeps 192.8 instead
  // of 340.
  tablet({ x, y, width, pad, header, rowH, book, gap, paper, places, card }) {
    const inner = { x: x + pad, width: width - 2 * pad }
    const perRow = countThatFits(inner.width, book.width, gap)
    const rows = Math.min(MOST_ROWS, Math.ceil(places / perRow))
    const aboveCard = pad + header + rows * rowH + APART
    const height = Math.min(aboveCard + card + pad, paper - y)
    return {
      panel: { x, y, width, height },
      shelf: { ...inner, y: y + pad + header, height: rows * rowH },
      card: { ...inner, y: y + aboveCard, height: height - aboveCard - pad },
      perRow,
      rows,
    }
  },
  landscape(frame) {
    const { x, y, width, pad, header, rowH, book, gap, paper, places, card } = frame
    const cardWidth = Math.floor((width - 2 * pad) * 0.44)
    const shelfWidth = width - 2 * pad - cardWidth - APART
    const perRow = countThatFits(shelfWidth, book.width, gap)
    // The taller of card and shelf sets the height: two rows need 316, less than the card's 360.
    // The panel may still be cut by the paper, so the rows are counted again from the height it
    // really got.
    const wanted = Math.max(card, Math.min(MOST_ROWS, Math.ceil(places / perRow)) * rowH)
    const height = Math.min(2 * pad + header + wanted, paper - y)
    const inner = { y: y + pad + header, height: height - 2 * pad - header }
    return {
      panel: { x, y, width, height },
      shelf: { ...inner, x: x + pad, width: shelfWidth },
      card: { ...inner, x: x + pad + shelfWidth + APART, width: cardWidth },
      perRow,
      rows: rowsWithin(frame, height, perRow),
    }
  },
}
