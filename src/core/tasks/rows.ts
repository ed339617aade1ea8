// On which line of the daily page a task stands. Each task starts on a line of its own; a long text runs on over the empty
// lines below it or shrinks onto one, and empty lines may stay between tasks. Edits change the working copy of a day.

import { remembered, settled, type Draft } from '../base/produce.ts'
import { DailyPageGeometry } from '../daily/layout.ts'
import type { Day, ExtBag, Prefs, Task } from '../records/types.ts'
import { MOST_ROWS } from './on-page.ts'
import { PARTNER_ITEMS } from './partner-locks.ts'
import type { HandFontId } from '../lettering/hand-fonts.ts'
import { contextOf, type MeasureContext } from '../lettering/measure.ts'
import { rowOwner, TextFit, type RowLayout } from '../lettering/text-fit.ts'

/** What a text longer than its line does: run on below, or shrink. */
export type LongTaskMode = 'wrap' | 'shrink'
export type TaskFace = 'daily' | 'tasks'

export const LONG_TASK_MODES: readonly LongTaskMode[] = ['wrap', 'shrink']
/** The smallest scale of a text that shrinks; then it is cut. */
export const MIN_TASK_SCALE = 0.4

const { taskCount, taskFont, taskWrapWidthFor } = DailyPageGeometry
/** A row beyond this can only come from a damaged file, and the layout would have to hold every line up to it. */
const lastRow = 999

export function taskFitOr(value: unknown): LongTaskMode {
  return value === 'shrink' ? 'shrink' : 'wrap'
}

const rowOf = ({ row }: Task): number | null =>
  row !== undefined && Number.isInteger(row) && row >= 0 && row <= lastRow ? row : null

/** Whether every task has a row and each stands below the one before. */
export function hasOrderedRows(day: Day): boolean {
  return areOrdered(settled(day).tasks)
}

function areOrdered(tasks: readonly Task[]): boolean {
  let last = -1
  for (const task of tasks) {
    const row = rowOf(task)
    if (row === null || row <= last) return false
    last = row
  }
  return true
}

const withRow = (task: Task, row: number): Task => (task.row === row ? task : { ...task, row })

const byRow = (tasks: readonly Task[]): Task[] =>
  tasks.toSorted((a, b) => (rowOf(a) ?? lastRow + 1) - (rowOf(b) ?? lastRow + 1))

/** Repairs missing, damaged and repeated rows. */
export function normaliseTaskRows(day: Draft<Day>): void {
  const tasks = settled(day.tasks)
  if (!areOrdered(tasks)) day.tasks = repaired(tasks)
}

/** The day with its rows repaired; a day in order is answered as it is. */
export function withNormalisedRows(day: Day): Day {
  return hasOrderedRows(day) ? day : { ...day, tasks: repaired(day.tasks) }
}

/** Who has written a task; undefined where nobody has, or that is not known. */
export type WriterOf = (task: Task) => string | undefined

/**
 * The same where two have written on one row: the second goes on in the next free one below, else in the first. Lines that one person has written
 * below one another make way together, in their order: two who write apart on an empty page would else find their lists mixed.
 */
export function withRowsApart(day: Day, writerOf: WriterOf = () => undefined): Day {
  return hasOrderedRows(day) ? day : { ...day, tasks: repaired(day.tasks, writerOf) }
}

function repaired(tasks: readonly Task[], writerOf?: WriterOf): Task[] {
  if (tasks.every((task) => rowOf(task) === null)) {
    const grouped = groupByCategory(tasks)
    const starts = startRowsOfTexts(grouped.map((task) => task.text))
    return grouped.map((task, index) => withRow(task, starts[index]!))
  }
  const rows = new Set<number>()
  const [standing, leaving]: [Task[], (readonly Task[])[]] = [[], []]
  for (const run of runsOf(byRow(tasks), writerOf)) {
    const own = run.map(rowOf)
    if (own.some((row) => row === null || rows.has(row))) leaving.push(run)
    else {
      standing.push(...run)
      for (const row of own) rows.add(row!)
    }
  }
  const owners: (number | null)[] = [...dayTaskLayout(byRow(standing)).owners]
  let lowest = 0
  const placed = leaving.flatMap((run) => {
    let from = writerOf ? (rowOf(run[0]!) ?? 0) : 0
    const texts = run.map(({ text }) => text)
    const together = run.length > 1 ? rowsTogether({ owners }, texts, from) : null
    return run.map((task, at) => {
      while (lowest < owners.length && owners[lowest] !== null) lowest++
      const isFull = lowest === owners.length
      const lines = isFull ? 1 : linesOf(task)
      const row = together?.[at] ?? (isFull ? lowest : placeFrom(owners, from, lines, run.length === 1))
      for (let line = row; line === row || (line < row + lines && owners[line] === null); line++) owners[line] = 0
      from = row + 1
      return withRow(task, row)
    })
  })
  return byRow([...standing, ...placed])
}

/** What one person has written line by line, by the first row of each. */
function runsOf(tasks: readonly Task[], writerOf?: WriterOf): (readonly Task[])[] {
  const runs: Task[][] = []
  const last = new Map<string, { readonly run: Task[]; next: number }>()
  for (const task of tasks) {
    const [row, writer] = [rowOf(task), writerOf?.(task)]
    const own = writer === undefined ? undefined : last.get(writer)
    const goesOn = own && row !== null && row > rowOf(own.run.at(-1)!)! && row <= own.next
    if (goesOn) own.run.push(task)
    else runs.push([task])
    if (writer !== undefined && row !== null)
      last.set(writer, { run: goesOn ? own.run : runs.at(-1)!, next: row + linesOf(task) })
  }
  return runs
}

/** Brings tasks of one highlighter together, each group at the place of its first task. */
export function groupByCategory(tasks: readonly Task[]): Task[] {
  const groups = new Map<number | undefined, Task[]>()
  for (const task of tasks) {
    const group = groups.get(task.cat)
    if (group) group.push(task)
    else groups.set(task.cat, [task])
  }
  return [...groups.values()].flat()
}

/** The first row of each text when they follow one another without a gap. */
export function startRowsOfTexts(texts: readonly string[]): readonly number[] {
  return TextFit.layout(texts, taskCount, taskFont, taskWrapWidthFor(), 0.45, 'classic').start
}

/** The ids of the tasks that came from a partner's plan. They stay on one line, so whatever counts rows is given its planner's. */
export type PartnerTasks = ReadonlySet<string>

const noTasks: PartnerTasks = new Set()

const idsOfItems = remembered((items: ExtBag[string]): ReadonlySet<string> => {
  const written = Object.entries(items).filter(([key, { t }]) => !key.startsWith('e:') && typeof t === 'string')
  return new Set(written.map(([, { t }]) => (t as string).toUpperCase()))
})

/** The tasks that items of a linked partner plan wrote into a planner. */
export function partnerTaskIds(ext: ExtBag): PartnerTasks {
  const items = ext[PARTNER_ITEMS]
  return items ? idsOfItems(items) : noTasks
}

interface KeptLayout {
  readonly context: MeasureContext
  readonly partner: ReadonlySet<string>
  readonly layout: RowLayout
}

/** Layouts by the list of tasks they were made for: a day that did not change is not laid out again. */
const layouts = new WeakMap<readonly Task[], Partial<Record<string, KeptLayout>>>()

/**
 * The rows that a day's tasks cover. Whoever shows them gives the handwriting that they are drawn in. A task is placed by the classic
 * one, so that it lands on the same line on every device.
 */
export function dayTaskLayout(
  list: readonly Task[],
  mode: LongTaskMode = 'wrap',
  face: TaskFace = 'daily',
  partner = noTasks,
  font: HandFontId = 'classic',
): RowLayout {
  const tasks = settled(list)
  const context = contextOf(font)
  const key = `${mode} ${face} ${font}`
  let kept = layouts.get(tasks)
  if (!kept) layouts.set(tasks, (kept = {}))
  const known = kept[key]
  if (known?.context === context && known.partner === partner) return known.layout

  const items = tasks.map((task) => ({ row: rowOf(task) ?? 0, text: task.text }))
  const layout = TextFit.rowLayout(items, taskCount, taskFont, taskWrapWidthFor(face), {
    fitFloor: 0.4,
    oneLine: tasks.map(({ fit }) => (fit && fit !== 'auto' ? fit : mode) === 'shrink'),
    oneLineFloor: MIN_TASK_SCALE,
    font,
    shrinkOnly: tasks.map(({ id }) => partner.has(id.toUpperCase())),
  })
  kept[key] = { context, partner, layout }
  return layout
}

/** The last row covered by the last task that passes the test. */
export function lastRowWhere(day: Day, test: (task: Task) => boolean, partner?: PartnerTasks): number | null {
  return lastRowIn(settled(day.tasks), test, partner)
}

function lastRowIn(tasks: readonly Task[], test: (task: Task) => boolean, partner?: PartnerTasks): number | null {
  const item = dayTaskLayout(tasks, 'wrap', 'daily', partner).items[tasks.findLastIndex(test)]
  return item ? item.row + item.span - 1 : null
}

/** How many lines its text takes where nothing stands below it. */
const linesOf = (task: Task, partner?: PartnerTasks, mode?: LongTaskMode): number =>
  Math.max(1, dayTaskLayout([withRow(task, 0)], mode, 'daily', partner).items[0]!.span)

/** The first of so many free rows from one on; -1 when there is no such place. */
const freeRun = (owners: readonly (number | null)[], from: number, count: number): number =>
  owners.findIndex(
    (_, row) =>
      row >= from && row + count <= owners.length && owners.slice(row, row + count).every((owner) => owner === null),
  )

/** Where a text has all its lines, from a row on or else from the top. If it has them nowhere it shrinks on a free row, or on a new one. */
function placeFrom(owners: readonly (number | null)[], from: number, lines: number, mayGoUp = true): number {
  const starts = mayGoUp ? [from, 0] : [from]
  const places = [lines, 1].flatMap((count) => starts.map((row) => freeRun(owners, row, count)))
  return places.find((row) => row >= 0) ?? owners.length
}

/** Lines for texts that belong together: the first free place from a row on, or else from the top, that holds them all. */
export function rowsTogether(
  { owners }: Pick<RowLayout, 'owners'>,
  texts: readonly string[],
  from = 0,
  mode?: LongTaskMode,
): number[] | null {
  const lines = texts.map((text) => linesOf({ id: '', text, mark: 0 }, undefined, mode))
  const all = lines.reduce((sum, count) => sum + count, 0)
  let next = [from, 0].map((row) => freeRun(owners, row, all)).find((row) => row >= 0)
  return next === undefined ? null : lines.map((count) => (next! += count) - count)
}

/** Below a row, if there is room. */
function placeBelow(day: Day, row: number, task: Task, partner?: PartnerTasks): number {
  const { owners } = dayTaskLayout(day.tasks, 'wrap', 'daily', partner)
  return placeFrom(owners, Math.max(row + 1, 0), linesOf(task, partner))
}

type Shown = [mode?: LongTaskMode, face?: TaskFace, partner?: PartnerTasks, font?: HandFontId]

/**
 * A full page gets one more line for a new task, and with it smaller letters: the lines that long texts then need no more would part the list,
 * so those below them move up.
 */
function closedUp(before: readonly Task[], after: Task[], ...shown: Shown): Task[] {
  const [full, longer] = [dayTaskLayout(before, ...shown), dayTaskLayout(after, ...shown)]
  if (full.rows === longer.rows) return after
  const spans = new Map(before.map(({ id }, at) => [id, full.items[at]!.span]))
  const ends = longer.items.map(({ row, span }, at) => row + (spans.get(after[at]!.id) ?? span))
  const left = longer.owners.flatMap((owner, line) => {
    const above = longer.items.findLastIndex(({ row }) => row < line)
    return owner === null && line < (ends[above] ?? 0) ? [line] : []
  })
  return after.map((task) => withRow(task, task.row! - left.filter((line) => line < task.row!).length))
}

/** Writes a task on a line, or on the next free one when the line is covered or the text would have to shrink there. */
export function addTaskAtRow(
  day: Draft<Day>,
  task: Task,
  row: number,
  mode: LongTaskMode = 'wrap',
  face: TaskFace = 'daily',
  partner?: PartnerTasks,
  font?: HandFontId,
): void {
  normaliseTaskRows(day)
  const tasks = settled(day.tasks)
  const covered = row < 0 || row >= MOST_ROWS || rowOwner(dayTaskLayout(tasks, mode, face, partner, font), row) !== null
  const keeps = !covered && linesOf(task, partner, mode) === 1
  const place = keeps ? row : placeBelow(day, covered ? row : row - 1, task, partner)
  day.tasks = closedUp(tasks, byRow([...tasks, withRow(task, place)]), mode, face, partner, font)
}

/** Where a task goes that nobody has given a line: behind the last one, else to a gap further up. Only a full page gets one more line. */
export function rowAfterLast({ items, owners }: RowLayout): number {
  const last = items.at(-1)
  return placeFrom(owners, last ? last.row + last.span : 0, 1)
}

/**
 * Writes a task on a line. What stands where its text and theirs have their lines goes down, until one already stands clear. Where that leaves
 * no room for a long text it goes to the first place that has it.
 */
export function insertTaskAtRow(day: Draft<Day>, task: Task, row: number, partner?: PartnerTasks): void {
  normaliseTaskRows(day)
  day.tasks = inserted(settled(day.tasks), task, row, partner)
}

function inserted(tasks: readonly Task[], task: Task, row: number, partner?: PartnerTasks): Task[] {
  const { items, owners } = dayTaskLayout(tasks, 'wrap', 'daily', partner)
  const lines = linesOf(task, partner)
  const room = Math.max(1, owners.slice(row).filter((owner) => owner === null).length)
  const above = lines > room ? freeRun(owners, 0, lines) : -1
  if (above >= 0) return byRow([...tasks, withRow(task, above)])
  let front = row + Math.min(lines, room)
  const others = tasks.map((other, at) => {
    if (other.row! < row || other.row! >= front) return other
    const moved = withRow(other, front)
    front += items[at]!.span
    return moved
  })
  return closedUp(tasks, byRow([...others, withRow(task, row)]), 'wrap', 'daily', partner)
}

/** Finds a line for a carried, repeated or copied task: under those of its highlighter, or after the last one. */
export function placeNewTask(day: Draft<Day>, task: Task, grouped = true, partner?: PartnerTasks): void {
  normaliseTaskRows(day)
  const last = lastRowWhere(day, (other) => !grouped || other.cat === task.cat, partner)
  if (grouped && task.cat !== undefined && last !== null) insertTaskAtRow(day, task, last + 1, partner)
  else addTaskAtRow(day, task, placeBelow(day, last ?? -1, task, partner), 'wrap', 'daily', partner)
}

/** Tasks that came at once, and have no highlighter's group to go to, stand together where the day has room for that. */
export function bringTogether(day: Draft<Day>, ids: readonly string[], grouped = true, partner?: PartnerTasks): void {
  const tasks = settled(day.tasks)
  const came = ids.flatMap((id) => tasks.find((task) => task.id === id && !(grouped && task.cat !== undefined)) ?? [])
  // The place of a partner's task is its own.
  if (came.length < 2 || came.some(({ id }) => partner?.has(id.toUpperCase()))) return
  const others = tasks.filter((task) => !came.includes(task))
  const last = lastRowIn(others, ({ cat }) => !grouped || cat === undefined, partner) ?? -1
  const texts = came.map(({ text }) => text)
  const rows = rowsTogether(dayTaskLayout(others, 'wrap', 'daily', partner), texts, last + 1)
  if (rows) day.tasks = byRow([...others, ...came.map((task, at) => withRow(task, rows[at]!))])
}

/** Gives a task a highlighter or takes it away, and brings it to its group when asked. */
export function setTaskCategory(
  day: Draft<Day>,
  id: string,
  cat: number | undefined,
  regroup: boolean,
  partner?: PartnerTasks,
): void {
  const task = day.tasks.find((other) => other.id === id)
  if (!task) return
  if (cat === undefined) delete task.cat
  else task.cat = cat
  if (regroup) regroupTask(day, id, partner)
}

/** Moves a task under the others of its highlighter, unless it already touches one of them. */
export function regroupTask(day: Draft<Day>, id: string, partner?: PartnerTasks): void {
  normaliseTaskRows(day)
  const tasks = settled(day.tasks)
  const index = tasks.findIndex((task) => task.id === id)
  const task = tasks[index]
  if (task?.cat === undefined) return
  const { items } = dayTaskLayout(tasks, 'wrap', 'daily', partner)
  const { row, span } = items[index]!
  const touches = items.some(
    (item, other) =>
      other !== index && tasks[other]!.cat === task.cat && (item.row + item.span === row || item.row === row + span),
  )
  if (touches) return
  const others = tasks.toSpliced(index, 1)
  const last = lastRowIn(others, (other) => other.cat === task.cat, partner)
  if (last !== null) day.tasks = inserted(others, task, last + 1, partner)
}

/** Gives a task its own way with long texts, or lets it follow the device again. */
export function applyTaskFit(task: Draft<Task>, mode: LongTaskMode | null): void {
  if (mode) task.fit = mode
  else if (task.fit) task.fit = 'auto'
}

/** Whether tasks of one highlighter are kept together. */
export function groupPensOn(prefs: Prefs): boolean {
  return prefs.groupPens !== false
}
