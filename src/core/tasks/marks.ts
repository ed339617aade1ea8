// A task's mark, progress and details.
import type { Mark, Task } from '../records/types.ts'
import { trimSpaces } from '../base/text.ts'
import { translate } from '../texts/translate.ts'

export const MARK = { none: 0, done: 1, partial: 2, missed: 3, moved: 4 } as const satisfies Record<string, Mark>

/** Longest details in UTF-16 units. */
export const TASK_DETAIL_MAX = 10_000

/** The steps that the task menu offers. */
export const PROGRESS_STEPS = [0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100] as const

/** A click goes on to the next mark, and from the last back to none. */
export function nextMark(mark: Mark): Mark {
  return ((mark + 1) % 5) as Mark
}

/** By mark, as menus name them. */
export function markLabels(): readonly string[] {
  return [
    translate('표시 없음'),
    translate('완료  ○'),
    translate('일부  △'),
    translate('못함  ×'),
    translate('미룸  →'),
  ]
}

export function isProgress(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) <= 100
}

/** Null also after the progress was switched off. */
export function progressOf(task: Task): number | null {
  return isProgress(task.pr) ? task.pr : null
}

/** A progress settles the mark, but a moved task stays moved and a missed one stays missed at 0. */
export function markFromProgress(mark: Mark, percent: number): Mark {
  if (mark === MARK.moved) return mark
  if (percent === 100) return MARK.done
  if (percent > 0) return MARK.partial
  return mark === MARK.done || mark === MARK.partial ? MARK.none : mark
}

/** What the task menu's progress list shows. */
export function progressMenu(task: Task): { items: readonly number[]; checked: number | null; off: boolean } {
  const progress = progressOf(task)
  const checked = PROGRESS_STEPS.find((step) => step === progress) ?? null
  return { items: PROGRESS_STEPS, checked, off: progress !== null }
}

/** In the mark's place: the number while the task is open, else its mark. */
export function progressBadge(task: Task): { mark: Mark } | { number: number } {
  const progress = progressOf(task)
  return progress === null || (task.mark !== MARK.none && task.mark !== MARK.partial)
    ? { mark: task.mark }
    : { number: progress }
}

/** Whether there is anything to read: details or a text. */
export function taskHasContent(task: Task): boolean {
  return Boolean(task.dt) || trimSpaces(task.text) !== ''
}

/** The text with its details below it. */
export function taskDetailText(task: Task): string {
  return task.dt ? `${task.text}\n${task.dt}` : task.text
}

/** Of the tasks that carry a mark, how many are done. Struck tasks don't count. */
export function doneOfMarked(tasks: readonly Task[]): { readonly done: number; readonly marked: number } {
  const marked = tasks.filter((task) => !task.cx && task.mark !== 0)
  return { done: marked.filter((task) => task.mark === 1).length, marked: marked.length }
}
