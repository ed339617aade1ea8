// The memo box: a lined pad that fits exactly over the LINKS rows of a daily page, and snaps there.
import type { Rect } from '../base/rect.ts'
import { compareText, roundHalfAway } from '../base/text.ts'
import { DailyPageGeometry as P } from '../daily/layout.ts'
import { thousandths } from '../page/regions.ts'
import type { DayKey } from '../records/types.ts'
import { keepOnPage, type PadPage } from './geometry.ts'
import type { PadLoc } from './records.ts'

export const MEMOBOX = {
  look: 'base/memobox',
  sz: 'm',
  /** A drop this near to its place, across and down, lands on it. */
  snap: 120,
  rest: { tilt: 0, shadow: { blur: 8, y: 3, a: 0.16 } },
  menu: { fold: false, resize: false, desk: false },
  /** How far it reaches beyond the rows that it covers. */
  cover: { top: 24, side: 12, bottom: 2 },
  lines: { count: 3, pitch: P.pitch },
  head: { text: 'MEMO', size: 19.35, tracking: 0.6, dy: -1.7, ruleX: 134.4, ink: '2B2B2F', heavy: 2.7 },
  art: { bg: 'FCFBF7', rule: 'C9C6BF', ruleW: 1.5, edge: '9A968E', edgeW: 2 },
} as const

/** A day without a timetable has rows as wide as the page. */
export type MemoBoxFace = 'daily' | 'tasks'

export const isMemoBox = (look: unknown): boolean => look === MEMOBOX.look

export function memoBoxSpot(face: MemoBoxFace): Rect {
  const { top, side, bottom } = MEMOBOX.cover
  const y = P.lineY(P.memoRow) - top
  const right = face === 'tasks' ? P.timeRight : P.leftEnd
  return {
    x: thousandths(P.left - side),
    y: thousandths(y),
    width: thousandths(right - P.left + 2 * side),
    height: thousandths(P.gridBottom + bottom - y),
  }
}

/** What is stored for a box on its place. */
export function memoBoxOrigin(face: MemoBoxFace): { x: number; y: number } {
  const { x, y } = memoBoxSpot(face)
  return { x: roundHalfAway(x), y: roundHalfAway(y) }
}

/** Where a stored box is drawn. Stored places are whole numbers and the rows are not. */
export function snapMemoBoxTo(face: MemoBoxFace, x: number, y: number, topBand = 0): Rect & { snapped: boolean } {
  const spot = memoBoxSpot(face)
  if (Math.abs(x - spot.x) <= 1 && Math.abs(y - spot.y) <= 1) return { ...spot, snapped: true }
  return { ...spot, ...keepOnPage('daily', { ...spot, x, y }, topBand), snapped: false }
}

/** Where a dropped box is stored. */
export function snapMemoBoxNear(face: MemoBoxFace, left: number, top: number, topBand = 0) {
  const spot = memoBoxSpot(face)
  if (Math.abs(left - spot.x) <= MEMOBOX.snap && Math.abs(top - spot.y) <= MEMOBOX.snap)
    return { ...memoBoxOrigin(face), snapped: true }
  const { x, y } = keepOnPage('daily', { ...spot, x: left, y: top }, topBand)
  return { x: roundHalfAway(x), y: roundHalfAway(y), snapped: false }
}

export interface MemoBoxRequest {
  readonly page: PadPage
  readonly face?: MemoBoxFace
  readonly day: DayKey
  /** The pads on that page. */
  readonly pads?: readonly {
    readonly id: string
    readonly look: string | null
    readonly loc: Pick<PadLoc, 'at' | 'x' | 'y'>
  }[]
  /** Without it the box goes to its place. */
  readonly at?: { readonly x: number; readonly y: number; readonly topBand?: number } | undefined
}

export type MemoBoxPlan =
  | { readonly result: 'notHere' }
  | { readonly result: 'select'; readonly id: string }
  | { readonly result: 'create'; readonly loc: PadLoc }

/** A second box on the same place would hide the words of the first: that one is picked instead. */
export function placeMemoBoxOnPage({ page, face = 'daily', day, pads = [], at }: MemoBoxRequest): MemoBoxPlan {
  if (page !== 'daily') return { result: 'notHere' }
  const { x, y, snapped } = at
    ? snapMemoBoxNear(face, at.x, at.y, at.topBand)
    : { ...memoBoxOrigin(face), snapped: true }
  const loc: PadLoc = { at: `d:${day}`, on: 'page', pg: 'd', x, y }
  const [there] = pads
    .filter((pad) => snapped && isMemoBox(pad.look) && pad.loc.at === loc.at && pad.loc.x === x && pad.loc.y === y)
    .map((pad) => pad.id)
    .sort(compareText)
  return there ? { result: 'select', id: there } : { result: 'create', loc }
}

export interface MemoBoxRule {
  readonly from: number
  readonly to: number
  readonly y: number
  readonly colour: string
  readonly width: number
}

/** The drawing in the box's own units: its paper, the head and the rules, which continue those of the page. */
export function memoBoxArt(face: MemoBoxFace) {
  const { x, width, height } = memoBoxSpot(face)
  const { cover, head, art, lines } = MEMOBOX
  const heavy = { colour: head.ink, width: head.heavy }
  const to = width - cover.side
  const rows = Array.from({ length: lines.count }, (_, row): MemoBoxRule => {
    const stroke = row === lines.count - 1 ? heavy : { colour: art.rule, width: art.ruleW }
    return { from: cover.side, to, y: thousandths(cover.top + (row + 1) * lines.pitch), ...stroke }
  })
  return {
    width,
    height,
    label: { x: cover.side, y: cover.top + head.dy },
    rules: [{ from: thousandths(head.ruleX - x), to, y: cover.top, ...heavy }, ...rows],
  }
}
