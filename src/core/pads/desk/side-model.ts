// The column's window: where it lies, and what it is to draw.
import { padArtwork, padTextArea } from '../../art/pad-art.ts'
import { lookupPackItem } from '../../art/lookup.ts'
import { clamp } from '../../base/numbers.ts'
import { insetRect, type Point, type Rect, rectBottom, rectRight, rectXYWH, unionOfRects } from '../../base/rect.ts'
import { DESK_PAD_SIDE, PAD_SIDE } from '../geometry.ts'
import { normalizePad } from '../records.ts'
import { MEMO_SPACING } from '../spacing.ts'
import type { DeskPadEntry, DrawnCarry, DrawnPad, GuideModel, SideModel } from './records.ts'
import type { DeskLayout } from './screen-layout.ts'
import { type SidePad, zoneOf } from './side-column.ts'

export function drawnPad({ id, item, ink, seq }: Omit<DeskPadEntry, 'ns'>, spot?: SidePad): DrawnPad {
  const { at, sz, look, text, fold, al, tsz } = normalizePad(item)
  const { x = 0, y = 0, s = DESK_PAD_SIDE[sz], tag = null, zone = zoneOf(at) } = spot ?? {}
  const h = fold ? Math.min(s, padTextArea(look, sz, s / PAD_SIDE[sz]).folded) : s
  return { id, at, zone, x, y, s, h, sz, look, text, fold, al, tsz, tag, ink, seq }
}

/** On the screen. */
export interface SideContent {
  readonly pads: readonly DrawnPad[]
  readonly guide: GuideModel | null
  readonly carry: DrawnCarry | null
}

const SHADOW_ROOM = 16
const TAB_ROOM = 4

/** A window that the desktop shines through is no larger than what it shows. Null when that is nothing. */
export function clearSideBounds(layout: DeskLayout, { pads, carry }: SideContent, written: string | null): Rect | null {
  const { scene, memo, tab } = layout
  const { A, E, W, T, B } = layout.column.geo
  const edge = E + MEMO_SPACING.innerGap
  const grown = (rect: Rect, by: number) => insetRect(rect, -by, -by, -by, -by)
  const parts = pads.map((pad) => {
    const rise = riseOf(pad)
    return grown(rectXYWH(pad.x, pad.y - rise, pad.s, rise + (pad.id === written ? pad.s : pad.h)), SHADOW_ROOM)
  })
  if (tab) parts.push(grown(tab, TAB_ROOM))
  if (carry && W > 0) parts.push(rectXYWH(A, T, edge - A, B - T))
  if (carry && memo) parts.push(memo.frame.M)
  if (parts.length === 0) return null
  const all = unionOfRects(parts)
  const limit = memo && (carry || memo.pads.length > 0) ? Math.max(edge, rectRight(memo.frame.M)) : edge
  const [x, y] = [Math.floor(Math.max(A, all.x)), Math.floor(Math.max(scene.visible.y, all.y))]
  const width = Math.ceil(Math.min(limit, rectRight(all))) - x
  const height = Math.ceil(Math.min(rectBottom(scene.visible), rectBottom(all))) - y
  return width >= 1 && height >= 1 ? rectXYWH(x, y, width, height) : null
}

/** Ears and heads stand out above the paper. */
function riseOf({ look, sz, s }: DrawnPad): number {
  return lookupPackItem(look, 'pad')?.rise ? padArtwork({ look, sz, k: s / PAD_SIDE[sz] }).rise : 0
}

/** Room over the paper and on the screen for a menu, and above the paper for ears. */
const CUT = { overPaper: 360, leastSeen: 560, above: 120 }

/**
 * A window that is cut to its pads would show its old picture in the new place whenever it grew. So it has the size of the
 * screen and one place from the paper, wherever that takes its other end. Where windows are kept on the screen it stays there, and is
 * drawn anew whenever the paper moves.
 */
export function cutSideBounds(
  { paper, visible, pinOnly }: Pick<DeskLayout['scene'], 'paper' | 'visible' | 'pinOnly'>,
  keptOnScreen = false,
): Rect {
  // One that fills the screen would count as a window without a border to it, and cover all others.
  if (keptOnScreen) return rectXYWH(visible.x, visible.y, visible.width, visible.height - 1)
  const over = Math.max(CUT.overPaper, pinOnly ? paper.width / 2 + SHADOW_ROOM : 0)
  const x = Math.min(Math.round(paper.x + over) - visible.width, visible.x)
  const y = Math.round(clamp(paper.y, visible.y, rectBottom(visible) - CUT.leastSeen)) - CUT.above
  return rectXYWH(x, y, visible.width, visible.height + CUT.above)
}

/** From the window's corner, on whole pixels of the screen. */
export function sideModelIn(
  bounds: Rect,
  { scene, tab }: DeskLayout,
  { pads, guide, carry }: SideContent,
): Pick<SideModel, 'origin' | 'pads' | 'tab' | 'guide' | 'carry'> {
  // A place half way between two pixels must not flicker between them with the last digit of the window's own.
  const snap = (length: number) => Math.round(length * scene.scale + 1e-6) / scene.scale
  const inside = <Thing extends Point>(thing: Thing): Thing => ({
    ...thing,
    x: snap(thing.x - bounds.x),
    y: snap(thing.y - bounds.y),
  })
  const lineIn = ({ x1, x2, y }: GuideModel['divider']) => ({
    x1: snap(x1 - bounds.x),
    x2: snap(x2 - bounds.x),
    y: snap(y - bounds.y),
  })
  return {
    origin: inside({ x: scene.paper.x, y: scene.paper.y }),
    pads: pads.map(inside),
    tab: tab && inside(tab),
    guide: guide && {
      ...guide,
      top: inside(guide.top),
      bottom: inside(guide.bottom),
      divider: lineIn(guide.divider),
      shadow: guide.shadow && inside(guide.shadow),
    },
    carry: carry && { ...carry, pad: inside(carry.pad) },
  }
}
