// Which pads lie on the desk of a phone or a tablet, and where. Pixels of the screen while the camera rests.
import { type Point, type Rect, rectContains, rectXYWH } from '../../base/rect.ts'
import { padBoardRect, type TouchBookFrame } from '../../pads/desk/book-frame.ts'
import { layoutBoard } from '../../pads/desk/desk-board.ts'
import { layoutMemoFrame, type MemoFrame, memoPageDays } from '../../pads/desk/memo-page.ts'
import { type MemoTab, type TabletDesk, tabletMemoFrame } from '../../pads/desk/memo-tab.ts'
import { dayPadsOf, readPads } from '../../pads/desk/order.ts'
import { rectOfSquare, type StoredPad, touchPadSide } from '../../pads/desk/squares.ts'
import { touchDeskSideLayout, touchedPad, type TouchSideLayout, type TouchSidePad } from '../../pads/desk/touch-side.ts'
import type { PadSize } from '../../pads/geometry.ts'
import { daysOfView, deskPadsAt, type PageView } from '../../pads/on-page.ts'
import type { ExtEntry, HasExt } from '../../records/ext-bag.ts'
import type { DayKey } from '../../records/types.ts'

/**
 * What both devices need to lay out their pads. `device` in the scenes below tells the two apart,
 * and the functions here branch on it.
 */
interface Shown {
  readonly inFront: PageView
  readonly today: DayKey
  readonly visible: Rect
  /** 1 where the paper just fits. */
  readonly z: number
}

export interface PhoneDeskScene extends Shown {
  readonly device: 'phone'
  readonly frame: TouchBookFrame
}

export type TabletDeskScene = Shown &
  TabletDesk & {
    readonly device: 'tablet'
    /** The pages that lie open, without the memo page. */
    readonly papers: readonly Rect[]
    readonly menu: Rect | null
    readonly bars: readonly Rect[]
  }

export type PadDeskScene = PhoneDeskScene | TabletDeskScene

export interface TabletDeskLayout {
  readonly frame: MemoFrame
  readonly tab: MemoTab | null
  readonly pads: readonly TouchSidePad[]
  /** The pads of the memo page's day, also while it is closed. */
  readonly memoCount: number
}

/**
 * `drawn` holds the laid out pads under one name for both devices, so that hit tests need not ask
 * which one they have. `records` are kept for later measuring.
 */
interface Laid {
  readonly records: readonly ExtEntry[]
  readonly drawn: readonly TouchSidePad[]
}

export type PhoneDeskModel = PhoneDeskScene & Laid & { readonly side: TouchSideLayout | null }
export type TabletDeskModel = TabletDeskScene & Laid & { readonly board: TabletDeskLayout }
export type TouchDeskModel = PhoneDeskModel | TabletDeskModel

/** Only these are read, however many years the planner holds. */
export function deskRecordsOf(data: HasExt, scene: PadDeskScene): ExtEntry[] {
  const { today } = scene
  const days = scene.device === 'phone' ? daysOfView(scene.inFront, today) : memoPageDays(scene.memoPage, today)
  // Pinned pads come first, then those of each day under a key such as `d:2026-03-11`. A phone
  // takes the days of the page in front, a tablet those of the memo page, open or not.
  return ['pin', ...days.map((day) => `d:${day}`)].flatMap((at) => deskPadsAt(data, at))
}

export function deskSideModel(scene: PadDeskScene, records: readonly ExtEntry[]): TouchDeskModel {
  if (scene.device === 'tablet') {
    const board = tabletDeskLayout(scene, records)
    return { ...scene, records, drawn: board.pads, board }
  }
  const side = touchDeskSideLayout(scene.frame, records, scene.inFront, scene.today)
  // Without a side layout nothing is drawn, and `side` stays null for callers to test.
  return { ...scene, records, drawn: side?.pads ?? [], side }
}

export function tabletDeskLayout(desk: TabletDesk, records: readonly StoredPad[]): TabletDeskLayout {
  const { memoPage, today, visible } = desk
  // The count is taken before the frame, because `tabletMemoFrame` needs it. It comes from the
  // records and not from the drawn pads, which are missing while the memo page is closed.
  const memoCount = dayPadsOf(readPads(records), memoPageDays(memoPage, today)).length
  const { frame, tab } = tabletMemoFrame(desk, memoCount)
  const pinned = layoutBoard(records, frame, visible).pads
  // Either a missing memo page or a layout that comes back empty-handed ends as an empty list.
  const ofDay = (memoPage && layoutMemoFrame(records, memoPage, today, frame)?.pads) ?? []
  // The zone written here is what tells the two kinds apart afterwards: `top` is pinned, `bottom`
  // belongs to a day. The pills select their pads by it.
  const pads = [
    ...pinned.map((pad) => touchedPad({ ...pad, zone: 'top', tag: null }, 'android')),
    ...ofDay.map((pad) => touchedPad({ ...pad, zone: 'bottom' }, 'android')),
  ]
  return { frame, tab, pads, memoCount }
}

export function memoDayOf({ memoPage, today }: TabletDesk): DayKey | null {
  const days = memoPageDays(memoPage, today)
  // Today wins if the memo page covers it, as in the current week. Otherwise the first day stands
  // for the page, and a page without days gives null.
  return days.includes(today) ? today : (days[0] ?? null)
}

/** The side that a pad of this size has on this desk. */
export function deskPadSide(model: TouchDeskModel, sz: PadSize): number {
  // Pads are sized by the height of the paper, so they grow and shrink with it. The tablet derives
  // that height from the frame's scale, 1000 units times `k`, and the phone from the board itself.
  const unitH = model.device === 'tablet' ? 1000 * model.board.frame.k : padBoardRect(model.frame).ph
  return touchPadSide(sz, { unitH })
}

/**
 * The point is the middle: (120, 120) with side 150 gives a square from 45 to 195 both ways.
 */
export const squareAround = ({ x, y }: Point, side: number): Rect => rectXYWH(x - side / 2, y - side / 2, side, side)

/** The memo page counts as desk: it takes the same pads. */
export function isEmptyDeskSpot(model: TouchDeskModel, point: Point): boolean {
  // An absent rect contains nothing, so optional parts of the frame can be asked about without a
  // check.
  const over = (rect: Rect | undefined) => rect !== undefined && rectContains(rect, point)
  // A spot out of view or on a drawn pad is ruled out before the device matters.
  if (!over(model.visible) || model.drawn.map(rectOfSquare).some(over)) return false
  // The memo page has to be asked first, since it would otherwise be refused wherever `X` covers
  // it too.
  if (model.device === 'tablet') return over(model.board.frame.M) || !over(model.board.frame.X)
  const { rect, attachments } = padBoardRect(model.frame)
  return ![rect, ...attachments].some(over)
}
