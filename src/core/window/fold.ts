// The planner folded to a strip, which may show some of today's tasks below.
import type { Rect } from '../base/rect.ts'
import type { Mark, Task } from '../records/types.ts'
import { areaMostOverlapping, clampRectInto, overlapArea } from './rects.ts'

export const FOLD_STRIP = { width: 300, height: 40 } as const
export const FOLD_ROWS = { row: 30, pad: 6, most: 10 } as const

const heightOfRows = (rows: number) => FOLD_STRIP.height + 2 * FOLD_ROWS.pad + rows * FOLD_ROWS.row

/** The height that the strip needs with so many tasks below it; without any, one row says so. */
export const foldHeight = (tasks: number) => heightOfRows(Math.min(Math.max(tasks, 1), FOLD_ROWS.most))

export const foldStripAt = (bounds: Rect, area: Rect): Rect =>
  clampRectInto({ x: bounds.x, y: bounds.y, ...FOLD_STRIP }, area)

export function foldFrame(bounds: Rect, height: number, area: Rect): Rect {
  const wanted = Math.min(Math.max(Math.round(height), FOLD_STRIP.height), heightOfRows(FOLD_ROWS.most))
  return clampRectInto({ x: bounds.x, y: bounds.y, width: FOLD_STRIP.width, height: wanted }, area)
}

const NOT_MOVED = 2

/** Where the planner unfolds: `from` before it was folded, moved as far as its strip was since it lay `at`. */
export function unfoldFrame(from: Rect, at: Rect, now: Rect, areas: readonly Rect[]): Rect {
  const [dx, dy] = [now.x - at.x, now.y - at.y]
  const moved = Math.abs(dx) > NOT_MOVED || Math.abs(dy) > NOT_MOVED
  const frame = moved ? { ...from, x: from.x + dx, y: from.y + dy } : from
  const area = areaMostOverlapping(moved ? now : frame, areas)
  const half = (frame.width * frame.height) / 2
  if (!area || (!moved && areas.some((each) => overlapArea(frame, each) >= half))) return frame
  return clampRectInto(frame, area)
}

/** Written tasks by their row on the page. */
export function foldTaskOrder(tasks: readonly Task[]): Task[] {
  return tasks.filter((task) => task.text.trim()).toSorted((a, b) => (a.row ?? 0) - (b.row ?? 0))
}

/** None, done, partial, missed and round again. A task is not moved from here; a moved one loses its mark. */
export const nextFoldMark = (mark: Mark): Mark => (mark >= 3 ? 0 : ((mark + 1) as Mark))
