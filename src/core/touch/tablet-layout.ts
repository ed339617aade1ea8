// Where the paper lies on a tablet: one page or the open book, between the edges of the screen and the rail or the bottom bar.
import { clamp } from '../base/numbers.ts'
import { insetRect, type Rect, rectBottom, rectRight, rectXYWH, type Size, unionOfRects } from '../base/rect.ts'
import { RINGS_OUTSIDE } from '../page/rings.ts'
import { bindingEdgeOf, fitPage, PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import { SPREAD_GUTTER } from '../page/spread.ts'
import type { PageKind } from '../records/types.ts'
import type { BindingAxis } from './arbiter.ts'
import {
  type RailLayout,
  type RailSide,
  railReserve,
  type ResizeEffect,
  toolRailLayout,
  withDecorating,
} from './rail-layout.ts'

export type Insets = Readonly<Record<'top' | 'right' | 'bottom' | 'left', number>>

export interface TabletScreen extends Size {
  readonly insets: Insets
}

export type PageSlot = 'main' | 'verso' | 'recto'

export interface PlacedPage {
  readonly slot: PageSlot
  readonly rect: Rect
}

export interface TabletBook {
  readonly axis: BindingAxis
  readonly verso: Rect
  readonly recto: Rect
  /** The middle of the gutter, across the binding. */
  readonly hinge: number
  readonly gutter: number
  readonly bounds: Rect
}

export interface TabletLayout {
  /** `narrow` has the bottom bar, `desk` the rail. */
  readonly mode: 'narrow' | 'desk'
  readonly arrangement: 'single' | 'book-h' | 'book-v'
  /** Pixels for each design unit. */
  readonly u: number
  readonly pages: readonly [PlacedPage, ...PlacedPage[]]
  readonly book: TabletBook | null
  /** What the paper may use. */
  readonly desk: Rect
  readonly reserve: Partial<Insets>
  readonly bar: Rect | null
}

interface TabletWish extends TabletScreen {
  readonly kind: PageKind
  readonly side: RailSide
  readonly allowSpread: boolean
  /** A planner is open. */
  readonly book: boolean
}

export const NARROW_BELOW = 500
const TABLET_BAR = { height: 54, reserve: 58, aboveInset: 8, tightBelow: 360 } as const
/** Two pages are shown when they cost next to nothing of their size, and can still be read. */
const BOOK = { leastShare: 0.95, leastU: 0.33 }

export const bindingAxis = (kind: PageKind): BindingAxis => (bindingEdgeOf(kind) === 'leading' ? 'h' : 'v')
export const ringsStripThickness = (u: number): number => Math.ceil(RINGS_OUTSIDE * u) + 4

/** Of the width between the insets. */
const tabletBarWidth = (available: number) => Math.max(0, available - 2 * (available < TABLET_BAR.tightBelow ? 6 : 10))

function within(area: Rect, { top = 0, right = 0, bottom = 0, left = 0 }: Partial<Insets>): Rect {
  const { x, y, width, height } = insetRect(area, top, left, bottom, right)
  return rectXYWH(x, y, Math.max(1, width), Math.max(1, height))
}

const safeArea = ({ width, height, insets }: TabletScreen) => within(rectXYWH(0, 0, width, height), insets)

/** `rail` is the room that the rail asks for. */
export function tabletMainLayout(wish: TabletWish, rail: number): TabletLayout {
  const { kind, side } = wish
  const safe = safeArea(wish)
  const narrow = wish.width < NARROW_BELOW
  const reserve = narrow ? { bottom: TABLET_BAR.reserve } : { [side]: Math.max(0, rail - 12) }
  const margin = narrow ? 8 : 12
  const axis = bindingAxis(kind)
  const deskWith = (rings: number) =>
    within(within(safe, reserve), {
      top: axis === 'v' ? rings : margin,
      left: axis === 'h' ? rings : margin,
      right: margin,
      bottom: margin,
    })
  // The rings take their room from the page, and are as large as it is: twice is near enough.
  const besideRings = (desk: Rect) => deskWith(ringsStripThickness(fitPage(kind, desk).scale))
  const bare = deskWith(margin)
  const desk = besideRings(besideRings(bare))
  const { scale: u, width, height } = fitPage(kind, desk)
  const chrome = { mode: narrow ? 'narrow' : 'desk', reserve, bar: narrow ? barIn(safe) : null } as const

  const open = wish.allowSpread && wish.book && !narrow ? bookIn(bare, kind) : null
  if (open && open.u >= Math.max(BOOK.leastShare * u, BOOK.leastU)) {
    const { verso, recto } = open.book
    const pages = [
      { slot: 'verso', rect: verso },
      { slot: 'recto', rect: recto },
    ] as const
    return { ...chrome, ...open, arrangement: `book-${axis}`, pages, desk: bare }
  }
  // In the middle of the screen, as far as the rail lets it.
  const x = clamp(safe.x + (safe.width - width) / 2, desk.x, rectRight(desk) - width)
  const y = clamp(safe.y + (safe.height - height) / 2, desk.y, rectBottom(desk) - height)
  const pages = [{ slot: 'main', rect: { x, y, width, height } }] as const
  return { ...chrome, arrangement: 'single', u, pages, book: null, desk }
}

function barIn(safe: Rect): Rect {
  const { height, aboveInset } = TABLET_BAR
  const width = tabletBarWidth(safe.width)
  return rectXYWH(safe.x + (safe.width - width) / 2, rectBottom(safe) - aboveInset - height, width, height)
}

function bookIn(desk: Rect, kind: PageKind): { readonly u: number; readonly book: TabletBook } {
  const page = PAGE_DESIGN_SIZE[kind]
  const axis = bindingAxis(kind)
  const [dx, dy] = axis === 'h' ? [page.width + SPREAD_GUTTER, 0] : [0, page.height + SPREAD_GUTTER]
  const u = Math.min(desk.width / (page.width + dx), desk.height / (page.height + dy))
  const x = desk.x + (desk.width - (page.width + dx) * u) / 2
  const y = desk.y + (desk.height - (page.height + dy) * u) / 2
  const verso = rectXYWH(x, y, page.width * u, page.height * u)
  const recto = { ...verso, x: x + dx * u, y: y + dy * u }
  const gutter = SPREAD_GUTTER * u
  const hinge = (axis === 'h' ? recto.x : recto.y) - gutter / 2
  return { u, book: { axis, verso, recto, hinge, gutter, bounds: unionOfRects([verso, recto]) } }
}

/** What a wider rail does to the paper. A single week fills the width, so it always loses. */
export function resizeEffect(kind: PageKind, before: TabletLayout, after: TabletLayout): ResizeEffect {
  if (before.arrangement !== after.arrangement) return 'changes'
  if (kind === 'weekly' && before.arrangement === 'single') return 'shrinks'
  return after.u >= 0.99 * before.u ? 'keeps' : 'shrinks'
}

export interface TabletPlan {
  readonly layout: TabletLayout
  /** The rail as it is when unfolded. */
  readonly rail: RailLayout
  /** The room that the rail takes, folded or not; 0 with the bottom bar. */
  readonly railRoom: number
  /** What neither the insets nor the rail or bar cover. */
  readonly visible: Rect
}

export function tabletPlan(wish: TabletWish & { readonly collapsed: boolean; readonly pens: number }): TabletPlan {
  const { kind, pens, side, collapsed } = wish
  const safe = safeArea(wish)
  const wide = (reserve: number) =>
    resizeEffect(kind, tabletMainLayout(wish, railReserve('single')), tabletMainLayout(wish, reserve))
  const tools = toolRailLayout({ available: safe.height, pens, kind, wide })
  const rail = kind === 'monthly' ? tools : withDecorating(tools, safe.height, pens)
  const room = railReserve(collapsed ? 'collapsed' : rail.mode)
  const layout = tabletMainLayout(wish, room)
  const railRoom = layout.bar ? 0 : room
  const barRoom = layout.bar ? TABLET_BAR.height + 2 * TABLET_BAR.aboveInset : 0
  return { layout, rail, railRoom, visible: within(safe, { [side]: railRoom, bottom: barRoom }) }
}

export const pageRectOfSlot = ({ pages }: { pages: readonly PlacedPage[] }, slot: PageSlot): Rect | null =>
  pages.find((page) => page.slot === slot)?.rect ?? null

/** The paper moved up, out of the keyboard's way. */
export function liftedLayout(layout: TabletLayout, lift: number): TabletLayout {
  if (lift === 0) return layout
  const up = (rect: Rect) => ({ ...rect, y: rect.y - lift })
  const { book, pages } = layout
  return {
    ...layout,
    pages: pages.map(({ slot, rect }) => ({ slot, rect: up(rect) })) as [PlacedPage],
    book: book && {
      ...book,
      verso: up(book.verso),
      recto: up(book.recto),
      bounds: up(book.bounds),
      hinge: book.axis === 'v' ? book.hinge - lift : book.hinge,
    },
  }
}

/** How far a field must go up to clear the keyboard; its top never goes above the ceiling. */
export function liftOfSpan(span: { top: number; bottom: number }, keyboardTop: number, ceiling: number): number {
  return Math.max(0, Math.min(span.bottom + 12 - keyboardTop, span.top - ceiling))
}

/** What the bottom bar has room for: the planner's button, the arrows, or only smaller buttons. */
export function tabletBarVariants(available: number) {
  const tight = available < TABLET_BAR.tightBelow
  const [button, separator, gap, padding] = tight ? [41, 4, 0, 5] : [48, 5, 2, 8]
  const fits = (buttons: number, separators: number) =>
    buttons * button + separators * separator + (buttons + separators - 1) * gap + 2 * padding <=
    tabletBarWidth(available)
  const roomy = available >= 464 && fits(8, 4)
  return { tight, roomy, arrows: roomy || fits(7, 3) }
}
