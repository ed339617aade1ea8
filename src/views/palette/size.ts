// How large the palette is drawn: whole where there is room, else smaller, else with a list of pens that scrolls.
import { EDGE_HANDLE, isSideEdge, lengthened, type PaletteSide } from '../../core/window/palette-edge.ts'
import type { Size } from '../../core/base/rect.ts'

/** The body at its full size, with the part of its height that the list of pens takes. */
export interface BodySize extends Size {
  readonly pens: number
  /** How much longer it gets with the tools that only some pages have. */
  readonly reserve?: number
}

export interface PaletteFit {
  readonly zoom: number
  /** The height of a column that had to be shortened, and of its pens, before zooming. */
  readonly column?: { readonly height: number; readonly pens: number }
}

/** First the palette becomes a little smaller, then its pens begin to scroll, then it becomes as small as can be read. */
const ZOOMS = [0.8, 0.6] as const
const LEAST_PENS = 92
/** Room that the palette leaves above and below itself. */
const AIR = 16 + 2 * EDGE_HANDLE.margin

export function fitPaletteZoom({ height, pens }: Pick<BodySize, 'height' | 'pens'>, room: number): PaletteFit {
  if (room <= 0 || height <= room) return { zoom: 1 }
  const [first, last] = ZOOMS
  if (height * first <= room) return { zoom: room / height }
  const least = Math.min(LEAST_PENS, pens)
  const others = height - pens
  const shortened = Math.floor(room / first)
  if (shortened - others >= least) return { zoom: first, column: { height: shortened, pens: shortened - others } }
  const shortest = others + least
  if (shortest * last <= room) return { zoom: room / shortest, column: { height: shortest, pens: least } }
  return { zoom: last, column: { height: Math.floor(room / last), pens: least } }
}

/**
 * `room` is what the screen or the window offers. All tools have to fit into it that any page may have, and what the open page leaves of
 * that is kept behind the card: so the arrows stay under the pointer while pages with tools of their own come and go.
 */
export function fitPalette(body: BodySize, edge: PaletteSide, room: Size): PaletteFit & { readonly spare: number } {
  const { reserve = 0, pens } = body
  const longest = lengthened(body, edge, reserve)
  if (!isSideEdge(edge)) {
    const zoom = Math.min(1, Math.max(ZOOMS[1], (room.width - AIR) / longest.width))
    return { zoom, spare: reserve * zoom }
  }
  const { zoom, column } = fitPaletteZoom({ height: longest.height, pens }, room.height - AIR)
  if (!column) return { zoom, spare: reserve * zoom }
  const height = Math.min(body.height, column.height)
  const shown = Math.max(column.pens, height - (body.height - pens))
  return { zoom, column: { height, pens: shown }, spare: (column.height - height) * zoom }
}

export function fittedBody(body: Size, { zoom, column }: PaletteFit): Size {
  return { width: body.width * zoom, height: (column?.height ?? body.height) * zoom }
}

const evenCeil = (value: number) => 2 * Math.ceil(value / 2 - 1e-6)

/** The window round the palette's card. */
export function paletteWindowSize({ width, height }: Size): Size {
  return { width: evenCeil(width + 2 * EDGE_HANDLE.margin), height: evenCeil(height + 2 * EDGE_HANDLE.margin) }
}

export function paletteHandleSize(side: PaletteSide): Size {
  const { handleThickness, handleLength } = EDGE_HANDLE
  return isSideEdge(side)
    ? { width: handleThickness, height: handleLength }
    : { width: handleLength, height: handleThickness }
}

/** The scroll position that shows an item with a little air; the present one when it shows already. */
export function paletteScrollTo(scroll: number, view: number, top: number, height: number): number {
  if (top < scroll) return Math.max(0, top - 4)
  return top + height > scroll + view ? top + height - view + 4 : scroll
}
