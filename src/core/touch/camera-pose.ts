// How the phone's camera holds a page: its poses, how they fit and stay within an area, and those of a day's two halves.
import { clamp } from '../base/numbers.ts'
import { type Point, type Rect, rectBottom, rectCentre, rectMidX, rectMidY, rectRight, rectXYWH } from '../base/rect.ts'
import { DailyPageGeometry as P, TIME_LOG_LAYOUT } from '../daily/layout.ts'
import { CORNELL_BODY } from '../inserts/regions.ts'
import { LEDGER_LAYOUT } from '../ledger/layout.ts'
import { INSERT_PAGE_METRICS } from '../page/regions.ts'
import type { PageKind } from '../records/types.ts'

/** A point of the page shows at (x + u · its x, y + u · its y) of the screen. */
export interface CameraPose extends Point {
  readonly u: number
}

export const MAX_PAPER_ZOOM = 1.2
const WRITE_MAX_ZOOM = 0.62
/** Taps left of it mean the tasks, the others the timetable. */
export const WRITE_VIEW_CENTRE_X = (P.leftEnd + P.timeLeft) / 2
/** A tapped row comes to lie at this share of the area's height, clear of a keyboard. */
export const WRITE_FOCUS_FRACTION = 0.4

const RINGS = 38
/** A page with its rings. */
export const PAGE_BOX: Readonly<Record<PageKind, Rect>> = {
  daily: rectXYWH(-RINGS, 0, 1277 + RINGS, 2000),
  weekly: rectXYWH(0, -RINGS, 2000, 1277 + RINGS),
  monthly: rectXYWH(0, 0, 2000, 1277),
}

/** One page's height of desk lies on every side. */
export function deskBox(kind: PageKind): Rect {
  const { x, y, width, height } = PAGE_BOX[kind]
  const by = y + height
  return rectXYWH(x - by, y - by, width + 2 * by, height + 2 * by)
}

export const designPointAt = ({ u, x, y }: CameraPose, point: Point): Point => ({
  x: (point.x - x) / u,
  y: (point.y - y) / u,
})

export const screenPointOf = ({ u, x, y }: CameraPose, point: Point): Point => ({
  x: x + u * point.x,
  y: y + u * point.y,
})

export const designRectAt = (pose: CameraPose, { width, height, ...point }: Rect): Rect => ({
  ...designPointAt(pose, point),
  width: width / pose.u,
  height: height / pose.u,
})

export const screenRectOf = (pose: CameraPose, { width, height, ...point }: Rect): Rect => ({
  ...screenPointOf(pose, point),
  width: width * pose.u,
  height: height * pose.u,
})

/** The pose that shows a point of the page at a point of the screen. */
export const poseShowing = (u: number, design: Point, screen: Point): CameraPose => ({
  u,
  x: screen.x - u * design.x,
  y: screen.y - u * design.y,
})

export const zoomAbout = (pose: CameraPose, u: number, screen: Point): CameraPose =>
  poseShowing(u, designPointAt(pose, screen), screen)

export const blendPoses = (a: CameraPose, b: CameraPose, share: number): CameraPose => ({
  u: a.u + (b.u - a.u) * share,
  x: a.x + (b.x - a.x) * share,
  y: a.y + (b.y - a.y) * share,
})

type Span = readonly [start: number, end: number]
export const across = (rect: Rect): Span => [rect.x, rectRight(rect)]
export const down = (rect: Rect): Span => [rect.y, rectBottom(rect)]

/** Content that fits its room is centred; any other keeps covering it. */
export function clampAxis(at: number, u: number, [low, high]: Span, [start, end]: Span, margin: number): number {
  const spare = end - start - (high - low) * u
  if (spare >= 2 * margin) return start + spare / 2 - low * u
  return clamp(at, end - margin - high * u, start + margin - low * u)
}

export function clampPose(kind: PageKind, { u, x, y }: CameraPose, area: Rect, margin = 8): CameraPose {
  const box = PAGE_BOX[kind]
  return { u, x: clampAxis(x, u, across(box), across(area), margin), y: clampAxis(y, u, down(box), down(area), margin) }
}

/** Below the fit the page may lie anywhere, as long as its desk covers the area. */
export function deskClamp(kind: PageKind, { u, x, y }: CameraPose, area: Rect): CameraPose {
  const desk = deskBox(kind)
  return { u, x: clampAxis(x, u, across(desk), across(area), 0), y: clampAxis(y, u, down(desk), down(area), 0) }
}

export function fitPose(kind: PageKind, area: Rect): CameraPose {
  const box = PAGE_BOX[kind]
  const u = Math.max(0.01, Math.min((area.width - 8) / box.width, (area.height - 16) / box.height))
  return poseShowing(u, rectCentre(box), rectCentre(area))
}

/** So that the week's rules fall on pixels. */
export const wholePixelZoom = (u: number): number => Math.max(1, Math.floor(2000 * u + 1e-6)) / 2000

/** `centreX` is where a lying week would have its middle, had it the room. */
export function pageFitCam(kind: PageKind, area: Rect, centreX = rectMidX(area)): CameraPose {
  const [box, fit] = [PAGE_BOX[kind], fitPose(kind, area)]
  if (area.width <= area.height) return fit
  if (kind === 'weekly') {
    const u = wholePixelZoom(Math.max(0.01, Math.min((area.width - 12) / box.width, (area.height - 12) / box.height)))
    const half = (box.width * u) / 2 + 6
    const x = 2 * half <= area.width ? clamp(centreX, area.x + half, rectRight(area) - half) : rectMidX(area)
    return poseShowing(u, rectCentre(box), { x, y: rectMidY(area) })
  }
  if (kind !== 'daily' || fit.u >= 0.4) return fit
  // On a lying phone the whole day could not be read: it fills the width and is scrolled.
  const u = Math.max(fit.u, (area.width - 8) / box.width)
  return poseShowing(u, { x: rectMidX(box), y: 0 }, { x: rectMidX(area), y: area.y + 8 })
}

/** What a day's page shows. */
export type ShownFace = 'daily' | 'tasks' | 'tlog' | 'insert' | 'ledger'

const insertEnd = INSERT_PAGE_METRICS.right + 16
/** Where the last thing ends that must be seen, and where the writing side does. */
const WRITING_ENDS: Readonly<Record<ShownFace, Span>> = {
  daily: [P.boxMinX + P.boxSize, P.leftEnd + 8],
  insert: [insertEnd, insertEnd],
  // As near as the tasks: the amounts are beyond the side of an upright phone until they are written.
  ledger: [P.boxMinX + P.boxSize, insertEnd],
  tasks: [P.boxMinX + P.boxSize + P.timeRight - P.leftEnd, P.timeRight + 8],
  tlog: [TIME_LOG_LAYOUT.tasks.boxMinX + P.boxSize, TIME_LOG_LAYOUT.tasks.leftEnd + 8],
}
const WRITING_START = 40
/** Where a lying phone shows whole rows of a ledger, they may be less near than tasks, but not smaller than this. */
const LEAST_LEDGER_ZOOM = 0.43
const HEAD_BAND = P.commentBox.y - 28
const PAGE_HEIGHT: Span = [0, 2000]

/** A row of the page and where on the screen it shall lie. */
export interface RowFocus {
  readonly designY: number
  readonly screenY: number
  /** Where the writing side is wider than the screen, its end shows when this lies beyond its start. */
  readonly designX?: number
}

/** The note begins in the middle of the sheet, and ends beyond the side of the screen. */
const isOnNote = ({ designX = 0, designY }: RowFocus) =>
  designX >= LEDGER_LAYOUT.day.note.x0 && designY >= LEDGER_LAYOUT.day.note.top

export function writePose(area: Rect, face: ShownFace, focus: RowFocus | null): CameraPose {
  const [boxEnd, end] = WRITING_ENDS[face]
  const zoomTo = (last: number) => clamp((area.width - 24) / (last - WRITING_START), 0.01, WRITE_MAX_ZOOM)
  const wholeRows = face === 'ledger' && area.width > area.height
  const u = wholeRows ? Math.max(zoomTo(end), LEAST_LEDGER_ZOOM) : zoomTo(boxEnd)
  const spare = wholeRows || u === WRITE_MAX_ZOOM ? Math.max(0, area.width - (end - WRITING_START) * u) : 0
  const start = area.x + spare / 2 - WRITING_START * u
  const beyond =
    face === 'ledger' && focus && start + (isOnNote(focus) ? end : (focus.designX ?? 0)) * u > rectRight(area)
  const x = beyond ? rectRight(area) - end * u : start
  const wanted = focus ? focus.screenY - focus.designY * u : area.y - (P.dateRuleY - 40) * u
  const y = clampAxis(wanted, u, PAGE_HEIGHT, down(area), 8)
  const top = (area.y - y) / u
  if (!focus || top <= 0.5 || top >= HEAD_BAND) return { u, x, y }
  // The date is not left cut in half.
  return { u, x, y: top < HEAD_BAND / 2 ? area.y + 8 : area.y - HEAD_BAND * u }
}

/** The notes column of a Cornell page; null for a point outside it. */
export function cornellNotesPose(area: Rect, { x, y }: Point): CameraPose | null {
  const { cueX, bodyTop, rows } = CORNELL_BODY
  if (x < cueX || y < bodyTop || y > bodyTop + rows * INSERT_PAGE_METRICS.pitch) return null
  const left = cueX - 10
  const u = Math.min((area.width - 24) / (INSERT_PAGE_METRICS.right + 12 - left), WRITE_MAX_ZOOM)
  return clampPose(
    'daily',
    poseShowing(u, { x: left, y }, { x: area.x, y: area.y + area.height * WRITE_FOCUS_FRACTION }),
    area,
  )
}

const GRID_HEIGHT = P.gridBottom - P.gridTop
const AROUND_GRID: Span = [P.gridTop - 40, P.gridBottom + 40]

/** `row` is the shown row of the present hour, on today's page; without it a lying phone looks at `usualRow`. */
export function timePose(area: Rect, row: number | null, usualRow: number): CameraPose {
  const upright = area.height >= area.width
  const byWidth = area.width / (P.timeRight - P.timeLeft + 36)
  const roomy = Math.min((area.height - 20) / GRID_HEIGHT, byWidth)
  const tight = Math.min(area.height / GRID_HEIGHT, byWidth)
  const most = upright ? Math.min(0.62, 0.46 * Math.max(1, area.width / 402)) : 0.62
  // Cells a little smaller are better than a day that must be scrolled.
  const u = upright && roomy < 0.4 && tight >= 0.38 ? Math.min(tight, 0.4) : clamp(roomy, 0.4, most)
  const right = rectRight(area)
  const x =
    1277 * u < area.width ? rectMidX(area) - 638.5 * u : Math.min(right - 8 - 1277 * u, right - 28 - P.timeRight * u)
  if (GRID_HEIGHT * u <= area.height + 0.01) return { u, x, y: rectMidY(area) - (P.gridTop + GRID_HEIGHT / 2) * u }
  const first = clamp((row ?? 0) - 1, 0, 23)
  const y = upright
    ? area.y + 10 - (first === 0 ? AROUND_GRID[0] : P.hourY(first)) * u
    : rectMidY(area) - P.hourY((row ?? usualRow) + 0.5) * u
  return { u, x, y: clampAxis(y, u, AROUND_GRID, down(area), 0) }
}

const STRIP: Span = [1064, 1244.99]

/** The strip of a time log, with a shown cell in the middle. */
export function timeLogPose(area: Rect, cell: number): CameraPose {
  const width = STRIP[1] - STRIP[0]
  const u = clamp((area.width - 28) / width, 0.01, MAX_PAPER_ZOOM)
  const { y0, cell: pitch } = TIME_LOG_LAYOUT.strip
  const y = clampAxis(rectMidY(area) - (y0 + cell * pitch) * u, u, AROUND_GRID, down(area), 0)
  return { u, x: area.x + (area.width - width * u) / 2 - STRIP[0] * u, y }
}

/** What is revealed keeps this far from the edges, where there is room. */
export const REVEAL_MARGIN = 12

/** How far the page must move sideways so that a box shows in an area; one that is too wide shows its start. */
export function revealShiftX(area: Rect, field: Rect): number {
  const margin = clamp((area.width - field.width) / 2, 0, REVEAL_MARGIN)
  if (field.width > area.width || field.x < area.x + margin) return area.x + margin - field.x
  return Math.min(0, rectRight(area) - margin - rectRight(field))
}

/** How far the page must move so that a box shows in an area; `line` stands in for a box that is too tall. */
export function revealShift(area: Rect, field: Rect, line: () => Rect | null): number {
  const box = (field.height > area.height - 2 * REVEAL_MARGIN && line()) || field
  const margin = clamp((area.height - box.height) / 2, 0, REVEAL_MARGIN)
  if (box.height > area.height || box.y < area.y + margin) return area.y + margin - box.y
  return Math.min(0, rectBottom(area) - margin - rectBottom(box))
}
