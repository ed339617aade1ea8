// Where a dragged task, or the group of its highlighter, can be put down, and what makes room for it there.

import type { HandFontId } from '../lettering/hand-fonts.ts'
import type { Day } from '../records/types.ts'
import { rowPlanOfDay, rowRuns, type RowCell, type TaskRows } from './row-plan.ts'
import { type PartnerTasks, type LongTaskMode, type TaskFace } from './rows.ts'

export interface ReorderSubject {
  readonly kind: 'task' | 'group'
  readonly id: string
}

export interface ReorderSlot {
  /** Where the subject starts. */
  readonly row: number
  /** The lines of the tasks that this slot places. */
  readonly rows: TaskRows
}

export interface TaskReorderPlan {
  readonly subject: ReorderSubject
  /** The tasks that move together. */
  readonly ids: readonly string[]
  readonly height: number
  readonly startRow: number
  /** The task moves among those of its highlighter. */
  readonly inGroup: boolean
  /** The slot that leaves everything where it is. */
  readonly original: number
  readonly slots: readonly ReorderSlot[]
  /** What the plan was made from. */
  readonly cells: readonly RowCell[]
}

export function planTaskReorder(
  day: Day,
  subject: ReorderSubject,
  mode: LongTaskMode,
  pens: ReadonlySet<number> | null = null,
  face: TaskFace = 'daily',
  partner?: PartnerTasks,
  font?: HandFontId,
): TaskReorderPlan | null {
  const cells = rowPlanOfDay(day, mode, pens, face, partner, font)
  const index = cells.findIndex((cell) => cell.task === subject.id)
  if (index < 0) return null
  const runs = rowRuns(cells).map(({ lo, hi }) => cells.slice(lo, hi))
  const run = runs.find((own) => own.includes(cells[index]!))!
  return subject.kind === 'task' && run.length > 1
    ? planInGroup(subject, run, cells)
    : planAsBlock(subject, run, runs, cells)
}

const heightOf = (cells: readonly RowCell[]) => cells.reduce((sum, cell) => sum + cell.height, 0)

/** The members of a group stacked anew, with the subject at each place among them. */
function planInGroup(subject: ReorderSubject, run: readonly RowCell[], cells: readonly RowCell[]): TaskReorderPlan {
  const original = run.findIndex((cell) => cell.task === subject.id)
  const own = run[original]!
  const others = run.toSpliced(original, 1)
  const slots = run.map((_, place): ReorderSlot => {
    const rows: Record<string, number> = {}
    let front = run[0]!.row
    for (const cell of others.toSpliced(place, 0, own)) {
      rows[cell.task!] = front
      front += cell.height
    }
    return { row: rows[subject.id]!, rows }
  })
  return { subject, ids: [subject.id], height: own.height, startRow: own.row, inGroup: true, original, slots, cells }
}

interface Block {
  readonly row: number
  readonly end: number
  readonly cells: readonly RowCell[]
}

/** The whole run at each line that does not split another block; blocks in its way make room. */
function planAsBlock(
  subject: ReorderSubject,
  run: readonly RowCell[],
  runs: readonly (readonly RowCell[])[],
  cells: readonly RowCell[],
): TaskReorderPlan {
  const startRow = run[0]!.row
  const height = heightOf(run)
  const blocks = runs
    .filter((other) => other !== run && other[0]!.task !== null)
    .map((other): Block => ({ row: other[0]!.row, end: other[0]!.row + heightOf(other), cells: other }))
  const present = Object.fromEntries(cells.flatMap((cell) => (cell.task === null ? [] : [[cell.task, cell.row]])))

  const slots: ReorderSlot[] = []
  let original = 0
  for (let row = 0; row <= Math.max(startRow, heightOf(cells) - height); row++) {
    if (row === startRow) original = slots.length
    // Moving up, the block's first line must not split another block; moving down, its last one.
    const edge = row < startRow ? row : row + height
    if (row !== startRow && blocks.some((block) => block.row < edge && edge < block.end)) continue
    const rows: Record<string, number> = { ...present }
    const place = (moved: readonly RowCell[], shift: number) => {
      for (const cell of moved) rows[cell.task!] = cell.row + shift
    }
    place(run, row - startRow)
    if (row < startRow) pushDown(blocks, row, startRow, row + height, place)
    else if (row > startRow) pullUp(blocks, startRow, row + height, row, place)
    slots.push({ row, rows })
  }
  const ids = run.map((cell) => cell.task!)
  return { subject, ids, height, startRow, inGroup: false, original, slots, cells }
}

type Place = (cells: readonly RowCell[], shift: number) => void

/** Blocks that start from `from` up to `to` go below the moved one, until one already stands clear. */
function pushDown(blocks: readonly Block[], from: number, to: number, front: number, place: Place): void {
  for (const block of blocks) {
    if (block.row < from || block.row >= to) continue
    if (block.row >= front) return
    place(block.cells, front - block.row)
    front += block.end - block.row
  }
}

/** Blocks that start between `from` and `to` go above the moved one, the lowest first. */
function pullUp(blocks: readonly Block[], from: number, to: number, front: number, place: Place): void {
  for (const block of blocks.toReversed()) {
    if (block.row <= from || block.row >= to) continue
    if (block.end <= front) return
    place(block.cells, front - block.end)
    front -= block.end - block.row
  }
}

/** The slot whose line is nearest; the first one when two are equally near. */
export function nearestSlot(plan: TaskReorderPlan, row: number): number {
  let best = plan.original
  let distance = Infinity
  for (const [index, slot] of plan.slots.entries()) {
    const away = Math.abs(slot.row - row)
    if (away < distance - 0.0001) [best, distance] = [index, away]
  }
  return best
}
