// The fixed layouts of the two front pages, the cover and the first page with its motto, upright for planners of daily pages and
// across for the others.

import type { PageKind } from '../records/types.ts'
import { DailyPageGeometry as P } from '../daily/layout.ts'
import { rectBottom, rectMidY, rectXYWH, type Rect } from '../base/rect.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import { WEEKLY_GEOMETRY } from '../weekly/layout.ts'

/**
 * Turns a middle point into the top left corner that rectXYWH takes.
 */
const centred = (cx: number, cy: number, width: number, height: number) =>
  rectXYWH(cx - width / 2, cy - height / 2, width, height)

export function coverFaceLayout(kind: PageKind) {
  const { width: W, height: H } = PAGE_DESIGN_SIZE[kind]
  if (kind === 'daily') {
    const [left, right] = [P.left, P.wordmarkRight]
    const cx = (left + right) / 2
    // The band starts 36 from the left and is W - 36 wide, so it ends exactly at the right edge of
    // the page. Its bottom is 770 + 330 = 1100, which puts the baseline of the period at 1216.
    const band = rectXYWH(36, 770, W - 36, 330)
    const wordmark = { x: right, y: P.wordmarkBaseline }
    const card = centred(cx, rectMidY(band), 820, 212)
    const periodBaseline = rectBottom(band) + 116
    return {
      W,
      H,
      portrait: true,
      left,
      right,
      cx,
      headY: P.dateRuleY,
      band,
      card,
      nameFont: 124,
      periodBaseline,
      wordmark,
    }
  }
  const band = rectXYWH(0, 450, W, 300)
  return {
    W,
    H,
    portrait: false,
    left: 42,
    right: W - 42,
    cx: W / 2,
    headY: rectMidY(WEEKLY_GEOMETRY.goalFrame),
    band,
    card: centred(W / 2, rectMidY(band), 980, 196),
    nameFont: 118,
    periodBaseline: rectBottom(band) + 104,
    wordmark: { x: W - 42, y: H - 70 },
  }
}

export function mottoFaceLayout(kind: PageKind) {
  const { width: W, height: H } = PAGE_DESIGN_SIZE[kind]
  const common = { W, H, quoteSize: 290, quoteGap: 30, font: 76, hintFont: 50 }
  if (kind === 'daily') {
    const [top, bottom] = [650, 1290]
    const topRule = { lower: 0.15 * W, upper: 0.75 * W }
    const bottomRule = { lower: 0.25 * W, upper: 0.88 * W }
    // The text is centred between the outer ends of the two staggered rules, not on the page:
    // (0.15 + 0.88) / 2 gives 0.515 of W.
    const cx = (topRule.lower + bottomRule.upper) / 2
    // Leaves 118 free below the upper rule and above the lower one, so the text runs from 768 to
    // 1172. The 236 is twice the 118 and has to change with it.
    const textRect = rectXYWH(cx - 0.3 * W, top + 118, 0.6 * W, bottom - top - 236)
    return { ...common, portrait: true, top, bottom, topRule, bottomRule, textRect }
  }
  // The constants keep the same relation as above: 500 + 1060 / 2 and (300 + 1760) / 2 are both
  // 1030, and 110 stays free at the top and the bottom.
  return {
    ...common,
    portrait: false,
    top: 372,
    bottom: 900,
    topRule: { lower: 300, upper: 1500 },
    bottomRule: { lower: 500, upper: 1760 },
    textRect: rectXYWH(500, 482, 1060, 308),
  }
}

type Box = readonly [x: number, y: number, width: number, height: number]

interface TitleLayout {
  readonly cx: number
  readonly band: Box
  readonly frame: Box
  /**
   * The size at 100 percent and without a second line; coverTitleBox scales it.
   */
  readonly card: readonly [width: number, height: number]
  readonly name: number
  /**
   * The middle of the card, not its top, so a card that grows does so equally upwards and
   * downwards.
   */
  readonly posY: Readonly<Record<'top' | 'mid' | 'bottom', number>>
  readonly subLine: number
  readonly subScale: number
  readonly periodGap: number
  readonly textGap: number
  readonly periodMax: number
  /**
   * Taken as it stands: the size of the title does not scale it.
   */
  readonly tag: Box
}

/** Where the art and the title of a cover stand. */
export const COVER_FACE_LAYOUT: Readonly<Record<'daily' | 'weekly', TitleLayout>> = {
  daily: {
    cx: 641.3,
    band: [36, 770, 1241, 330],
    frame: [36, 340, 1241, 1241],
    card: [820, 212],
    name: 124,
    posY: { top: 520, mid: 935, bottom: 1360 },
    subLine: 64,
    subScale: 0.34,
    periodGap: 116,
    textGap: 96,
    periodMax: 1880,
    tag: [90, 1740, 260, 96],
  },
  weekly: {
    cx: 1000,
    band: [0, 450, 2000, 300],
    frame: [0, 260, 2000, 740],
    card: [980, 196],
    name: 118,
    posY: { top: 300, mid: 600, bottom: 905 },
    subLine: 60,
    subScale: 0.34,
    periodGap: 104,
    textGap: 84,
    periodMax: 1190,
    tag: [60, 1110, 240, 88],
  },
}

export interface CoverTitlePlace {
  /** Percent. */
  readonly size: number
  readonly pos: 'top' | 'mid' | 'bottom'
  /**
   * An empty string counts as none, and the card then keeps its plain height.
   */
  readonly sub?: string
  readonly period?: boolean
  readonly tag?: string
}

export interface CoverTitleBox {
  readonly artRect: Rect
  readonly card: Rect
  readonly nameBox: Rect
  readonly nameSize: number
  readonly sub?: { readonly baseline: number; readonly size: number }
  /** The baseline of the period. */
  readonly period?: number
  readonly tag?: Rect
}

/** The name card of a cover and what stands around it. */
export function coverTitleBox(
  kind: PageKind,
  art: 'color' | 'photo' | 'pattern',
  title: CoverTitlePlace,
): CoverTitleBox {
  const layout = COVER_FACE_LAYOUT[kind === 'daily' ? 'daily' : 'weekly']
  const artRect = rectXYWH(...(art === 'color' ? layout.band : layout.frame))
  const i = title.size / 100
  const width = layout.card[0] * i
  const baseHeight = layout.card[1] * i
  // On an upright cover at 100 percent in the middle, a second line makes the card 276 high
  // instead of 212, and its top moves from 829 to 797.
  const height = baseHeight + (title.sub ? layout.subLine * i : 0)
  const top = layout.posY[title.pos] - height / 2
  const left = layout.cx - width / 2
  // The baseline clears both the art and the card, whichever reaches lower, but never passes
  // periodMax. For a daily cover in colour at 100 percent, the middle card gives max(1216, 1137) =
  // 1216 and the bottom one max(1216, 1562) = 1562.
  const period = Math.min(
    layout.periodMax,
    Math.max(rectBottom(artRect) + layout.periodGap, top + height + layout.textGap),
  )
  return {
    artRect,
    card: oneDecimal(rectXYWH(left, top, width, height)),
    nameBox: oneDecimal(rectXYWH(left + 45 * i, top + 16 * i, width - 90 * i, baseHeight - 36 * i)),
    nameSize: tenths(layout.name * i),
    ...(title.sub && {
      sub: { baseline: tenths(top + height - 30 * i), size: tenths(layout.name * i * layout.subScale) },
    }),
    ...(title.period && { period: tenths(period) }),
    ...(title.tag && { tag: rectXYWH(...layout.tag) }),
  }
}

/**
 * Rounds halves away from zero on both sides, so -0.25 becomes -0.3, where Math.round alone would
 * give -0.2.
 */
const tenths = (value: number) => (Math.sign(value) * Math.round(Math.abs(value) * 10)) / 10
const oneDecimal = ({ x, y, width, height }: Rect) => rectXYWH(tenths(x), tenths(y), tenths(width), tenths(height))
