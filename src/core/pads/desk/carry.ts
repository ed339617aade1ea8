// A pad or sticker on its way between the windows of the desktop: where it would land, and how it looks over the paper.
import { clamp01 } from '../../base/numbers.ts'
import { type Point, type Rect, rectCentre, rectContains, rectXYWH } from '../../base/rect.ts'
import type { ExtRecord, PageKey } from '../../records/types.ts'
import { PAGE_SIZE, padSideFor } from '../geometry.ts'
import { monthDaySlash } from '../../texts/dates.ts'
import { dayOfPlace } from '../paper-page.ts'
import { normalizePad } from '../records.ts'
import { monthDayWeekday, sideText } from '../side-texts.ts'
import type { DropRefusal } from './drop-places.ts'
import type { CarriedSticker, CarryStart, DrawnPad } from './records.ts'
import type { DeskLayout } from './screen-layout.ts'
import { sideDayLabel } from './side-column.ts'
import { dropGuide, type SideDrop, sideDrop } from './side-drop.ts'
import { drawnPad, type SideContent } from './side-model.ts'
import { memoFrameDrop } from './spread-memo.ts'
import type { Square } from './squares.ts'

export interface Held {
  readonly source: 'side' | CarryStart['source']
  /** As it is drawn, at the place where it is now. */
  readonly pad: DrawnPad
  /** The pointer's place on it. */
  readonly grab: Point
  readonly old: ExtRecord | null
  readonly deco?: CarriedSticker
  /** It lies on the paper already, and only the planner window moves it from page to page. */
  readonly paperItem: boolean
}

export type Landing = Exclude<SideDrop, { act: 'click' }>

export function heldFromPlanner(start: CarryStart): Held {
  if (start.source === 'sticker') {
    const { id, k, r = 0, accent } = start
    const s = start.side > 4 ? Math.min(start.side, 600) : 32
    const pad = { ...drawnPad({ id: id ?? 'sticker', item: {} }), s, h: s }
    return { source: 'sticker', pad, grab: { x: s / 2, y: s / 2 }, old: null, deco: { k, r, accent }, paperItem: !!id }
  }
  const { source, id, sz, look, text, fold, at = '', grab } = start
  const paperItem = source === 'paper'
  const pad = { ...drawnPad({ id, item: { sz, look, ...(paperItem && { text, fold }) } }), at }
  const hand = { x: (clamp01(grab.fx) || 0.5) * pad.s, y: (clamp01(grab.fy) || 0.1) * pad.h }
  return { source, pad, grab: hand, old: paperItem ? { loc: { at, on: 'page' } } : null, paperItem }
}

export const heldAt = (held: Held, pointer: Point): Held => ({
  ...held,
  pad: { ...held.pad, x: pointer.x - held.grab.x, y: pointer.y - held.grab.y },
})

export const rectOfHeld = ({ pad: { x, y, s, h } }: Held): Rect => rectXYWH(x, y, s, h)

const back = (why: DropRefusal): Landing => ({ act: 'back', why })

/** A pad hangs from the drawer's pointer by its top edge, and is meant for what lies under that. */
function aimOf(held: Held): Point {
  const { source, pad, grab } = held
  return source === 'drawer' ? { x: pad.x + grab.x, y: pad.y + grab.y } : rectCentre(rectOfHeld(held))
}

/** Where a thing would land if it were let go now, wherever it comes from. */
export function previewLanding(held: Held, layout: DeskLayout): Landing {
  const { source, pad, old, paperItem } = held
  const { scene, memo, pages } = layout
  const aim = aimOf(held)
  const pageAt = (point: Point) => pages?.find(({ rect }) => rectContains(rect, point))
  const onPaper = rectContains(scene.paper, aim)
  const onMemoPage = isOverMemoPage(held, layout)
  if (source === 'sticker') {
    if (!onPaper || onMemoPage) return back('stickerOnlyPaper')
    const takes = pages ? paperItem || pageAt(aim)?.takes : !['home', 'other'].includes(scene.page.kind)
    return takes ? { act: 'paper' } : back('stickerNoPage')
  }
  if (memo && onMemoPage) {
    const { at } = memo
    const dropped = memoFrameDrop(memo, pad, pad.sz, old)
    return {
      act: 'stick',
      zone: 'bottom',
      at,
      ...dropped,
      kind: 'day',
      kindChanged: source !== 'side' || pad.at !== at,
    }
  }

  const from = source === 'side' ? pad.zone : source
  const day = paperItem ? dayOfPlace(pad.at) : null
  const rect = onPaper ? rectXYWH(aim.x - pad.s / 2, aim.y - pad.s / 2, pad.s, pad.s) : rectOfHeld(held)
  const landing = sideDrop(scene, { from, day, old, rect, travel: Infinity }) as Landing
  if (!onPaper || paperItem) return landing
  // The cover takes new pads, and none from the desk.
  if (!pages) return scene.page.kind === 'cover' && source === 'drawer' ? { act: 'paper', at: 'cover' } : landing
  const page = pageAt(source === 'side' ? centreOfSquare(paperSheet(held, layout)) : aim)
  if (page?.takes === 'paper') return { act: 'paper', at: page.at }
  return page?.takes === 'cover' && source === 'drawer' ? { act: 'paper', at: 'cover' } : back('noPaperPads')
}

/** What the column shows of a carry: the guide with the landing square, and the thing itself. */
export function drawnCarry(held: Held, layout: DeskLayout, onPaper: boolean): Omit<SideContent, 'pads'> {
  const landing = previewLanding(held, layout)
  const refusal = landing.act === 'back' ? refusalText(held, landing.why) : null
  const others = layout.column.pads.filter(({ id }) => id !== held.pad.id)
  const { page, today, pinOnly } = layout.scene
  const label = pinOnly ? null : sideDayLabel(page, today)
  const square = landing.act === 'stick' ? landing.rect : null
  return {
    guide: dropGuide(layout.column.geo, others, held.pad, label, targetOf(landing), square),
    carry: { pad: padAsItLands(held, landing), deco: held.deco, onPaper, refusal },
  }
}

const targetOf = (landing: Landing) =>
  landing.act === 'stick' ? landing.zone : landing.act === 'paper' ? 'paper' : 'none'

function padAsItLands({ pad }: Held, landing: Landing) {
  if (landing.act !== 'stick') return pad
  const day = dayOfPlace(landing.at)
  return { ...pad, at: landing.at, zone: landing.zone, tag: day && monthDaySlash(day) }
}

const isOverMemoPage = (held: Held, { memo }: DeskLayout) => memo !== null && rectContains(memo.frame.M, aimOf(held))

export const isOverPaper = (held: Held, layout: DeskLayout): boolean =>
  rectContains(layout.scene.paper, rectCentre(rectOfHeld(held))) && !isOverMemoPage(held, layout)

export const centreOfSquare = ({ x, y, s }: Square): Point => ({ x: x + s / 2, y: y + s / 2 })

/** The square that the pad would have on the paper, held at the same point of it. */
export function paperSheet({ pad, grab, old }: Held, { scene: { page, paper } }: DeskLayout): Square {
  const kind = page.kind === 'weekly' || page.kind === 'month' ? page.kind : 'daily'
  const s = (padSideFor(pad.sz, kind, normalizePad(old ?? {}).pr) * paper.height) / PAGE_SIZE[kind].height
  const along = (corner: number, hand: number) => corner + hand - clamp01(hand / pad.s) * s
  return { x: along(pad.x, grab.x), y: along(pad.y, grab.y), s }
}

const refusalTexts: Partial<Record<DropRefusal, 'refuse.sticker' | 'refuse.right' | 'zone.noDay'>> = {
  stickerOnlyPaper: 'refuse.sticker',
  stickerNoPage: 'refuse.sticker',
  noDay: 'zone.noDay',
  outside: 'refuse.right',
}

/** A new pad without room beside the planner is made all the same: the memo board shows it. One that lies on the paper stays there. */
export const isForBoard = ({ source }: Held, why: DropRefusal): boolean => source === 'drawer' && why === 'noRoom'

export const refusalText = (held: Held, why: DropRefusal): string =>
  sideText(isForBoard(held, why) ? 'tab.noRoom' : (refusalTexts[why] ?? 'refuse.here'))

export function stuckToast(at: PageKey): string {
  const day = dayOfPlace(at)
  return day ? sideText('toast.day', { mdw: monthDayWeekday(day) }) : sideText('toast.pinned')
}

/** Times in milliseconds. */
export interface CarryWatch {
  readonly upSince?: number
  readonly askedAt?: number
}

const ASK_AFTER_MS = 120
const FORCE_AFTER_MS = 600

/** The button is up and no window has said so: first its window is asked to let go, then the carry is called off. */
export function carryWatchStep(state: CarryWatch, down: boolean | null, now: number) {
  if (down !== false) return { state: down ? {} : state, act: 'none' } as const
  const { upSince = now, askedAt } = state
  if (askedAt !== undefined) return { state, act: now - askedAt >= FORCE_AFTER_MS ? 'force' : 'none' } as const
  return now - upSince >= ASK_AFTER_MS
    ? ({ state: { upSince, askedAt: now }, act: 'ask' } as const)
    : ({ state: { upSince }, act: 'none' } as const)
}
