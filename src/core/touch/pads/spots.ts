// Places for a pad that no finger puts down: a new one, or one that a row of its menu sends elsewhere.
import { rectCentre, rectMidX, rectRight, rectXYWH } from '../../base/rect.ts'
import { weekDays } from '../../calendar/weeks.ts'
import { boardSlot } from '../../pads/desk/desk-board.ts'
import { isMemoOpen, layoutMemoFrame, memoFrame, memoFrameLoc, memoFrameSlot } from '../../pads/desk/memo-page.ts'
import {
  defaultDeskLoc,
  freeSlot,
  locFromSideRect,
  memoViewLayout,
  squaresIn,
  zoneOf,
} from '../../pads/desk/side-column.ts'
import { deskLoc, rectOfSquare, type StoredPad, touchPadSide } from '../../pads/desk/squares.ts'
import { touchDeskFreeSpot } from '../../pads/desk/touch-side.ts'
import { padSideFor, type PadSize, PAGE_SIZE, TURN_CORNERS, WEEK_COLUMNS, weekColumnX } from '../../pads/geometry.ts'
import type { PageView } from '../../pads/on-page.ts'
import { dayOfPlace, type PaperPage } from '../../pads/paper-page.ts'
import { freePadPlace, type PageContent } from '../../pads/placing.ts'
import type { PadLoc, PadView } from '../../pads/records.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import { weekDiaryCell } from '../../weekly/layout.ts'
import { deskPadSide, memoDayOf, type PhoneDeskModel, tabletDeskLayout, type TabletDeskModel } from './model.ts'

export interface DeskSpot {
  readonly loc: PadLoc
  /** It will be in view. */
  readonly seen: boolean
}

/** As if the memo page were open. Null where there is none. */
export function memoPageSpot(model: TabletDeskModel, sz: PadSize): PadLoc | null {
  const day = memoDayOf(model)
  const { frame, pads } = tabletDeskLayout({ ...model, memo: true }, model.records)
  if (!day || !isMemoOpen(frame)) return null
  const slot = memoFrameSlot(frame, deskPadSide(model, sz), squaresIn('bottom', pads))
  return slot && memoFrameLoc(slot.rect, frame, `d:${day}`).loc
}

export function pinnedSpot(model: TabletDeskModel, sz: PadSize): DeskSpot {
  const { frame, pads } = model.board
  const { K, k } = frame
  const { rect, visible } = boardSlot(frame, deskPadSide(model, sz), squaresIn('top', pads), model.visible)
  const left = rectMidX(rect) < rectMidX(K)
  const out = left ? K.x - rectRight(rect) : rect.x - rectRight(K)
  return { loc: deskLoc('pin', left ? 'l' : 'r', out / k, (rect.y - K.y) / k), seen: visible }
}

/** `there` are the pads that are at that place already. */
export function phoneSpot(model: PhoneDeskModel, at: PageKey, sz: PadSize, there: readonly StoredPad[]): DeskSpot {
  const { frame, side, z } = model
  const free = z < 1 && side ? touchDeskFreeSpot(frame, side, at, sz, there.length) : null
  return free?.seen ? free : { loc: unseenDeskLoc(at, sz, there), seen: false }
}

/** A desk that is not on the screen, in thousandths of the page's height. */
const PAPER = rectXYWH(400, 0, 638.5, 1000)
const UNSEEN = { paper: PAPER, visible: rectXYWH(0, 0, rectRight(PAPER), 1000), unitH: 1000, touch: true }

/** Free room there, as the form will lay it out; `there` are the pads that are at that place already. */
export function unseenDeskLoc(at: PageKey, sz: PadSize, there: readonly StoredPad[], onTablet = false): PadLoc {
  const day = dayOfPlace(at)
  const page: PageView = day ? { kind: 'daily', day } : { kind: 'home' }
  const [side, zone] = [touchPadSide(sz, UNSEEN), zoneOf(at)]
  if (onTablet && day) {
    const frame = memoFrame({ layout: 'single', axis: 'h', kind: 'daily', page: PAPER, memo: true })
    const pads = layoutMemoFrame(there, page, day, frame)?.pads ?? []
    const slot = isMemoOpen(frame) ? memoFrameSlot(frame, side, pads.map(rectOfSquare)) : null
    const loc = slot && isMemoOpen(frame) && memoFrameLoc(slot.rect, frame, at).loc
    if (loc) return loc
  }
  const layout = memoViewLayout(UNSEEN, { page, today: day ?? '', pads: there })
  const slot = layout && freeSlot(zone, side, layout.geo, squaresIn(zone, layout.pads))
  return slot ? locFromSideRect(slot.rect, PAPER, 1, at) : defaultDeskLoc(at, 0.5, there.length)
}

const STUCK = { fromRight: 40, gap: 16 }

/** Low on the right of a page, or in the day's part of a week, or as near to that as there is room. */
export function padSpotOnPage(
  page: PaperPage,
  day: DayKey,
  pad: Pick<PadView, 'sz' | 'pr'>,
  content: PageContent,
): PadLoc | null {
  const half = padSideFor(pad.sz, page.kind, pad.pr) / 2
  let centre = {
    x: PAGE_SIZE[page.kind].width - STUCK.fromRight - half,
    y: TURN_CORNERS[page.kind][0]!.y - STUCK.gap - half,
  }
  if (page.kind === 'weekly') {
    const column = weekDays(page.monday, page.weekStart).indexOf(day)
    if (column < 0) return null
    if (page.cells) centre = rectCentre(weekDiaryCell(column))
    else centre.x = weekColumnX(column) + WEEK_COLUMNS.colW / 2
  }
  return freePadPlace(page, { kind: 'pad', ...pad }, content, centre)?.loc ?? null
}
