// The lines of a pad become tasks, and a task becomes a pad. The new ids follow from the old ones, so that doing the same on
// two devices, or twice, makes nothing double.
import { currentHandFontId } from '../lettering/current-font.ts'
import { isUuid, padLineTaskId, taskPadId } from '../base/ids.ts'
import { bookHasDay, type PeriodSource } from '../calendar/period.ts'
import { dailyFaceKind } from '../daily/layout.ts'
import { readDayRecord } from '../edits/day.ts'
import { freeRows } from '../lettering/text-fit.ts'
import { dayFaceOf, hasPageForTasks } from '../page-plan/faces.ts'
import { isDayHidden, isSkippedButWritten } from '../page-plan/hidden-days.ts'
import { extRecord, type HasExt, namespaceFits } from '../records/ext-bag.ts'
import type { DayKey, IsoTime, PlannerData, Task } from '../records/types.ts'
import { MARK, taskDetailText } from '../tasks/marks.ts'
import { partnerTaskIds, dayTaskLayout, type LongTaskMode, rowsTogether, withNormalisedRows } from '../tasks/rows.ts'
import { type DeskSlotRequest, freeDeskSlot } from './desk-slot.ts'
import type { PadSize } from './geometry.ts'
import { PAD_DEFAULTS, type PadLoc, padNamespaceOfDay, type PadRecord } from './records.ts'

/** "1. 14 Mina" is the 14th of January, and "1. 10:30 dentist" the first line of a list. */
const BEGINS_WITH_DATE = /^\d+\.\s+(?:[12]?\d|3[01])(?:일|(?![\d:\p{L}]))/u

/** A line without the one bullet, box or number in front of it. */
export function stripTaskBullet(line: string): string {
  const text = line.trim()
  return BEGINS_WITH_DATE.test(text) ? text : text.replace(/^(?:[-*•·□☐○]|\[ \]|\d+[.)])\s+/, '')
}

export const taskLineCount = (text: string): number => text.split('\n').filter(stripTaskBullet).length

export interface ToTasksOptions {
  /** A task for each line, or one for all. */
  readonly choice?: 'each' | 'one'
  /** The numbers of the lines, from 0; all when absent. */
  readonly select?: readonly number[] | null
  readonly mode?: LongTaskMode
}

export interface ToTasksRequest extends ToTasksOptions {
  readonly padId: string
  readonly text: string
  readonly day: DayKey
  readonly data: PlannerData
  readonly period: PeriodSource | null
  readonly newId: () => string
}

export type ToTasksPlan =
  | { readonly disabled: 'outside' | 'skipped' | 'noPage' }
  | {
      readonly disabled?: undefined
      /** There are several lines: the person chooses between one task and many. */
      readonly ask: boolean
      readonly tasks: readonly (Task & { readonly row: number })[]
      /** Tasks that were made from the same lines before. */
      readonly already: readonly string[]
      /** What stays in the pad; null when it has no words left. */
      readonly remaining: string | null
      readonly notice: { readonly key: 'toTasksNoRow' } | { readonly key: 'toTasksPartial' | 'toTasksDone'; n: number }
    }

export function padTextToTasks(request: ToTasksRequest): ToTasksPlan {
  const { padId, text, day, data, period, choice, select, mode } = request
  if (!bookHasDay(period, day)) return { disabled: 'outside' }
  if (isDayHidden(data, day, period) || isSkippedButWritten(data, day)) return { disabled: 'skipped' }
  if (!hasPageForTasks(data, day)) return { disabled: 'noPage' }

  const lines = text.split('\n')
  const words = lines.map(stripTaskBullet)
  const chosen = words.flatMap((line, index) => (line && (!select || select.includes(index)) ? [index] : []))
  const groups = choice === 'one' && chosen.length > 1 ? [chosen] : chosen.map((index) => [index])
  const written = withNormalisedRows(readDayRecord(data, day)).tasks
  const made = groups.map((group, position) => {
    const id = isUuid(padId) ? padLineTaskId(padId, day, text, position) : request.newId()
    const isWritten = written.some((task) => task.id === id)
    return { id, text: group.map((index) => words[index]).join(' · '), group, isWritten }
  })
  const fresh = made.filter(({ isWritten }) => !isWritten)
  const face = dailyFaceKind(dayFaceOf(data, day))
  const layout = dayTaskLayout(written, mode, face, partnerTaskIds(data.ext), currentHandFontId())
  const texts = fresh.map((task) => task.text)
  const rows = rowsTogether(layout, texts, 0, mode) ?? freeRows(layout).slice(0, texts.length)
  const tasks = rows.map((row, at) => ({ id: fresh[at]!.id, text: fresh[at]!.text, mark: MARK.none, row }))
  const already = made.filter(({ isWritten }) => isWritten).map(({ id }) => id)
  const roomless = new Set(fresh.slice(rows.length).flatMap(({ group }) => group))
  const used = new Set(chosen.filter((index) => !roomless.has(index)))

  const left = lines.filter((_, index) => !used.has(index))
  const hasWords = (line: string) => line.trim() !== ''
  const remaining = left.slice(left.findIndex(hasWords), left.findLastIndex(hasWords) + 1).join('\n') || null
  const notice =
    used.size === 0
      ? ({ key: 'toTasksNoRow' } as const)
      : used.size < chosen.length
        ? ({ key: 'toTasksPartial', n: tasks.length } as const)
        : ({ key: 'toTasksDone', n: tasks.length + already.length } as const)
  return { ask: chosen.length > 1, tasks, already, remaining, notice }
}

export interface FromTaskOptions {
  /** The look and size that the person chose last. */
  readonly last?: { readonly look?: string | null; readonly sz?: PadSize | null }
  readonly touch?: Pick<DeskSlotRequest, 'side' | 'memos' | 'k'>
  /** A free place that somebody who sees the desk has found. */
  readonly loc?: PadLoc | undefined
}

export type TaskToPadPlan =
  | { readonly refused: 'monthFull' }
  | {
      readonly refused?: undefined
      readonly ns: string
      readonly id: string
      readonly deleteTask: string
      /** Null when the pad of this task exists already. */
      readonly item: PadRecord | null
    }

export function taskToPadPlan(
  data: HasExt,
  task: Task,
  day: DayKey,
  { now, newId, last, touch, loc: given }: FromTaskOptions & { readonly now: IsoTime; readonly newId: () => string },
): TaskToPadPlan {
  const ns = padNamespaceOfDay(day)
  if (!namespaceFits(data, ns)) return { refused: 'monthFull' }
  const id = isUuid(task.id) ? taskPadId(task.id) : newId()
  if (extRecord(data, ns, id)) return { ns, id, deleteTask: task.id, item: null }
  const sz = last?.sz ?? PAD_DEFAULTS.deskSize
  const loc = given ?? freeDeskSlot({ ...touch, at: `d:${day}`, sz }).loc
  const item = { loc, sz, look: last?.look ?? PAD_DEFAULTS.look, text: taskDetailText(task), t: now }
  return { ns, id, deleteTask: task.id, item }
}
