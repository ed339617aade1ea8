// Where the flat shelf shows its covers and ledges, measured for the canvas that lies over it.
import { type Rect, rectBottom, rectRight } from '../../core/base/rect.ts'

export interface ShelfPlaces {
  readonly view: { readonly width: number; readonly height: number }
  readonly clip: Rect
  readonly books: readonly { readonly id: string; readonly rect: Rect }[]
  readonly ledges: readonly { readonly y: number; readonly x0: number; readonly x1: number }[]
}

/** Rings and page edges stand out beside a cover. */
const SIDE_REACH_PX = 40

/** The canvas is this much wider than the shelf's parent on either side, as the shelf is: the first book's rings lie there. */
export const CANVAS_MARGIN_PX = 8

/** In the canvas's pixels, also while the parent is scaled on its way in. */
export function shelfPlaces(shelf: HTMLElement, parent: HTMLElement): ShelfPlaces {
  const box = parent.getBoundingClientRect()
  const { clientWidth, clientHeight } = parent
  const view = { width: clientWidth + 2 * CANVAS_MARGIN_PX, height: clientHeight }
  const [across, down] = [box.width > 0 ? clientWidth / box.width : 1, box.height > 0 ? clientHeight / box.height : 1]
  const inParent = (element: Element): Rect => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return {
      x: (x - box.x) * across + CANVAS_MARGIN_PX,
      y: (y - box.y) * down,
      width: width * across,
      height: height * down,
    }
  }
  const clip = inParent(shelf)
  const inSight = (rect: Rect) =>
    rectRight(rect) >= clip.x - SIDE_REACH_PX &&
    rect.x <= rectRight(clip) + SIDE_REACH_PX &&
    rectBottom(rect) > clip.y + 0.5 &&
    rect.y < rectBottom(clip) - 0.5
  const books = [...shelf.querySelectorAll<HTMLElement>('.fw-book[data-book-id]')].flatMap((book) => {
    const cover = book.querySelector('.fw-book-cover')
    const rect = cover && inParent(cover)
    return rect && inSight(rect) ? [{ id: book.dataset.bookId!, rect }] : []
  })
  const ledges = Array.from(shelf.querySelectorAll('.fw-row-ledge'), inParent).map((rect) => ({
    y: rect.y,
    x0: Math.max(rect.x, clip.x),
    x1: Math.min(rectRight(rect), rectRight(clip)),
  }))
  return { view, clip, books, ledges }
}
