// The tasks of a day as a stack of cells from the first line to the last, and what can be moved in it.

import { settled, type Draft } from '../base/produce.ts'
import type { Day, Task } from '../records/types.ts'
import type { HandFontId } from '../lettering/hand-fonts.ts'
import { rowOwner, type RowLayout } from '../lettering/text-fit.ts'
import {
  type PartnerTasks,
  dayTaskLayout,
  normaliseTaskRows,
  withNormalisedRows,
  type LongTaskMode,
  type TaskFace,
} from './rows.ts'

export interface RowCell {
  /** None for a free line. */
  readonly task: string | null
  /** The first line that it covers. */
  readonly row: number
  readonly height: number
  /** The highlighter, when the planner still has it. */
  readonly cat: number | null
}

/** Cells from `lo` up to and without `hi`; two or more are a group of one highlighter. */
export interface RowRun {
  readonly lo: number
  readonly hi: number
}

export interface RowMoveInfo {
  readonly grouped: boolean
  readonly isGroupHead: boolean
  readonly groupUp: boolean
  readonly groupDown: boolean
  readonly up: boolean
  readonly down: boolean
}

/** Lines by task id. */
export type TaskRows = Readonly<Record<string, number>>

export function packRows(
  tasks: readonly Task[],
  layout: RowLayout,
  pens: ReadonlySet<number> | null = null,
): readonly RowCell[] {
  const cells: RowCell[] = []
  for (let row = 0; row < layout.rows; row += cells.at(-1)!.height) {
    const owner = rowOwner(layout, row)
    const task = owner === null ? undefined : tasks[owner]
    const item = owner === null ? undefined : layout.items[owner]
    if (!task || item?.row !== row) {
      cells.push({ task: null, row, height: 1, cat: null })
      continue
    }
    const height = Math.max(1, Math.min(item.span, layout.rows - row))
    const cat = task.cat !== undefined && (!pens || pens.has(task.cat)) ? task.cat : null
    cells.push({ task: task.id, row, height, cat })
  }
  return cells
}

export function rowPlanOfDay(
  day: Day,
  mode: LongTaskMode,
  pens: ReadonlySet<number> | null = null,
  face: TaskFace = 'daily',
  partner?: PartnerTasks,
  font?: HandFontId,
): readonly RowCell[] {
  const { tasks } = withNormalisedRows(day)
  return packRows(tasks, dayTaskLayout(tasks, mode, face, partner, font), pens)
}

export function rowRuns(cells: readonly RowCell[]): readonly RowRun[] {
  const runs: RowRun[] = []
  for (let lo = 0; lo < cells.length;) {
    const { cat } = cells[lo]!
    let hi = lo + 1
    if (cat !== null) while (cells[hi]?.cat === cat) hi++
    runs.push({ lo, hi })
    lo = hi
  }
  return runs
}

/** Where each task, and its group, can be moved by one step. */
export function rowMoveInfo(cells: readonly RowCell[]): ReadonlyMap<string, RowMoveInfo> {
  const runs = rowRuns(cells)
  const infos = new Map<string, RowMoveInfo>()
  for (const [index, { lo, hi }] of runs.entries()) {
    const grouped = hi - lo > 1
    const [above, below] = [index > 0, index < runs.length - 1]
    for (let cell = lo; cell < hi; cell++) {
      const { task } = cells[cell]!
      if (task === null) continue
      infos.set(task, {
        grouped,
        isGroupHead: grouped && cell === lo,
        groupUp: grouped && above,
        groupDown: grouped && below,
        up: grouped ? cell > lo : above,
        down: grouped ? cell < hi - 1 : below,
      })
    }
  }
  return infos
}

export interface RowChange {
  readonly id: string
  readonly before: number
  readonly after: number
}

/** Moves tasks to other lines; answers what moved. */
export function applyRowPlan(day: Draft<Day>, rows: TaskRows): readonly RowChange[] {
  normaliseTaskRows(day)
  const changes: RowChange[] = []
  const tasks = settled(day.tasks).map((task) => {
    const after = Object.hasOwn(rows, task.id) ? rows[task.id]! : -1
    if (after < 0 || after === task.row) return task
    changes.push({ id: task.id, before: task.row!, after })
    return { ...task, row: after }
  })
  if (changes.length) {
    day.tasks = tasks.sort((a, b) => a.row! - b.row!)
    normaliseTaskRows(day)
  }
  return changes
}

/** The lines after an empty one is taken out; none when a task covers it or nothing stands below. */
export function emptyRowRemoval(
  day: Day,
  row: number,
  mode: LongTaskMode,
  face: TaskFace = 'daily',
  partner?: PartnerTasks,
  font?: HandFontId,
): TaskRows | null {
  const { tasks } = withNormalisedRows(day)
  const { owners } = dayTaskLayout(tasks, mode, face, partner, font)
  if (owners[row] !== null) return null
  const below = tasks.filter((task) => task.row! > row)
  return below.length ? Object.fromEntries(below.map((task) => [task.id, task.row! - 1])) : null
}

export function sameRowPlan(a: readonly RowCell[], b: readonly RowCell[]): boolean {
  return (
    a.length === b.length &&
    a.every((cell, index) => {
      const other = b[index]!
      return (
        cell.task === other.task && cell.row === other.row && cell.height === other.height && cell.cat === other.cat
      )
    })
  )
}
