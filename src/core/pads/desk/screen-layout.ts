// Where the pads of a snapshot lie on the screen: in the column, and on the memo page of an open book.
import { clamp } from '../../base/numbers.ts'
import { type Point, type Rect, rectRight, rectXYWH } from '../../base/rect.ts'
import { ringStripWidths } from '../../page/rings.ts'
import { normalizePad } from '../records.ts'
import { MEMO_SPACING } from '../spacing.ts'
import type { PadSnapshot, SideTab, SpreadPage } from './records.ts'
import { memoViewLayout, type SideGeometry, type SideLayout, type SidePad } from './side-column.ts'
import type { SideScene } from './side-drop.ts'
import { layoutMemoPage, type MemoPageLayout } from './spread-memo.ts'
import type { StoredPad } from './squares.ts'

export interface DeskRoom {
  readonly paper: Rect
  /** The work area of the paper's screen, and the pixels of that screen for one of the desktop. */
  readonly visible: Rect
  readonly scale: number
  /** The planner window's corner. */
  readonly corner: Point
  readonly attachments: readonly Rect[]
  readonly palettes: readonly Rect[]
  /** Two pages are shown: the column has pinned pads only. */
  readonly pinOnly: boolean
  readonly collapsed: boolean
  /** How much of the planner's foot the open drawer covers. */
  readonly drawer?: number
}

export interface DeskLayout {
  readonly scene: SideScene & DeskRoom
  readonly column: SideLayout
  /** The column as it would be beside one page and unfolded: free places are looked for here. */
  readonly slots: SideLayout
  readonly memo: MemoPageLayout | null
  readonly pages: readonly SpreadPage[] | null
  /** Those of the column, then those of the memo page. */
  readonly pads: readonly SidePad[]
  readonly tab: SideTab | null
}

export const shifted = <Thing extends Point>(thing: Thing, by: Point): Thing => ({
  ...thing,
  x: thing.x + by.x,
  y: thing.y + by.y,
})

/** Beside an open book, what stands further off than the rings would, and this much more, takes no room from the column. */
const NEAR_BOOK = 38

export function layoutDesk(snapshot: PadSnapshot, pads: readonly StoredPad[], room: DeskRoom): DeskLayout {
  const { page, today, memo: shown } = snapshot
  const { paper, corner, pinOnly, collapsed } = room
  const reach = paper.x - ringStripWidths('daily', paper.width).outside - NEAR_BOOK
  const attachments = room.attachments.filter((part) => !pinOnly || rectRight(part) >= reach)
  const scene = { ...room, attachments, page, today }
  const onScreen = shown && { ...shown, verso: shifted(shown.verso, corner), recto: shifted(shown.recto, corner) }
  const memo = layoutMemoPage(onScreen ?? null, pads, today, room.drawer)
  const content = { page, today, pads: pads.filter(({ id }) => !memo?.pads.some((pad) => pad.id === id)) }
  const column = memoViewLayout(scene, { ...content, collapsed })!
  const slots = pinOnly || collapsed ? memoViewLayout({ ...scene, pinOnly: false }, content)! : column
  const pages = snapshot.pages?.map((one) => ({ ...one, rect: shifted(one.rect, corner) })) ?? []
  // Where the column has no room the tab opens the memo board, which shows the pads of every page and of today.
  const onBoard = new Set(
    pads.filter(({ item }) => ['pin', `d:${today}`].includes(normalizePad(item).at)).map(({ id }) => id),
  )
  const count = column.tab?.ids.filter((id) => collapsed || onBoard.has(id)).length ?? 0
  const tab = count > 0 ? tabRect(slots.geo) : null
  return {
    scene,
    column,
    slots,
    memo,
    pages: pages.length > 0 ? pages : null,
    pads: [...column.pads, ...(memo && !memo.hidden ? memo.pads : [])],
    tab: tab && { ...tab, count, why: collapsed ? 'collapsed' : 'noRoom' },
  }
}

export function tabRect({ A, E, T, D, B }: SideGeometry, height = 96): Rect | null {
  const { tabW } = MEMO_SPACING
  return E - A < tabW ? null : rectXYWH(E - tabW, clamp(D - height / 2, T, B - height), tabW, height)
}
