// The book as a phone or tablet shows it on screen, and the room beside it.
import {
  type Point,
  type Rect,
  rectBottom,
  rectMidX,
  rectMidY,
  rectRight,
  rectXYWH,
  unionOfRects,
} from '../../base/rect.ts'
import { PAGE_SIZE } from '../geometry.ts'

/** The rest of the desk's measures are `MEMO_SPACING`. */
export const PAD_GEOMETRY = {
  /** Pixels: the smallest target for a finger, the smallest pad to write on, and the smallest that shows its pin. */
  target: { ios: 44, android: 48 },
  approachBelow: 200,
  pinAbove: 120,
} as const

/** Page units. */
const RINGS_STRIP = 38

export interface BookPlace {
  readonly page: 'daily' | 'weekly'
  /** Two daily pages lie side by side, two weekly pages above each other. */
  readonly book: 'single' | 'landscape' | 'portrait'
  /** Pixels for a page unit. */
  readonly u: number
  readonly origin: Point
  readonly gapPt: number
  readonly rings?: Rect | null
  readonly tabs?: Rect | null
}

interface Surroundings {
  readonly view: Rect
  readonly rail?: Rect | null
  readonly bars?: readonly Rect[]
}

export interface TouchBookFrame extends BookPlace, Surroundings {
  readonly platform: keyof typeof PAD_GEOMETRY.target
  /** 1 where the book just fits. */
  readonly z: number
  readonly phone?: true
}

export function padBoardRect({ page, book, u, origin, gapPt: gap, rings, tabs }: BookPlace) {
  const [pw, ph] = [PAGE_SIZE[page].width * u, PAGE_SIZE[page].height * u]
  const first = rectXYWH(origin.x, origin.y, pw, ph)
  const second = book === 'landscape' ? { ...first, x: first.x + pw + gap } : { ...first, y: first.y + ph + gap }
  const rect = book === 'single' ? first : unionOfRects([first, second])
  return { rect, attachments: [rings ?? [], tabs ?? []].flat(), ph }
}

/** The rectangles of the pages are in the units of the layer that is zoomed. */
export function tabletBookFrame(
  layer: Pick<BookPlace, 'page' | 'u'> & {
    readonly pages: readonly [Rect, Rect?]
    readonly zoom: Point & { readonly z: number }
  },
  around: Surroundings,
): TouchBookFrame {
  const {
    page,
    pages: [verso, recto],
    zoom: { x, y, z },
  } = layer
  const place = { page, u: layer.u * z, origin: { x: z * verso.x + x, y: z * verso.y + y } }
  if (!recto) return { ...around, ...singlePage(place), platform: 'android', z }
  const between = page === 'daily' ? recto.x - rectRight(verso) : recto.y - rectBottom(verso)
  const book = page === 'daily' ? 'landscape' : 'portrait'
  return { ...around, ...place, book, gapPt: Math.max(0, between * z), platform: 'android', z }
}

export function phoneBookFrame(
  page: BookPlace['page'],
  { x, y, u }: Point & { readonly u: number },
  fittedU: number | null,
  around: Omit<Surroundings, 'rail'>,
): TouchBookFrame {
  return {
    ...around,
    ...singlePage({ page, u, origin: { x, y } }),
    platform: 'android',
    z: fittedU ? u / fittedU : 1,
    phone: true,
  }
}

function singlePage({ page, u, origin }: Pick<BookPlace, 'page' | 'u' | 'origin'>): BookPlace {
  const [strip, { width, height }] = [RINGS_STRIP * u, PAGE_SIZE[page]]
  const rings =
    page === 'daily'
      ? rectXYWH(origin.x - strip, origin.y, strip, height * u)
      : rectXYWH(origin.x, origin.y - strip, width * u, strip)
  return { page, u, origin, book: 'single', gapPt: 0, rings }
}

/** The room for the column of pads: what is in view, less the rail and the bars. */
export function padGeometryOnPage(frame: TouchBookFrame) {
  const { view, rail, bars = [] } = frame
  const { rect: paper, ph: unitH, attachments } = padBoardRect(frame)
  const isLow = (bar: Rect) => rectMidY(bar) > rectMidY(view)
  const left = Math.max(view.x, rail && rectMidX(rail) < rectMidX(view) ? rectRight(rail) : view.x)
  const top = Math.max(view.y, ...bars.filter((bar) => !isLow(bar)).map(rectBottom))
  const bottom = Math.min(rectBottom(view), ...bars.filter(isLow).map(({ y }) => y))
  const visible = rectXYWH(left, top, Math.max(0, rectRight(view) - left), Math.max(0, bottom - top))
  return { paper, unitH, attachments, visible, sizePage: frame.page, touch: true }
}
