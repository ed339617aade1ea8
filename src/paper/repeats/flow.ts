// Which editor or question about a repeating task is open, and the rows of a task's menu that open them.
import { createStore } from 'zustand/vanilla'
import type { Rect } from '../../core/base/rect.ts'
import type { DayKey } from '../../core/records/types.ts'
import { repeatingTaskOfTask } from '../../core/repeats/repeating-tasks.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import { plannerStore } from '../../store/planner-store.ts'
import type { MenuAction } from '../../ui/overlays/menus.tsx'
import { endEdit } from '../../ui/state/editing.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import type { TaskMenuRef, TaskRef } from '../tasks/task-ref.ts'

export interface TaskPlace {
  readonly book: string | null
  readonly day: DayKey
  readonly taskId: string
}

/** An occurrence whose text was changed, and its text before that. */
export interface Retyped extends TaskPlace {
  readonly ruleId: string
  readonly original: string
}

type AboutRule = 'edit' | 'askStop' | 'askDelete' | 'askStrike'

interface RuleQuestion {
  readonly kind: AboutRule
  readonly ruleId: string
  /** Takes the task out in place of a plain deletion. */
  readonly remove?: ((all: boolean) => unknown) | undefined
}

export type RepeatRequest = { readonly anchor: Rect } & (
  | (TaskPlace & { readonly kind: 'create' })
  | (TaskPlace & RuleQuestion)
  | (Retyped & { readonly kind: 'askEdit'; readonly isInSight: boolean })
)

export const repeatFlowStore = createStore<{ readonly open: RepeatRequest | null }>(() => ({ open: null }))
export const useRepeatFlow = storeHook(repeatFlowStore)
export const closeRepeatFlow = (): void => repeatFlowStore.setState({ open: null })

/** The answers are written into the window's planner, so a page of another store asks nothing. */
const ruleOf = ({ planner, day, task }: TaskRef) =>
  planner === plannerStore ? repeatingTaskOfTask(planner.getState().data, day, task) : null

function open({ day, task, at }: TaskMenuRef, what: { kind: 'create' } | RuleQuestion) {
  endEdit()
  const book = plannerStore.getState().dataOf
  repeatFlowStore.setState({ open: { ...what, book, day, taskId: task.id, anchor: { ...at, width: 1, height: 1 } } })
}

/** Asks whether this day or all upcoming ones are meant. False for a task that does not repeat. */
export function askAboutOccurrence(
  kind: 'askDelete' | 'askStrike',
  ref: TaskMenuRef,
  remove?: RuleQuestion['remove'],
): boolean {
  const rule = ruleOf(ref)
  if (rule) open(ref, { kind, ruleId: rule.id, remove })
  return rule !== null
}

export function repeatMenuItems(ref: TaskMenuRef): MenuAction[] {
  if (ref.planner !== plannerStore) return []
  const ruleId = ruleOf(ref)?.id
  if (ruleId === undefined)
    return [
      { label: taskText('repeatMake'), disabled: !ref.task.text.trim(), onSelect: () => open(ref, { kind: 'create' }) },
    ]
  return [
    { label: taskText('repeatEdit'), onSelect: () => open(ref, { kind: 'edit', ruleId }) },
    { label: taskText('repeatStop'), onSelect: () => open(ref, { kind: 'askStop', ruleId }) },
  ]
}
