// A week on an upright phone: the camera stops at its columns, and zooms on one of them to write or to paint.
import { clamp } from '../base/numbers.ts'
import { type Point, type Rect, rectCentre, rectMidX, rectMidY, rectRight } from '../base/rect.ts'
import { WEEK_DIARY_LAYOUT as DIARY, weekDiaryCell, WEEKLY_COLUMN, WEEKLY_GEOMETRY as G } from '../weekly/layout.ts'
import { type CameraPose, designPointAt, PAGE_BOX, wholePixelZoom } from './camera-pose.ts'

export type WeekSheet = 'todo' | 'diary'

const box = PAGE_BOX.weekly
/**
 * The diary's eight cells stand in two rows of four, so days 0 and 4 share a left edge and four
 * lefts are enough. The to-do sheet has seven.
 */
const columnLefts = (sheet: WeekSheet) =>
  sheet === 'diary' ? [0, 1, 2, 3].map((cell) => weekDiaryCell(cell).x) : [0, 1, 2, 3, 4, 5, 6].map(G.colX)

/** The week fills the area's height. */
export function weekColumnZoom(area: Rect): { readonly u: number; readonly y: number } {
  // The floor of 100 keeps the zoom above zero when the area has almost no height.
  const room = Math.max(100, area.height + 2)
  const u = wholePixelZoom(room / box.height)
  // The room runs from 2 pixels above the area to its bottom. What the whole-pixel zoom leaves
  // over is halved, so the sheet lies in the middle of it.
  return { u, y: Math.round(area.y - 2 + (room - box.height * u) / 2 - box.y * u) }
}

export const weekNeedsColumns = (area: Rect): boolean => box.width * weekColumnZoom(area).u > area.width

/** Values of x at which the week rests, from its first column to its last. */
export function weekColumnStops(area: Rect, u: number, sheet: WeekSheet): number[] {
  // A later column needs a smaller x, so `first` is the largest stop and `last` the smallest: an
  // area from 0 to 400 and a sheet 1000 wide give 8 and -608.
  const [first, last] = [area.x + 8, rectRight(area) - 8 - box.width * u]
  if (last >= first) return [rectMidX(area) - (box.width * u) / 2]
  const between = columnLefts(sheet)
    .slice(1)
    .map((left) => area.x - (left - G.gap / 2) * u)
  // Late columns that would pull the sheet past its end are clamped onto `last`. Rounding to
  // hundredths makes such equal stops identical, so that the Set drops them.
  return [...new Set([first, ...between, last].map((x) => Math.round(clamp(x, last, first) * 100) / 100))]
}

const nearestIndex = (values: readonly number[], wanted: number) =>
  values.reduce((best, value, at) => (Math.abs(value - wanted) < Math.abs(values[best]! - wanted) ? at : best), 0)

export function weekColumnPose(area: Rect, col: number, sheet: WeekSheet): CameraPose {
  const { u, y } = weekColumnZoom(area)
  const [stops, lefts] = [weekColumnStops(area, u, sheet), columnLefts(sheet)]
  const column = col % lefts.length
  // Column 0 takes the first stop directly, because that one rests 8 pixels inside the area and
  // not half a gap before the column. The others repeat the formula of `weekColumnStops` and take
  // the nearest stop that was kept.
  return { u, y, x: stops[column === 0 ? 0 : nearestIndex(stops, area.x - (lefts[column]! - G.gap / 2) * u)]! }
}

/** The first day whose whole column is in view. A diary has two rows, and stays in the one it was in. */
export function weekColumnAt({ u, x }: CameraPose, area: Rect, sheet: WeekSheet, before: number): number {
  const [edge, lefts] = [(area.x - 1 - x) / u, columnLefts(sheet)]
  const whole = lefts.findIndex((left) => left >= edge)
  const column = whole < 0 ? lefts.length - 1 : whole
  // With `before` 5, column 1 becomes day 5. Column 3 of the lower row would be 7, which is no
  // day, so it stays 3.
  return sheet === 'diary' && before >= 4 && column + 4 <= 6 ? column + 4 : column
}

/** Where a pan ends. A fling goes on by one stop or two. */
export function flingStop(stops: readonly number[], x: number, speed: number, startX: number): number {
  if (Math.abs(speed) <= 0.3) return stops[nearestIndex(stops, x)]!
  const [from, way] = [nearestIndex(stops, startX), speed < 0 ? 1 : -1]
  // With stops 8, -200, -400 and -608, a pan from 8 let go at -50 with speed -1 aims at -230 and
  // goes one stop on, to -200. A fling against the drag still counts one step in its own
  // direction.
  const steps = clamp((nearestIndex(stops, x + 180 * speed) - from) * way, 1, 2)
  return stops[clamp(from + way * steps, 0, stops.length - 1)]!
}

export function weekModePose(view: 'write' | 'time', area: Rect, col: number, sheet: WeekSheet): CameraPose {
  const room = Math.max(10, area.width - 48)
  const centred = (u: number, middle: number) => rectMidX(area) - middle * u
  if (sheet === 'diary') {
    const cell = weekDiaryCell(clamp(Math.round(col), 0, 7))
    const u = Math.min(36 / DIARY.pitch, room / DIARY.cellW)
    const fits = cell.height * u + 16 <= area.height
    return {
      u,
      x: centred(u, rectMidX(cell)),
      y: fits ? rectMidY(area) - rectMidY(cell) * u : area.y + 8 - (cell.y - 4) * u,
    }
  }
  const middle = G.colX(Math.min(col, 6)) + G.colW / 2
  const byWidth = room / G.colW
  if (view === 'write') {
    const u = Math.min(38.5 / G.taskH, byWidth)
    return { u, x: centred(u, middle), y: area.y + 8 - (G.colTop - 4) * u }
  }
  const [top, height] = [G.colTop + G.ttTop, G.ttBottom - G.ttTop]
  // The lower bound of 0.6 keeps the timetable legible in a short area, unless the width allows
  // less. If the height permits 0.375 and the width 2, u is 0.6, and the next line may then align
  // the top instead of centring.
  const u = Math.max(Math.min((area.height - 20) / height, byWidth, 33 / WEEKLY_COLUMN.cellW), Math.min(0.6, byWidth))
  const y = height * u <= area.height ? rectMidY(area) - (top + height / 2) * u : area.y + 10 - top * u
  return { u, x: centred(u, middle), y }
}

export function weekColumnNearCentre(pose: CameraPose, area: Rect, sheet: WeekSheet): number {
  const centre = designPointAt(pose, rectCentre(area))
  if (sheet === 'todo') return clamp(Math.round((centre.x - G.margin - G.colW / 2) / (G.colW + G.gap)), 0, 6)
  const distance = ({ x, y }: Point) => Math.hypot(x - centre.x, y - centre.y)
  // The cells are measured first, so the wanted value is 0: the index of the smallest distance. It
  // can be 7, the cell after the last day.
  return nearestIndex(
    Array.from({ length: 8 }, (_, cell) => distance(rectCentre(weekDiaryCell(cell)))),
    0,
  )
}
